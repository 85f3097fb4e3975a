import { expect, it, vi } from 'vitest'
import { createApp, h } from 'vue'
import { feedback } from './feedback'
import { lazyPart } from './lazyPart'

it('offers a fresh start, once, where parts do not come though the server answers', async () => {
  vi.useFakeTimers()
  let isServerThere = false
  vi.stubGlobal('fetch', async () => {
    if (!isServerThere) throw new TypeError('There is no line')
    return new Response()
  })
  const parts = ['a field', 'a list'].map(() => lazyPart(() => Promise.reject(new Error('404'))))
  const app = createApp(() => parts.map(part => h(part)))
  app.mount(document.createElement('div'))
  const questionsAfter = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds)
    return feedback.modals.length
  }
  expect(await questionsAfter(30_000)).toBe(0)
  isServerThere = true
  expect(await questionsAfter(3000)).toBe(0)
  expect(await questionsAfter(3000)).toBe(1)
  feedback.modals[0]!.answer(false)
  expect(await questionsAfter(30_000)).toBe(0)
  app.unmount()
  vi.useRealTimers()
})
