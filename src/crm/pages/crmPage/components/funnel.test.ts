import { expect, it } from 'vitest'
import { toFunnel, type StageCount } from './funnel'

const stages = (...ids: string[]): StageCount[] =>
  ids.map(objectId => ({ objectId, value: `stage ${objectId}`, allCount: 2, sumMoney: 1500 }))
const coloursOf = (list: StageCount[]) =>
  toFunnel(list, { processLose: { id: 'lost' }, processTrade: { id: 'won' } }).map(({ color }) => color)

it('grows narrower and deeper from stage to stage', () => {
  const funnel = toFunnel(stages('1', '2', '3', '4'), {})
  expect(funnel.map(({ value }) => value)).toEqual([50, 40, 30, 20])
  expect(funnel[0]).toMatchObject({ labelText: 'stage 1:2', centerText: '￥1.5' })
})

it.each([
  [stages('1', '2', '3', '4'), ['#86b6fc', '#5d9efb', '#3586fa', '#0d6ef9']],
  [stages('1'), ['#0025f6']],
  [stages('lost', 'won'), ['#BECBDE', '#24DDB1']],
  [[{ ...stages('lost')[0]!, color: '#123456' }], ['#123456']],
  [[], []],
])('colours %o', (list, colours) => {
  expect(coloursOf(list)).toEqual(colours)
})
