import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { computed } from 'vue'
import { today } from '@/util/time'
import { followDays } from './day'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 59, 30) }))
afterEach(() => vi.useRealTimers())

function turnAway(isHidden: boolean) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(isHidden ? 'hidden' : 'visible')
  document.dispatchEvent(new Event('visibilitychange'))
}

it('moves on at midnight, and in the background once the user has come back', () => {
  followDays()
  const shown = computed(today)
  expect(shown.value).toBe('2026-12-31')
  vi.advanceTimersByTime(29_999)
  expect(shown.value).toBe('2026-12-31')
  vi.advanceTimersByTime(1)
  expect(shown.value).toBe('2027-01-01')

  turnAway(true)
  vi.advanceTimersByTime(40 * 3_600_000)
  expect(shown.value).toBe('2027-01-01')
  turnAway(false)
  expect(shown.value).toBe('2027-01-02')
  vi.advanceTimersByTime(8 * 3_600_000)
  expect(shown.value).toBe('2027-01-03')
})
