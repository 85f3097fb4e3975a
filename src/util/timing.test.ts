import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { debounce, throttle } from './timing'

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
