import { expect, it, vi } from 'vitest'
import { feedback } from './feedback'
import { noteMiss, wanted } from './renewal'

const page = (start: string) => `<script type="module" src="${start}"></script>`

/** It would be loaded if it stood in the page. */
const script = document.createElement('script')
script.setAttribute('src', '/assets/index-1.js')

it('offers a fresh start where the server has another build: once, and again when a tap needs a file', async () => {
  vi.spyOn(document, 'querySelector').mockReturnValue(script)
  const answers = {
    'no line': () => Promise.reject(new TypeError('There is no line')),
    'no server': async () => new Response('Bad gateway', { status: 502 }),
    'the same build': async () => new Response(page('/assets/index-1.js')),
  }
  for (const [what, answer] of Object.entries(answers)) {
    vi.stubGlobal('fetch', answer)
    await noteMiss()
    expect(feedback.modals, what).toEqual([])
  }
  vi.stubGlobal('fetch', async () => new Response(page('/assets/index-2.js')))
  const misses = Promise.all([noteMiss(), noteMiss()])
  await vi.waitFor(() => expect(feedback.modals).toHaveLength(1))
  feedback.modals[0]!.answer(false)
  await misses
  await noteMiss()
  expect(feedback.modals).toEqual([])
  await expect(wanted(Promise.reject(new TypeError('It has gone')))).rejects.toThrow()
  await vi.waitFor(() => expect(feedback.modals).toHaveLength(1))
})
