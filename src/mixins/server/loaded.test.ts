import { createApp } from 'vue'
import { expect, it } from 'vitest'
import type { Envelope } from '@/common/reply'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { rowsOf, useLoaded, type Loadable } from './loaded'
import { noteRemoval, noteWriting } from './moments'

/** Each request waits for its reply; `null` breaks the connection. */
function open() {
  const show = new Set<() => void>()
  const answers: ((body: Envelope<string[]> | null) => void)[] = []
  const request = () =>
    new Promise<Envelope<string[]>>((resolve, reject) =>
      answers.push(body => (body ? resolve(body) : reject(new Error('offline')))),
    )
  let list!: Loadable<string[]>
  createApp({ setup: () => void (list = useLoaded(request)), render: () => null })
    .provide(screenKey, { hooks: { show } } as Screen)
    .mount(document.createElement('div'))
  const comeBack = () => show.forEach(hook => hook())
  comeBack()
  return { list, answers, comeBack }
}

const reply = (...data: string[]) => ({ code: 200, data })
const settled = () => new Promise(resolve => setTimeout(resolve))

it('loads once on opening, again on return, and drops a reply that came too late', async () => {
  const { list, answers, comeBack } = open()
  expect([answers.length, list.state]).toEqual([1, 'loading'])
  comeBack()
  answers[1]!(reply('new'))
  await settled()
  answers[0]!(reply('old'))
  await settled()
  expect([rowsOf(list), list.state]).toEqual([['new'], 'ready'])
})

it.each([{ code: 500 }, null])('what stands outlives a later failure: %j', async failure => {
  const { list, answers, comeBack } = open()
  answers[0]!(failure)
  await settled()
  expect(list.state).toBe('failed')
  for (const stands of [['a'], []]) {
    comeBack()
    answers.at(-1)!(reply(...stands))
    await settled()
    comeBack()
    answers.at(-1)!(failure)
    await settled()
    expect([list.state, rowsOf(list)]).toEqual(['ready', stands])
  }
})

it.each([
  ['stands', 'whoever asks is kept out', { code: 530, success: 1 }, ['a']],
  ['goes', 'the server has it no more', { code: 404, success: 1 }, undefined],
])('%s after a removal where %s', async (_, _why, refusal, left) => {
  const { list, answers, comeBack } = open()
  answers[0]!(reply('a'))
  await settled()
  noteRemoval()
  comeBack()
  answers.at(-1)!(refusal)
  await settled()
  expect(list.data).toEqual(left)
})

it('hands whoever changes it what stands since the last writing', async () => {
  const { list, answers, comeBack } = open()
  answers[0]!(reply('first'))
  await settled()
  expect([await list.now(), answers.length]).toEqual([['first'], 1])

  // the screen asks anew before the writing has ended, and once more while the editor waits
  comeBack()
  noteWriting()
  const edited = list.now()
  expect(answers).toHaveLength(3)
  answers[1]!(reply('first'))
  comeBack()
  answers[2]!(reply('second'))
  answers[3]!(reply('third'))
  expect(await edited).toEqual(['third'])
  expect(answers).toHaveLength(4)

  noteWriting()
  const lost = list.now()
  answers[4]!(null)
  expect(await lost).toBeUndefined()
  expect(rowsOf(list)).toEqual(['third'])
})
