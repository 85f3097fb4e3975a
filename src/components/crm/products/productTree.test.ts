/*
 * Mounts the real tree in the page and drives it through the DOM as a user would: choose a type,
 * search, confirm, close, open again. `show` is the only state shared with the component, which
 * writes back to it through `onUpdate:show`.
 */
import { createApp, h, ref } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import { screenKey } from '@/shell/screen'
import ProductTree from './ProductTree.vue'

/**
 * A timer fires after the pending promise callbacks, so Vue has redrawn by the time this resolves.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

it('opens with all types and none of them chosen, whatever was done there before', async () => {
  const show = ref(false)
  const types = ['视觉', '输送'].map(name => ({ id: name, name }))
  const tree = () =>
    h(ProductTree, {
      types,
      state: 'ready',
      show: show.value,
      'onUpdate:show': isOpen => (show.value = isOpen),
    })
  const app = createApp(tree)
  // no screen: the sheet is drawn in the page
  app.provide(screenKey, undefined as never).mount(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => {
    app.unmount()
    document.body.replaceChildren()
  })
  // Looked up afresh on each call, and the last dialog in the page is the one taken.
  const sheet = () => [...document.querySelectorAll('[role=dialog]')].at(-1)!
  const rows = () =>
    [...sheet().querySelectorAll('[role=radio]')].map(row => [
      row.textContent,
      row.getAttribute('aria-checked'),
    ])

  show.value = true
  await settled()
  sheet().querySelector<HTMLElement>('[role=radio]')!.click()
  const box = sheet().querySelector<HTMLInputElement>('[type=search]')!
  box.value = '视觉'
  box.dispatchEvent(new Event('input'))
  await settled()
  box.form!.dispatchEvent(new Event('submit'))
  await settled()
  expect(rows()).toEqual([['视觉', 'true']])

  show.value = false
  await settled()
  show.value = true
  await settled()
  // Both rows are back and unchecked, so neither the search for 视觉 nor the choice outlived the
  // closing.
  expect(rows()).toEqual([
    ['视觉', 'false'],
    ['输送', 'false'],
  ])
})
