/*
 * Works the lists of customers, contacts and follow-ups as a user does: sorting by letter,
 * searching, filtering, calling and going back. Each test opens a list on the shared visit and
 * compares what is on the screen with the requests that the list sent. Since lists load late and
 * in pages, most expectations are polled until the new rows or requests are there.
 */
import { afterEach, beforeEach, expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { swipe } from './browser'
import { onDetail } from './detail'

let app: Visit
beforeEach(async () => {
  app = await visit({ phone: '13800000001' })
})
afterEach(() => expect(app.problems).toEqual([]))

const open = (type: string) => app.open(`/crm/pages/crmList/crmList?type=${type}`)
const button = (name: string) => app.page.getByRole('button', { name }).first()
const dialog = (name: string) => app.page.getByRole('dialog', { name })
/**
 * The bodies come oldest first, so the last one tells which filter and page the list is using now.
 */
const asked = async () =>
  (await app.requests('/crm/customer/page')).map(({ body }) => JSON.parse(body) as Record<string, unknown>)

it('goes from a letter to the customers after it and before it, and keeps what was in sight', async () => {
  await open('customer')
  await app.top('.record-card').first().waitFor()
  await button('排序').tap()
  await dialog('排序').getByText('按首字母排序').tap()
  await app.top('.index-list nav').getByText('S', { exact: true }).tap()
  // those of the order before stand until the new ones have come
  const names = () => app.top('.paged-list:not(.is-outdated) .index-list h3').allInnerTexts()
  // The four characters are read with an S in pinyin, so the list has to begin at that letter and
  // not at its start.
  await expect.poll(async () => (await names())[0]).toMatch(/^[苏绍上深]/)
  const [first] = await names()

  // Dragging down asks for what stands before the letter. Once that has loaded, the former first
  // name has moved to a later place.
  await swipe(app.page, [180, 300], [180, 560])
  await expect.poll(async () => (await names()).indexOf(first!)).toBeGreaterThan(0)
  const all = await names()
  // No customer may appear twice where the part before the letter meets the part after it.
  expect(new Set(all).size).toBe(all.length)
  // Rows were added above, so the scroll position has to grow by their height; near 0, the
  // customers in sight would have been pushed away.
  await expect.poll(() => app.top('.paged-list').evaluate(list => list.scrollTop)).toBeGreaterThan(500)

  // one that stands above the letter is deleted from there
  await app.top('.index-list h3').getByText(all[0]!).tap()
  const on = onDetail(app)
  await on.act('删除')
  await on.answer('确认删除客户', '确定').tap()
  // After the deletion the other names must follow in the same order, without a gap. More may have
  // loaded at the end, hence the cut to the former length less one.
  await expect.poll(async () => (await names()).slice(0, all.length - 1)).toEqual(all.slice(1))
})

it('hides no customer whose letter it has not been told', async () => {
  await open('customer')
  const search = async (word: string) => {
    await button('搜索').tap()
    await dialog('搜索').getByRole('searchbox').fill(word)
    await app.page.keyboard.press('Enter')
  }
  const letters = app.top('.index-list nav button')
  const customers = app.top('.index-list h3')
  await search('苏州')
  await button('排序').tap()
  await dialog('排序').getByText('按首字母排序').tap()
  await expect.poll(() => letters.allInnerTexts()).toEqual(['S'])

  // however often they are asked for
  let isBusy = true
  // The flag is read at every request, so setting it to false later lets the letters through
  // without removing the route.
  await app.page.route('**/customer/nameInitialList*', route =>
    isBusy ? route.fulfill({ json: { code: 500, success: 1, msg: '系统繁忙' } }) : route.continue(),
  )
  await search('')
  // A full page of customers has to appear although the letters could not be read.
  await expect.poll(() => customers.count()).toBe(20)
  const known = await letters.count()
  isBusy = false
  await search('公司')
  // Now that the letters can be read again, the index must grow beyond what was known during the
  // failure.
  await expect.poll(() => letters.count()).toBeGreaterThan(known)
  await expect.poll(() => customers.count()).toBe(20)
})

it('filters by the fields that the user has chosen, by the names of their choices', async () => {
  await open('customer')
  await app.top('.record-card').first().waitFor()
  await button('筛选').tap()
  await button('+ 设置筛选条件').tap()
  await button('客户等级').tap()
  await button('完成').tap()
  await app.says('设置成功')
  await button('筛选').tap()
  await dialog('筛选').getByRole('button', { name: 'A级' }).tap()
  await dialog('筛选').getByRole('button', { name: '自定义时间' }).tap()
  await dialog('筛选').getByRole('button', { name: '开始时间' }).tap()
  await dialog('开始时间').getByRole('button', { name: '确定' }).tap()
  await dialog('筛选').getByRole('button', { name: '确定' }).tap()
  // The choice is sent by its name, A级, within the entry of the field that the user has put among
  // the filters.
  await expect
    .poll(async () => (await asked()).at(-1)!.customerDetailList)
    .toMatchObject([{ likeQuery: true, defineFormContent: ['A级'] }])
  // here one day alone counts, too
  expect((await asked()).at(-1)).toMatchObject({
    beginTime: expect.stringContaining('00:00:00'),
    endTime: '',
  })
  await button('筛选').tap()
  await dialog('筛选').getByRole('button', { name: '重置' }).tap()
  // Resetting is enough to ask again, without a confirmation. The field stays in the request, but
  // with nothing chosen.
  await expect
    .poll(async () => (await asked()).at(-1)!.customerDetailList)
    .toMatchObject([{ defineFormContent: [] }])

  // what was confirmed counts on every page, also when its field is no longer offered
  await button('筛选').tap()
  await dialog('筛选').getByRole('button', { name: 'B级' }).tap()
  await dialog('筛选').getByRole('button', { name: '确定' }).tap()
  await app.top('.paged-list:not(.is-outdated)').waitFor()
  await button('筛选').tap()
  await button('+ 设置筛选条件').tap()
  // The field was chosen before, so this tap takes it out of the offered filters while B级 is still
  // in force.
  await button('客户等级').tap()
  await button('完成').tap()
  await app.top('.search-list').waitFor()
  const before = (await asked()).length
  // Scrolling to the end must bring exactly one more request, for page 2, and still with B级.
  // Otherwise the pages would belong to different filters.
  await app.top('.paged-list').evaluate(list => list.scrollTo(0, list.scrollHeight))
  await expect.poll(async () => (await asked()).length).toBe(before + 1)
  expect((await asked()).at(-1)).toMatchObject({
    current: 2,
    customerDetailList: [{ defineFormContent: ['B级'] }],
  })
})

it('offers the numbers of the one contact that is to be called', async () => {
  await open('contacts')
  await app.top('.record-card').first().getByRole('button', { name: '呼叫' }).tap()
  await dialog('呼叫联系人').getByText('手机').waitFor()
  // One section means one contact: the dialog must not list the numbers of the other cards.
  expect(await dialog('呼叫联系人').locator('section').count()).toBe(1)
})

it('stays when the user goes back from the scopes, which closes them', async () => {
  await open('follow')
  const scopes = dialog('选择范围')
  await button('范围').tap()
  await scopes.waitFor()
  // The open dialog takes up the step back, so the list beneath has to be there still.
  await app.page.goBack()
  await scopes.waitFor({ state: 'detached' })
  await app.top('.record-card').first().waitFor()
})
