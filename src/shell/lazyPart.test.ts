import { expect, it, vi } from 'vitest'
import { createApp, h } from 'vue'
import { lazyPart } from './lazyPart'

it('asks for a part again until it has come', async () => {
  vi.useFakeTimers()
  const load = vi.fn(async () => () => 'here')
  for (let misses = 0; misses < 3; misses++) load.mockRejectedValueOnce(new TypeError('There is no line'))
  const part = lazyPart(load)
  const place = document.createElement('div')
  const app = createApp(() => h(part))
  app.mount(place)
  await vi.runAllTimersAsync()
  expect(place.textContent).toBe('here')
  app.unmount()
  vi.useRealTimers()
})
