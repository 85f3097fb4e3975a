/** People and records, picked for a form and handed back to the field that asked. */
import type { Route } from 'playwright-core'
import { beforeEach, expect, inject, it } from 'vitest'
import { textOf, visit, type Visit } from './app'

let app: Visit

// Signs in with a fresh phone for each test and then goes to the page with the sample form, so no
// choice is carried over from one test to the next.
beforeEach(async () => {
  app = await visit({ phone: '13800000001', company: '青屿自动化' })
  await app.page.goto(`${inject('shellUrl')}pickers.html`)
})

/**
 * These are functions because the app is replaced before each test. A locator kept from an earlier
 * one would belong to a phone no longer in use.
 */
const field = (label: string) => app.top('.form-row').filter({ hasText: label }).getByRole('button')
const button = (name: string) => app.top('button').filter({ hasText: name })
const dialog = () => app.page.getByRole('dialog')
const row = (name: string) => app.top('.form-list-row').filter({ hasText: name })
const name = (index: number) => textOf(app.top('.form-list-row__name').nth(index))

it('picks a person by department, and opens there again', async () => {
  await field('负责人').tap()
  await dialog().getByRole('button', { name: '总经办' }).tap()
  await dialog().getByRole('button', { name: '市场部', exact: true }).tap()
  const person = dialog().locator('.staff-row').first()
  // The text is read while the row is still on screen, and is later compared with what the field
  // shows.
  const chosen = await person.innerText()
  await person.tap()
  await dialog().getByRole('button', { name: '确定' }).tap()
  await expect.poll(() => field('负责人').innerText()).toBe(chosen)

  await field('负责人').tap()
  await expect.poll(() => dialog().locator('.staff-row[aria-pressed=true]').innerText()).toBe(chosen)
  // up to the top, then out
  await app.page.goBack()
  // The picker has reopened inside the department of the chosen person. The first step back goes
  // up one level and the second closes it, and leaving this way must not change the field.
  await dialog().getByRole('button', { name: '总经办' }).waitFor()
  await app.page.goBack()
  await dialog().waitFor({ state: 'detached' })
  expect(await field('负责人').innerText()).toBe(chosen)
  expect(app.problems).toEqual([])
})

it('keeps its place among two thousand people, and draws few of them', async () => {
  const people = Array.from({ length: 2000 }, (_, index) => ({ id: `${index}`, name: `同事${index}` }))
  // Both lists are answered here with the envelope the app expects. Without departments, the two
  // thousand people stand directly on the first level.
  const answer = (data: object[]) => (route: Route) =>
    route.fulfill({ json: { code: 200, success: 0, data } })
  await app.page.route('**/system/user/formList', answer(people))
  await app.page.route('**/system/branch/formList', answer([]))
  await field('负责人').tap()
  const list = dialog().locator('.staff-picker__list')
  const place = () => list.evaluate(({ scrollTop }) => scrollTop)
  const person = dialog().locator('.staff-row').filter({ hasText: '同事1500' })
  await dialog().locator('.staff-row').first().waitFor()
  // Only rows near the visible part are drawn. Person 1500 of 2000 lies three quarters of the way
  // down, so scrolling there is what brings the row into being.
  await list.evaluate(rows => rows.scrollTo(0, (rows.scrollHeight * 3) / 4))
  await person.waitFor()
  const left = await place()

  await dialog().getByRole('searchbox').fill('同事1')
  // A search begins at the top of its results, and clearing it must return to the place held
  // before.
  await expect.poll(place).toBe(0)
  await dialog().getByRole('searchbox').fill('')
  await expect.poll(place).toBe(left)
  await person.tap()
  expect(await dialog().locator('.staff-row').count()).toBeLessThan(200)
  await dialog().getByRole('button', { name: '确定' }).tap()
  await dialog().waitFor({ state: 'detached' })

  await field('负责人').tap()
  await person.waitFor()
  // Waiting for a row does not prove that it is inside the visible part of the list, so its box is
  // compared with the upper and lower edge of the list.
  const [row, seen] = [await person.boundingBox(), await list.boundingBox()]
  expect(row!.y).toBeGreaterThan(seen!.y)
  expect(row!.y + row!.height).toBeLessThan(seen!.y + seen!.height)
})

it('tells whoever hears the app how many colleagues a search has found', async () => {
  await field('负责人').tap()
  await dialog().locator('.staff-picker__branch').first().waitFor()
  const told = () => dialog().getByRole('status').innerText()
  // Nothing is announced before a search. After one, the status gives the number found or says
  // that there is none.
  expect(await told()).toBe('')
  await dialog().getByRole('searchbox').fill('没有这样的人')
  await expect.poll(told).toBe('暂无数据')
  await dialog().getByRole('searchbox').fill('林晓彤')
  await expect.poll(told).toBe('共 1 条')
})

it('picks records of several modules, takes one out again, and hands back the rest', async () => {
  await field('关联业务').tap()
  await row('公司').first().waitFor()
  const [kept, removed] = [await name(0), await name(1)]
  await row(kept).tap()
  await row(removed).tap()
  await button('切换').tap()
  await dialog().getByRole('button', { name: '联系人' }).tap()
  // only people of the picked customers are offered
  await expect.poll(() => row(kept).count()).toBeGreaterThan(0)
  expect(await row(removed).count()).toBeGreaterThan(0)
  await app.top('.form-list-row').first().tap()

  // Two customers and one contact make three. Taking one customer out leaves two, and the contacts
  // offered must then no longer include those of that customer.
  await button('已选择3条数据').tap()
  await row(removed).tap()
  await button('删除').tap()
  await app.page.goBack()
  await button('已选择2条数据').waitFor()
  await expect.poll(() => row(removed).count()).toBe(0)
  expect(await row(kept).count()).toBeGreaterThan(0)
  await button('确定').tap()
  await expect.poll(() => field('关联业务').innerText()).toContain(`(客户)${kept}`)
  expect(await field('关联业务').innerText()).toContain('1')

  // what is held comes along the next time
  await field('关联业务').tap()
  await expect.poll(() => row(kept).getAttribute('aria-pressed')).toBe('true')
  expect(app.problems).toEqual([])
})

it('searches for a word once it is told to, and shows no other rows when that fails', async () => {
  const path = '/system/common/modular/dataList'
  const words = async () => (await app.requests(path)).map(({ body }) => JSON.parse(body).q)
  await app.open('/pages/businessCommon/index?common=customer')
  await row('公司').first().waitFor()
  await app.top('input[type=search]').fill('公司')
  // Bringing the last row into view loads more rows. The typed word has not been submitted, so
  // this second request must still carry the empty search and not the new word.
  await app.top('.form-list-row').last().scrollIntoViewIfNeeded()
  await expect.poll(words).toEqual(['', ''])
  await row('公司').nth(20).waitFor()

  // Only the next request fails, since the retry below succeeds. The word therefore appears twice
  // in the list, once for the failure and once for the retry.
  await app.server('disturb', { path, http: 500 })
  await app.page.keyboard.press('Enter')
  await button('重试').waitFor()
  expect(await app.top('.form-list-row').count()).toBe(0)
  await button('重试').tap()
  await row('公司').first().waitFor()
  expect(await words()).toEqual(['', '', '公司', '公司'])
  // the browser itself complains of the failure
  app.problems.length = 0
})

it('hands a record back to the row that asked, not to the same field in another row', async () => {
  // The second row is filled first and takes the first record, then the first row takes the second
  // record. Different records in reverse order reveal a result that went to the wrong row.
  for (const [index, label] of ['明细2', '明细1'].entries()) {
    await field(label).tap()
    const picked = app.top('.form-list-row').nth(index)
    // rows out of sight have no inner text yet
    const text = (await picked.textContent())!.trim()
    await picked.tap()
    await button('确定').tap()
    await expect.poll(() => field(label).innerText()).toBe(text)
  }
  expect(await field('明细1').innerText()).not.toBe(await field('明细2').innerText())
  expect(app.problems).toEqual([])
})
