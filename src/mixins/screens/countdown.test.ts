import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useCountdown } from './countdown'

const NOW = new Date(2026, 11, 24, 10).getTime()
const SECOND = 1000
const HOUR = 3600 * SECOND

beforeEach(() => void vi.useFakeTimers({ now: NOW }))
afterEach(() => vi.useRealTimers())

it.each([
  ['goes by the clock', 0, 49],
  ['counts the time in the background', 30 * SECOND, 19],
  ['ends when that was longer', HOUR, 0],
  ['goes on when the clock was set back', -HOUR, 49],
  ['goes on when the clock was set back a little', -SECOND / 2, 49],
])('%s', (_, jump, expected) => {
  const { left, start } = effectScope().run(() => useCountdown())!
  start(60)
  vi.advanceTimersByTime(10 * SECOND)
  vi.setSystemTime(Date.now() + jump)
  vi.advanceTimersByTime(SECOND)
  expect(left.value).toBe(expected)
})
