/*
 * Takes a search list through two pages, a choice and one more page, once for each kind of choice,
 * then compares the keywords that its requests carried. What is typed must stay out of paging
 * until a choice takes it up.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { useSearchList, type SearchList, type SearchListQuery } from './searchList'

type Page = SearchList<{ id: string }>

it.each<[string, (page: Page) => void]>([
  ['an order', page => page.chooseSort('name')],
  ['a scope', page => page.chooseScope({ dataPermission: 'self', dataPermissions: '' })],
  ['a filter', page => page.applyFilter()],
  ['a tab', page => page.chooseTab('others')],
])('searches for what the box says once %s is chosen, on all pages', async (_, choose) => {
  const request = vi.fn(async ({ page: { current } }: SearchListQuery) => ({
    code: 200,
    data: { records: [{ id: String(current) }], total: 60, pages: 3 },
  }))
  let page!: Page
  createApp({ setup: () => void (page = useSearchList({ request })), render: () => null })
    .use(createPinia())
    .provide(screenKey, { hooks: { show: new Set() } } as unknown as Screen)
    .mount(document.createElement('div'))
  const asked = () => request.mock.calls.map(([{ q }]) => q)
  await vi.waitFor(() => expect(page.list.state.value).toBe('ready'))

  page.keyword.value = '138'
  await page.list.loadMore()
  choose(page)
  // Two pages gave two rows, so a single row means that the new first page has arrived.
  await vi.waitFor(() => expect(page.list.rows.value).toHaveLength(1))
  page.keyword.value = '139'
  await page.list.loadMore()
  // Opening and its second page carry '', the choice and its second page '138'; '139' was never
  // searched for.
  expect(asked()).toEqual(['', '', '138', '138'])
})
