/*
 * Runs the countdown on a fake clock, inside an effect scope that is stopped after each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { feedback, hideToast } from '@/shell/feedback'
import { useSmsCode } from './useSmsCode'

let scope = effectScope()
const create = () => scope.run(() => useSmsCode(60))!

beforeEach(() => {
  scope = effectScope()
  // The toast is shared state: one left by an earlier test would spoil the check for `undefined`
  // below.
  hideToast()
  vi.useFakeTimers()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

it('counts by the clock, also while the timers of a hidden app stand still', async () => {
  const { label, canGetCode, getCode } = create()
  expect(label.value).toBe('获取验证码')
  expect(await getCode(async () => ({ code: 200 }))).toBe(true)
  vi.advanceTimersByTime(1000)
  expect(label.value).toBe('59s')

  // Moves the clock without running a timer. At the next tick 1 + 50 + 1 seconds have passed, so
  // 60 - 52 leaves 8; counting ticks would show 58.
  vi.setSystemTime(Date.now() + 50_000)
  vi.advanceTimersByTime(1000)
  expect(label.value).toBe('8s')
  vi.advanceTimersByTime(8000)
  expect([label.value, canGetCode.value]).toEqual(['重新获取', true])
})

it.each([
  ['the server refuses', async () => ({ code: 500, msg: '发送过于频繁' }), '发送过于频繁'],
  ['no reply comes', () => Promise.reject(new Error('offline')), undefined],
])('lets the user ask again at once when %s', async (_, send, told) => {
  const { canGetCode, getCode } = create()
  expect(await getCode(send)).toBe(false)
  expect(canGetCode.value).toBe(true)
  expect(feedback.masks).toEqual([])
  expect(feedback.toast?.text).toBe(told)
})
