import { createApp } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { Unanswered } from '@/common/transport'
import { feedback } from '@/shell/feedback'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { useRootStore } from '@/store/root'
import { useRecordActions, type RecordActions } from './recordActions'

const send = vi.fn()
const reload = vi.fn()
const refused = vi.fn()
const claim = { ask: '确认领取？', send, done: '领取成功' }
const deal = { send }
const transfer = {
  ask: (name: string) => `转移到${name}？`,
  send: (name: string) => send(name),
}
const remove = { ask: '确定删除？', asksAgain: true, send }

function open() {
  let actions!: RecordActions
  createApp({ setup: () => void (actions = useRecordActions(reload, refused)), render: () => null })
    .provide(screenKey, { route: '', query: {} } as Screen)
    .mount(document.createElement('div'))
  return actions
}

beforeEach(() => {
  send.mockReset().mockResolvedValue({ code: 200, msg: '好的' })
  reload.mockReset()
  refused.mockReset()
  feedback.toast = null
})

it('asks, sends once however often it is told to, and loads the record anew', async () => {
  const { asking, start } = open()
  const outcome = start(claim)
  expect(asking.question).toBe('确认领取？')
  asking.answer(true)
  asking.answer(true)
  expect([await outcome, asking.question, feedback.toast?.text]).toEqual([true, '', '领取成功'])
  expect([send.mock.calls.length, reload.mock.calls.length]).toEqual([1, 1])

  expect(await Promise.all([start(deal), start(deal)])).toEqual([true, false])
  expect(feedback.toast?.text).toBe('好的')
})

it('sends nothing when the answer is no', async () => {
  const { asking, start } = open()
  const outcome = start(transfer, '李雷')
  expect(asking.question).toBe('转移到李雷？')
  asking.answer(false)
  expect(await outcome).toBe(false)
  expect(send).not.toHaveBeenCalled()
})

it('says why an operation was refused, which can be tried again', async () => {
  const { asking, start } = open()
  send.mockResolvedValueOnce({ code: 500, msg: '已被领取' }).mockRejectedValueOnce(new Error('offline'))
  for (const expected of [false, false, true]) {
    const outcome = start(claim)
    asking.answer(true)
    expect(await outcome).toBe(expected)
    if (send.mock.calls.length === 1) expect(feedback.toast?.text).toBe('已被领取')
  }
})

it('keeps the question until the answer has come, and some also after a refusal', async () => {
  const { asking, start } = open()
  send.mockResolvedValueOnce({ code: 500, msg: '不能删除' })
  const outcome = start(remove)
  asking.answer(true)
  expect(asking.question).toBe('确定删除？')
  await vi.waitFor(() => expect(feedback.toast?.text).toBe('不能删除'))
  expect(asking.question).toBe('确定删除？')
  asking.answer(true)
  expect([await outcome, asking.question]).toEqual([true, ''])
  expect([refused.mock.calls.length, reload.mock.calls.length]).toEqual([1, 1])
})

it('loads a list of the record anew together with the record, whose journey tells of it', async () => {
  const list = vi.fn()
  await open().start({ send, reload: list })
  expect([reload.mock.calls.length, list.mock.calls.length]).toEqual([1, 1])
})

it('shows the record anew after a lost answer, and closes the question', async () => {
  const { asking, start } = open()
  send.mockRejectedValueOnce(new Unanswered())
  const outcome = start(remove)
  asking.answer(true)
  expect([await outcome, asking.question, reload.mock.calls.length]).toEqual([false, '', 1])
  expect(feedback.modals.pop()?.content).toContain('可能已经提交')
})

it.each([
  ['was stored', { code: 200 }, 1],
  ['may have been stored', new Unanswered(), 1],
  ['was refused', { code: 500 }, 0],
])('counts the tasks that wait for the user anew when something %s', async (_, answer, counts) => {
  const count = vi.spyOn(useRootStore(), 'getPendingNum').mockResolvedValue()
  send.mockImplementationOnce(async () => {
    if (answer instanceof Error) throw answer
    return answer
  })
  await open().start({ send })
  expect(count).toHaveBeenCalledTimes(counts)
  feedback.modals.splice(0)
})

it.each([
  [{ code: 403 }, '无权限访问'],
  [{ code: 500, message: '已被领取' }, '已被领取'],
  [{ code: 12 }, '请稍后再试!'],
])('tells the refusal %j as %s', async (answer, text) => {
  send.mockResolvedValueOnce(answer)
  await open().start({ send })
  expect(feedback.toast?.text).toBe(text)
})
