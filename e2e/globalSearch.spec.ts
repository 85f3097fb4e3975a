import { expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { onDetail } from './detail'

let app: Visit

const tabs = () => app.page.getByRole('tab').allInnerTexts()
const names = () => app.top('.record-card h3').allInnerTexts()

async function search(word: string) {
  await app.page.getByRole('searchbox').fill(word)
  await app.page.getByRole('button', { name: '搜索', exact: true }).tap()
}

it('finds records of every kind by one word, and opens and calls them', async () => {
  app = await visit({ phone: '13800000001' })
  await app.open('/pages/globalSearch/index')
  await search('苏州')
  await expect.poll(tabs).toContainEqual(expect.stringMatching(/^客户\(\d+\)$/))
  // a pool has a tab of its own
  expect((await tabs()).filter(name => name.includes('公海')).length).toBe(1)

  await app.page.getByRole('tab', { name: '公海' }).tap()
  await expect.poll(async () => (await app.requests('/crm/clue/poolPage')).length).toBe(1)
  const [asked] = await app.requests('/crm/clue/poolPage')
  expect(JSON.parse(asked!.body)).toMatchObject({ poolId: expect.stringMatching(/^\d{19}$/) })

  await app.page.getByRole('tab', { name: '联系人' }).tap()
  const [contact] = await expect.poll(names).not.toHaveLength(0).then(names)
  await app.top('.record-card').first().getByRole('button', { name: '呼叫' }).tap()
  const call = app.page.getByRole('dialog', { name: '呼叫' })
  await call.getByText(contact!, { exact: true }).waitFor()
  for (const name of ['手机', '电话']) await call.getByText(name, { exact: true }).waitFor()
  // the back key closes the sheet, not the search
  await app.page.goBack()
  await call.waitFor({ state: 'detached' })

  await app.page.getByRole('tab', { name: /^客户/ }).tap()
  await app.top('.record-card').first().locator('h3').tap()
  await app.top('.detail-card').waitFor()
  expect(app.problems).toEqual([])
})

it('finds a customer no more who was deleted from there', async () => {
  app = await visit({ phone: '13800000001' })
  const on = onDetail(app)
  await app.open('/pages/globalSearch/index')
  await search('苏州')
  await app.page.getByRole('tab', { name: /^客户/ }).tap()
  const [first, ...others] = await expect.poll(names).not.toHaveLength(0).then(names)
  await app.top('.record-card').first().locator('h3').tap()
  await on.act('删除')
  await on.answer('确认删除客户？', '确定').tap()
  await expect.poll(names).toEqual(others)
  expect(first).toBeTruthy()
  expect(await app.page.getByRole('tab', { selected: true }).innerText()).toBe(`客户(${others.length})`)
})

it('drops what an earlier word found, however late it comes', async () => {
  app = await visit({ phone: '13800000001' })
  await app.open('/pages/globalSearch/index')
  const first = await app.hold('/crm/common/searchAll')
  await search('苏州')
  await first.asked()
  await search('没有这样的记录')
  await app.top('.load-note').getByText('暂无数据').waitFor()
  await first.release()
  expect(await tabs()).toEqual([])

  // nothing is left to wait for once the word is gone
  const last = await app.hold('/crm/common/searchAll')
  await search('苏州')
  await last.asked()
  await search('')
  await app.top('.load-note').getByText('暂无数据').waitFor()
})

it('names what it has found, however late the rows of another tab come', async () => {
  app = await visit({ phone: '13800000001' })
  await app.open('/pages/globalSearch/index')
  await search('苏州')
  await expect.poll(names).not.toHaveLength(0)
  const late = await app.hold('/crm/contacts/page')
  await app.page.getByRole('tab', { name: '联系人' }).tap()
  await late.asked()
  await app.page.getByRole('tab', { name: /^客户/ }).tap()
  await expect.poll(names).not.toHaveLength(0)
  await late.release()
  expect(await names()).not.toContain('')
})
