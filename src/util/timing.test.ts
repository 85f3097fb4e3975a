/*
 * Checks the three call limiters to the exact millisecond, without real waiting. The clock is
 * faked before each test and restored after it; throttle depends on this too, as it reads
 * `performance.now()`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { atMost, debounce, throttle } from './timing'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('debounce runs the last call of a burst, with its receiver and arguments', () => {
  const calls: unknown[] = []
  const list = {
    name: 'list',
    load: debounce(function (this: { name: string }, page: number, size: number) {
      calls.push([this.name, page, size])
    }, 200),
  }
  list.load(1, 20)
  vi.advanceTimersByTime(199)
  list.load(2, 20)
  // The second call restarted the wait, so nothing has run after 398 ms; one more completes its
  // 200.
  vi.advanceTimersByTime(199)
  expect(calls).toEqual([])
  vi.advanceTimersByTime(1)
  expect(calls).toEqual([['list', 2, 20]])
})

it('throttle runs the first call of each window and none afterwards', () => {
  const calls: number[] = []
  const send = throttle((n: number) => calls.push(n), 1200)
  send(1)
  vi.advanceTimersByTime(1199)
  send(2)
  vi.advanceTimersByTime(1)
  send(3)
  vi.runAllTimers()
  expect(calls).toEqual([1, 3])
})

it('atMost lets the next one begin when one has ended, however it ended', async () => {
  const inTurn = atMost(2)
  const begun: number[] = []
  const ends: (() => void)[] = []
  const works = [0, 1, 2, 3].map(index =>
    inTurn(() => {
      begun.push(index)
      // Work 0 rejects and the others resolve, so a failed work must also hand its place to the
      // next.
      return new Promise<void>((resolve, reject) => ends.push(index ? resolve : () => reject(new Error())))
    }).catch(() => undefined),
  )
  expect(begun).toEqual([0, 1])
  ends[0]!()
  await works[0]
  expect(begun).toEqual([0, 1, 2])
  ends[1]!()
  await works[1]
  expect(begun).toEqual([0, 1, 2, 3])
})
