import { expect, it } from 'vitest'
import { latestChapter, type Chapter } from './chapters'
import { filmAddress, playedRate, playerAddress, startTime } from './playInfo'

const chapter = (id: string, learnTime?: string): Chapter => ({
  id,
  courseId: '1',
  name: '',
  type: 'video',
  learnTime: 5,
  learnRecord: learnTime === undefined ? null : { learnTime },
})

it.each([
  [[chapter('1'), chapter('2', ''), chapter('3', 'soon')], undefined],
  [[chapter('1', '2026-03-01 08:00:00'), chapter('2', '2026-02-28 23:59:59'), chapter('3')], '1'],
  [[chapter('1', '2026-03-01 08:00:00'), chapter('2', '2026-03-01 08:00:00')], '2'],
])('finds the chapter that was studied last', (chapters, id) => expect(latestChapter(chapters)).toBe(id))

it.each([
  [59.9, 120, 49],
  [130, 120, 100],
  [10, 0, undefined],
  [10, undefined, undefined],
  [10, Infinity, undefined],
  [NaN, 120, undefined],
])('of %d seconds in %s tells %s per cent', (seconds, duration, rate) =>
  expect(playedRate(seconds, duration)).toBe(rate),
)

it.each([
  [50, 600, 300],
  ['12.9', 100, 12],
  [null, 100, 0],
  [50, undefined, 0],
])('begins at %s per cent of %s seconds', (rate, duration, seconds) =>
  expect(startTime(rate, duration)).toBe(seconds),
)

it('plays a film as it was uploaded only where there is no other', () => {
  const film = (definition: string) => ({ definition, playURL: `https://films.test/${definition}?a=1&b=2` })
  const both = { videoBase: { coverURL: 'c.png' }, playInfoList: [film('OD'), film('SD')] }
  const single = { ...both, playInfoList: [film('OD')] }
  expect([filmAddress(both), filmAddress(single)]).toEqual([film('SD').playURL, film('OD').playURL])
  const asked = (info: typeof both) =>
    Object.fromEntries(new URL(playerAddress('https://player.test/', info, 300)).searchParams)
  expect(asked(both)).toEqual({
    url: JSON.stringify({ SD: film('SD').playURL }),
    cover: 'c.png',
    time: '300',
  })
  expect(asked(single).url).toBe(film('OD').playURL)
})
