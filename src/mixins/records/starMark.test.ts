import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { crmApi } from '@/api/crm'
import { moment } from '@/mixins/server/moments'
import { feedback } from '@/shell/feedback'
import { readStar, updateAttention } from './starMark'

const reply = (success: number) => Promise.resolve({ success, data: undefined as never })

beforeEach(() => {
  vi.useFakeTimers()
})

afterEach(() => {
  vi.useRealTimers()
})

it('sends one change for each record once the taps have paused', async () => {
  const send = vi.spyOn(crmApi, 'customerAttention').mockImplementation(() => reply(0))
  const first = updateAttention(crmApi.customerAttention, '1', true)
  const second = updateAttention(crmApi.customerAttention, '2', false)
  void updateAttention(crmApi.customerAttention, '1', false)
  await vi.advanceTimersByTimeAsync(199)
  void updateAttention(crmApi.customerAttention, '1', true)
  await vi.advanceTimersByTimeAsync(199)
  expect(send.mock.calls).toEqual([[{ id: '2' }]])
  expect(feedback.toast).toMatchObject({ text: '取消关注成功！', icon: 'success' })
  await vi.advanceTimersByTimeAsync(1)
  expect(send.mock.calls).toEqual([[{ id: '2' }], [{ id: '1' }]])
  expect(await Promise.all([first, second])).toEqual([true, false])
})

it('sends nothing when the taps end where they began', async () => {
  const send = vi.spyOn(crmApi, 'clueAttention').mockImplementation(() => reply(0))
  const state = updateAttention(crmApi.clueAttention, '3', true)
  void updateAttention(crmApi.clueAttention, '3', false)
  await vi.runAllTimersAsync()
  expect(send).not.toHaveBeenCalled()
  expect(await state).toBe(false)
})

it('turns the mark back when it was tapped while the request was on its way', async () => {
  let answer = () => {}
  const send = vi
    .spyOn(crmApi, 'contactsAttention')
    .mockImplementationOnce(() => new Promise(resolve => (answer = () => resolve({ success: 0 }))))
    .mockImplementation(() => reply(0))
  const state = updateAttention(crmApi.contactsAttention, '4', true)
  await vi.advanceTimersByTimeAsync(200)
  void updateAttention(crmApi.contactsAttention, '4', false)
  answer()
  expect(await state).toBe(false)
  expect(send).toHaveBeenCalledTimes(2)
})

it('answers what the server still holds when it refused', async () => {
  vi.spyOn(crmApi, 'opportunityAttention')
    .mockImplementationOnce(() => reply(1))
    .mockImplementationOnce(() => Promise.reject(new Error('offline')))
  for (let times = 0; times < 2; times++) {
    const state = updateAttention(crmApi.opportunityAttention, '5', true)
    await vi.runAllTimersAsync()
    expect(await state).toBe(false)
  }
})

it('sends nothing for a star that is turned back after a refusal', async () => {
  const send = vi.spyOn(crmApi, 'clueAttention').mockImplementation(() => reply(1))
  void updateAttention(crmApi.clueAttention, '7', true)
  await vi.runAllTimersAsync()
  void updateAttention(crmApi.clueAttention, '7', false)
  await vi.runAllTimersAsync()
  expect(send).toHaveBeenCalledTimes(1)
})

it('shows what was stored until an answer comes that was asked for after it', async () => {
  vi.spyOn(crmApi, 'customerAttention').mockImplementation(() => reply(0))
  const beforeTap = moment()
  expect(readStar('8', false, beforeTap)).toBe(false)
  void updateAttention(crmApi.customerAttention, '8', true)
  const beforeStoring = moment()
  expect(readStar('8', false, beforeStoring)).toBe(true)
  await vi.runAllTimersAsync()
  expect([beforeTap, beforeStoring].map(askedAt => readStar('8', false, askedAt))).toEqual([true, true])
  // a colleague's phone has turned it over
  expect(readStar('8', false, moment())).toBe(false)
})
