/*
 * Runs `useTranscription` against a mocked server and a faked clock. `states` plays the server's
 * memory: a test changes it between steps, and the next poll, every 3000 ms, finds the new value.
 * The tests then compare how often each endpoint was asked, which states were passed on, and which
 * sentences and phase are left.
 */
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { crmApi } from '@/api/crm'
import { useTranscription } from './transcription'

/**
 * `more` is spread last, so it can turn the success into a refusal.
 */
const reply = (data: unknown, more: object = {}) => Promise.resolve({ success: 0, data, ...more } as never)
const text = (Text: string) => ({ content: JSON.stringify({ Sentences: [{ Text, ChannelId: 0 }] }) })

/** What the server holds of each call. */
let states: Record<string, number>

beforeEach(() => {
  vi.useFakeTimers()
  states = {}
  vi.spyOn(crmApi, 'getCallTrans').mockImplementation(() => reply(null))
  vi.spyOn(crmApi, 'getCallDetail').mockImplementation(({ id }) => reply({ isTrans: states[id] }))
  vi.spyOn(crmApi, 'getCallTransResult').mockImplementation(query =>
    reply(text(`call ${(query as { id: string }).id}`)),
  )
})
afterEach(() => vi.useRealTimers())

/**
 * The composable registers a cleanup with `onScopeDispose`, hence the effect scope. `said` is a
 * function because `sentences` is replaced with each result.
 */
function open() {
  const told: number[] = []
  const transcription = effectScope().run(() =>
    useTranscription(
      () => 'crm',
      state => told.push(state),
    ),
  )!
  return { ...transcription, told, said: () => transcription.sentences.value.map(({ Text }) => Text) }
}
/**
 * In the order of the work: start, read the state, fetch the text.
 */
const counts = () =>
  [crmApi.getCallTrans, crmApi.getCallDetail, crmApi.getCallTransResult].map(
    call => vi.mocked(call).mock.calls.length,
  )

it.each([0, 1, undefined])(
  'asks for the text of a call in state %s, and waits until it is there',
  async isTrans => {
    const { start, said, told, phase } = open()
    states.a = 2
    void start({ id: 'a', isTrans })
    await vi.advanceTimersByTimeAsync(2999)
    expect([...counts(), phase.value]).toEqual([1, 0, 0, 'converting'])
    await vi.advanceTimersByTimeAsync(3001)
    states.a = 3
    await vi.advanceTimersByTimeAsync(30_000)
    // Polls at 3000 and 6000 ms find 2, the one at 9000 finds 3 and ends the interval, so the
    // remaining time adds none. The 3 is told twice: by the poll, and once the text is there.
    expect(counts()).toEqual([1, 3, 1])
    expect([said(), told, phase.value]).toEqual([['call a'], [2, 2, 3, 3], 'ready'])
  },
)

it('reads at once what is done, and what failed', async () => {
  const { start, said, told } = open()
  for (const isTrans of [3, 4]) await start({ id: 'a', isTrans })
  // Code 12105 says that the text exists already: it is fetched at once as state 3, without a
  // poll.
  vi.mocked(crmApi.getCallTrans).mockImplementation(() => reply(null, { success: 1, code: 12105 }))
  await start({ id: 'b', isTrans: 0 })
  await vi.advanceTimersByTimeAsync(9000)
  expect([counts(), said(), told]).toEqual([[1, 0, 3], ['call b'], [3, 4, 3]])
})

it('shows nothing of a call that was opened before, and stops asking when it is closed', async () => {
  const { start, stop, said, told } = open()
  let answer = () => {}
  vi.mocked(crmApi.getCallDetail).mockImplementationOnce(
    () => new Promise(resolve => (answer = () => resolve({ success: 0, data: { isTrans: 3 } } as never))),
  )
  void start({ id: 'a', isTrans: 2 })
  await vi.advanceTimersByTimeAsync(3000)
  states.b = 2
  void start({ id: 'b', isTrans: 2 })
  // The answer about call a arrives after b was started, so its 3 is dropped, and only b's 2 is
  // told.
  answer()
  await vi.advanceTimersByTimeAsync(3000)
  expect([said(), told]).toEqual([[], [2]])
  stop()
  await vi.advanceTimersByTimeAsync(9000)
  expect(counts()).toEqual([0, 2, 0])
})

it('goes on over refusals and a lost connection, and says when the text did not come', async () => {
  const { start, phase } = open()
  states.a = 3
  vi.mocked(crmApi.getCallTrans).mockRejectedValue(new Error('offline'))
  vi.mocked(crmApi.getCallDetail).mockRejectedValueOnce(new Error('offline'))
  vi.mocked(crmApi.getCallTransResult).mockRejectedValueOnce(new Error('offline'))
  void start({ id: 'a', isTrans: 0 })
  await vi.advanceTimersByTimeAsync(6000)
  // The failed start does not prevent polling, and the failed first poll leaves the interval
  // running. The second finds 3, but fetching the text fails, which ends in `failed`.
  expect([...counts(), phase.value]).toEqual([1, 2, 1, 'failed'])

  // there is none to wait for
  vi.mocked(crmApi.getCallTransResult).mockImplementationOnce(() => reply(null, { success: 1 }))
  await start({ id: 'a', isTrans: 4 })
  expect(phase.value).toBe('ready')
})
