/*
 * Mounts the range picker with the date held at 31 March 2026 and compares the ranges that it
 * reports through `onChange`. Each test gets its own component from `open` and taps buttons by
 * their visible text.
 */
import { createApp, nextTick } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import FilterTime from './FilterTime.vue'

// Month 2 is March. Only `Date` is faked, so real timers go on running.
beforeEach(() => vi.useFakeTimers({ now: new Date(2026, 2, 31, 9), toFake: ['Date'] }))
afterEach(() => vi.useRealTimers())

const none = { startTime: '', endTime: '' }

/** The host holds the range, and lets it go through no `v-model` of its own. */
function open(props: object) {
  const onChange = vi.fn()
  const root = document.createElement('div')
  createApp(FilterTime, { modelValue: none, onChange, 'onUpdate:modelValue': vi.fn(), ...props }).mount(root)
  const tap = async (text: string) => {
    ;[...root.querySelectorAll('button')].find(button => button.textContent.trim() === text)!.click()
    await nextTick()
  }
  return { onChange, tap }
}

it('works out a remembered range that has no days yet', () => {
  const { onChange } = open({ whichTime: 7 })
  // Seven days back from the 31st is the 24th, and both end days count in full.
  expect(onChange.mock.calls).toEqual([
    [{ startTime: '2026-03-24 00:00:00', endTime: '2026-03-31 23:59:59', whichTime: 7 }],
  ])
})

it('tells the range that was tapped, not the one before', async () => {
  const { onChange, tap } = open({})
  await tap('昨天')
  await tap('最近一月')
  // A month back from 31 March ends on 28 February, the last day of that month in 2026.
  expect(onChange.mock.calls.flat()).toEqual([
    { startTime: '2026-03-30 00:00:00', endTime: '2026-03-30 23:59:59', whichTime: 'yesterday' },
    { startTime: '2026-02-28 00:00:00', endTime: '2026-03-31 23:59:59', whichTime: 30 },
  ])
})

it('keeps the days for a custom range where the host asks for that', async () => {
  const { onChange, tap } = open({ isClean: false })
  await tap('今天')
  await tap('自定义时间')
  // The one call comes from the first tap; the custom range adds none.
  expect(onChange).toHaveBeenCalledTimes(1)
})
