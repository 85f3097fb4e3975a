import { createApp } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { repeatWhileShown } from './repeatWhileShown'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it('leaves out its turn while the work before is under way, but not when it is wanted at once', async () => {
  const ends: (() => void)[] = []
  const hooks = { show: new Set<() => void>(), hide: new Set<() => void>() }
  let workNow!: () => void
  const work = () => new Promise<void>(end => ends.push(end))
  createApp({ setup: () => void (workNow = repeatWhileShown(5000, work)), render: () => null })
    .provide(screenKey, { hooks } as Screen)
    .mount(document.createElement('div'))
  hooks.show.forEach(hook => hook())
  const begun = async (time: number) => {
    await vi.advanceTimersByTimeAsync(time)
    return ends.length
  }

  expect(await begun(15_000)).toBe(1)
  workNow()
  ends[0]!()
  expect(await begun(5000)).toBe(2)
  ends[1]!()
  expect(await begun(5000)).toBe(3)
  hooks.hide.forEach(hook => hook())
  ends[2]!()
  expect(await begun(15_000)).toBe(3)
})
