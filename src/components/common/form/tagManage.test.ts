import { createPinia } from 'pinia'
import { createApp, h, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { feedback } from '@/shell/feedback'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import TagManage from './TagManage.vue'
import { signIn } from '@/util/signIns'

vi.mock('@/shell/stack', async original => ({
  ...(await original<object>()),
  isInSight: () => false,
  openPanel: () => () => undefined,
}))

const groups = [
  {
    id: 'g',
    name: '意向',
    tags: [
      { id: '1', name: '高' },
      { id: '2', name: '低' },
    ],
  },
]
const asked: string[] = []
let saved: () => object
let unmount = () => {}

beforeEach(() => {
  signIn('staff', 'token')
  asked.length = 0
  vi.stubGlobal('fetch', async (url: string, { method, body }: RequestInit) => {
    const path = decodeURIComponent(url.split('/api')[1]!)
    const isList = path.endsWith('/list?') || path.endsWith('/list')
    if (!isList) asked.push(`${method} ${path} ${typeof body === 'string' ? body : ''}`.trim())
    return new Response(JSON.stringify(isList ? { code: 200, success: 0, data: groups } : saved()))
  })
})
afterEach(() => unmount())

const settled = () => new Promise(resolve => setTimeout(resolve, 5))

/** Opens the picker of a record that holds the first tag, and adds the second. */
async function change(props: Record<string, unknown>) {
  const picker = ref<{ showTag(): void } | null>(null)
  const heard = vi.fn()
  const valueIds = ['1']
  const app = createApp(() => h(TagManage, { ref: picker, valueIds, onChange: heard, ...props }))
  app.provide(screenKey, { route: '', query: {} } as Screen)
  app.use(createPinia()).mount(document.body.appendChild(document.createElement('div')))
  unmount = () => app.unmount()
  await settled()
  picker.value!.showTag()
  await settled()
  const tap = async (text: string) => {
    const buttons = [...document.querySelectorAll<HTMLElement>('[role=dialog] button')]
    buttons.find(({ textContent }) => textContent.trim() === text)!.click()
    await settled()
  }
  await tap('低')
  return { heard, tap, valueIds, isOpen: () => document.querySelector('[role=dialog]') !== null }
}

it.each([
  ['clue', { id: '9' }, 'PUT /crm/clue/updateTag {"tagIdList":["1","2"],"id":"9"}'],
  ['friends', { friendsUserId: '9' }, 'GET /corp/corpFriendsUserTag/batchSave?friendsUserId=9&tagIds=1,2'],
  ['group', { friendsGroupId: '9' }, 'GET /corp/corpFriendsGroupTag/batchSave?friendsGroupId=9&tagIds=1,2'],
  ['groupWx', { id: '9' }, 'POST /phone/wxFriendsGroupTag/batchSave {"id":"9","tagIds":["1","2"]}'],
  ['wx', { friendsUserId: '9' }, 'POST /phone/wxFriendsUserTag/batchSave {"id":"9","tagIds":["1","2"]}'],
])('saves the tags of a %s, and says what the server answers', async (apiUrl, apiData, request) => {
  saved = () => ({ code: 500, success: 1, msg: '标签已停用' })
  const picker = await change({ apiUrl, apiData })
  await picker.tap('确定')
  expect(asked).toEqual([request])
  expect(feedback.toast?.text).toBe('标签已停用')
  await expect.poll(picker.isOpen).toBe(false)
  expect(picker.heard.mock.calls).toEqual([[['1', '2']]])
})

it('stays open when the connection is down, and has the record read anew', async () => {
  saved = () => {
    throw new TypeError('offline')
  }
  const picker = await change({ apiUrl: 'clue', apiData: { id: '9' } })
  await picker.tap('确定')
  expect([picker.heard.mock.calls, picker.isOpen()]).toEqual([[[['1', '2']]], true])
})

it('asks again for tags that did not come', async () => {
  vi.stubGlobal('fetch', vi.fn(fetch).mockRejectedValueOnce(new TypeError('offline')))
  const picker = await change({})
  await picker.tap('确定')
  expect(picker.heard.mock.calls).toEqual([[['1', '2']]])
})

it('drops what was cancelled', async () => {
  const picker = await change({})
  await picker.tap('取消')
  await expect.poll(picker.isOpen).toBe(false)
  expect([picker.heard.mock.calls, picker.valueIds]).toEqual([[], ['1']])
})
