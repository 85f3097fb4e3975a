import { expect, it } from 'vitest'
import { createApp } from 'vue'
import NameAvatar from './NameAvatar.vue'

it.each([
  ['顾北辰', '顾北辰'],
  ['欧阳晓彤', '欧阳'],
  [null, ''],
])('shows what fits of the name %s, without a picture', (name, shown) => {
  const place = document.createElement('div')
  const app = createApp(NameAvatar, { id: '1', name, head: null })
  app.mount(place)
  expect(place.textContent).toBe(shown)
  app.unmount()
})
