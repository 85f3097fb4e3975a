/*
 * Drives the paged record lists in a browser and checks both the rows on the screen and the
 * requests behind them. The contacts list is opened before each test, so a test starts with one
 * page of rows and one request for it in the log, and the counts below include that request. The
 * helpers look at the shared `app` at the moment they are called, and results that arrive later
 * are polled. Tests about another list open it over the contacts.
 */
import { beforeEach, expect, it } from 'vitest'
import { loseAnswer, visit, type Visit } from './app'
import { swipe } from './browser'
import { onDetail } from './detail'

const PAGE = '/crm/contacts/page'

let app: Visit
beforeEach(async () => {
  app = await visit({ phone: '13800000001' })
  await app.open('/crm/pages/crmList/contacts')
  await cards().first().waitFor()
})

const cards = () => app.top('.record-card')
/**
 * allTextContents() does not wait: it returns the names that are there now, or an empty list. So a
 * card must have been waited for, or the result polled, before a name is taken from it.
 */
const names = () => cards().locator('h3').allTextContents()
const button = (name: string | RegExp) => app.page.getByRole('button', { name }).first()
/**
 * Turns the log into parsed queries and bodies, oldest first, so at(-1) is the latest question and
 * [2] the third. The base address serves the URL constructor, which throws on a relative address
 * without one.
 */
const asked = async () =>
  (await app.requests(PAGE)).map(({ url, body }) => ({
    query: Object.fromEntries(new URL(url, 'http://server').searchParams),
    body: JSON.parse(body),
  }))
/**
 * Jumps to the bottom as it is at this moment. The height grows with the rows, so a test has to
 * wait for the new count before it scrolls again, or the second jump may end where the first did.
 */
const scroll = () => app.top('.paged-list').evaluate(list => list.scrollTo(0, list.scrollHeight))

it('brings the next pages as they are reached, without a row twice', async () => {
  expect(await cards().count()).toBe(20)
  await scroll()
  await expect.poll(() => cards().count()).toBe(40)
  await scroll()
  await expect.poll(() => cards().count()).toBe(60)
  expect((await asked()).map(({ query }) => query.current)).toEqual(['1', '2', '3'])
  // Compares whole card texts: 60 cards must give 60 different texts. A page that was added twice
  // would leave the count of cards right at first glance but the set smaller.
  expect(
    new Set(await app.top('.record-card').evaluateAll(all => all.map(card => card.textContent))).size,
  ).toBe(60)
})

it('finds by a word in the chosen field, and starts again at the first page', async () => {
  await scroll()
  // The second page has to be there first, as a search from page 1 could not show that the paging
  // starts again.
  await expect.poll(() => cards().count()).toBe(40)
  const [name] = await names()
  await app.top('input[type=search]').fill(name!)
  await app.page.keyboard.press('Enter')
  await expect.poll(async () => new Set(await names()).size).toBe(1)
  const { query, body } = (await asked()).at(-1)!
  expect(query).toMatchObject({ current: '1', size: '20', typeDataPermission: 'all' })
  // toMatchObject() wants arrays of equal length, so the field must be the one condition in the
  // body, though it may have more properties than these.
  expect(body.contactsDetailList).toMatchObject([
    { likeQuery: true, systemField: 'name', defineFormContent: [name] },
  ])
  expect(body).not.toHaveProperty('permission')
})

it('sorts by what was confirmed, not by what was only tapped, and shows it from the top', async () => {
  await scroll()
  await expect.poll(() => cards().count()).toBe(40)
  await button('创建时间').tap()
  const sheet = app.page.getByRole('dialog', { name: '排序' })
  await sheet.getByRole('radio', { name: '最后修改时间' }).tap()
  await sheet.getByRole('button', { name: '升序' }).tap()
  // The log holds pages 1 and 2 by now. The taps on a field and a direction must not have added a
  // third request; that comes with the confirmation.
  expect(await asked()).toHaveLength(2)
  await sheet.getByRole('button', { name: '确定' }).tap()
  await expect.poll(async () => (await asked()).length).toBe(3)
  expect((await asked())[2]!.body).toMatchObject({ sortField: 'updateTime', orderType: 'asc', isForm: 0 })
  // Falling from 40 to 20 shows that the sorted page replaced the old rows instead of being added
  // below them.
  await expect.poll(() => cards().count()).toBe(20)
  expect(await app.top('.paged-list').evaluate(list => list.scrollTop)).toBe(0)
})

it('refreshes by a pull', async () => {
  await swipe(app.page, [180, 300], [180, 560])
  // The first request came from opening the list, the second from the pull.
  await expect.poll(async () => (await asked()).length).toBe(2)
  await expect.poll(() => app.top('.paged-list__note').count()).toBe(0)
})

it('keeps its rows when the line is lost, and goes on where it stopped', async () => {
  await app.page.context().setOffline(true)
  await scroll()
  await app.page.getByText('加载失败，点击重试').waitFor()
  expect(await cards().count()).toBe(20)
  await app.page.context().setOffline(false)
  // The tap repeats the page that failed: 20 rows become 40. A restart from the first page would
  // leave 20.
  await app.page.getByText('加载失败，点击重试').tap()
  await expect.poll(() => cards().count()).toBe(40)
})

it('asks on the next return for what was lost on this one', async () => {
  await scroll()
  await expect.poll(() => cards().count()).toBe(40)
  const [first, second] = await names()
  const on = onDetail(app)
  await cards().first().locator('h3').tap()
  // Set up while the detail screen is open, because deleting leads back to the list, which then
  // asks again. With `times: 1` one such request loses its answer and later ones pass.
  await app.page.route(`**${PAGE}?*`, loseAnswer, { times: 1 })
  await on.act('删除')
  await on.answer('确定删除联系人？', '确定').tap()
  await app.page.getByText('加载失败，点击重试').waitFor()
  // The deleted contact still heads the list, since the rows from before stay when the new ones do
  // not come.
  expect((await names())[0]).toBe(first)
  await cards().nth(1).locator('h3').tap()
  await app.top('.detail-card').waitFor()
  await app.page.goBack()
  // Coming back from the second contact makes up for the lost reading: the deleted row is gone and
  // the second name has moved to the top.
  await expect.poll(async () => (await names())[0]).toBe(second)
})

it.each(['viewConfig', 'defineForm'])(
  'asks for the %s again after a refusal, and for no rows before',
  async path => {
    // A refusal inside an answer with HTTP status 200, so the screen has to look at the code in
    // the body and not at the status alone.
    await app.server('disturb', { path: `/system/${path}/*`, http: 200, reply: { code: 500, success: 1 } })
    await app.open('/crm/pages/crmList/opportunity')
    await button('重试').tap()
    await cards().first().waitFor()
    // Takes the oldest request for rows. If one had gone out before the settings were there, it
    // would be this one, without the sort field and the permission that they bring.
    const [first] = await app.requests('/crm/opportunity/page')
    expect(JSON.parse(first!.body)).toMatchObject({ typeDataPermission: 'all', sortField: 'createTime' })
  },
)

it('leaves what was typed while its views were on their way', async () => {
  const [, second] = await names()
  const views = await app.hold('/system/viewConfig/*')
  await app.open('/crm/pages/crmList/contacts')
  // The question for the views must be on its way before anything is typed, or the text would not
  // meet an answer that arrives after it.
  await views.asked()
  await app.top('input[type=search]').fill(second!)
  await views.release()
  await cards().first().waitFor()
  expect(await app.top('input[type=search]').inputValue()).toBe(second)
})

it('shows nothing of an earlier question that is answered late', async () => {
  const [, second] = await names()
  // Keeps back the first search while the second one is answered, which turns the order of the
  // answers round.
  const earlier = await app.hold(PAGE)
  await app.top('input[type=search]').fill('谁也不叫这个名字')
  await app.page.keyboard.press('Enter')
  await earlier.asked()
  await app.top('input[type=search]').fill(second!)
  await app.page.keyboard.press('Enter')
  await expect.poll(async () => [...new Set(await names())]).toEqual([second])
  await earlier.release()
  // Nobody has the name in the held search, so taking over its answer would empty the list. Rows
  // that are still there belong to the later search.
  expect(await cards().count()).toBeGreaterThan(0)
})

it('stars two contacts in a row without opening them', async () => {
  const stars = cards().getByRole('button', { name: '关注' })
  await stars.nth(0).tap()
  await stars.nth(1).tap()
  await expect.poll(async () => (await app.requests('/crm/contacts/attention')).length).toBe(2)
  // The star shows its state through aria-pressed, and the unchanged address below shows that the
  // tap did not reach the card, which would open the contact.
  expect(await stars.nth(0).getAttribute('aria-pressed')).toBe('true')
  expect(new URL(app.page.url()).hash).toContain('crmList/contacts')
})

it('calls a contact over the line that the user chooses', async () => {
  await cards().first().getByRole('button', { name: '呼叫' }).tap()
  // Two dialogs follow each other: this one offers the numbers to call, the next one the lines.
  // The line goes to the server as `channel` and is also kept in localStorage.
  await app.page
    .getByRole('dialog', { name: '呼叫', exact: true })
    .getByRole('button', { name: '呼叫' })
    .first()
    .tap()
  const lines = app.page.getByRole('dialog', { name: '呼出线路' })
  await lines.getByText('中楚云通讯').tap()
  await lines.getByRole('button', { name: '拨打', exact: true }).tap()
  await app.says('')
  const [call] = await app.requests('/system/common/call*')
  expect(call!.url).toMatch(/objectType=contacts.*channel=\w+/)
  expect(await app.page.evaluate(() => localStorage.getItem('callChannel'))).toBeTruthy()
})

it('learns of the pools at the second attempt, and shows the one that is chosen', async () => {
  await app.server('disturb', { path: '/crm/pool/list', http: 500 })
  // The form fields are held so that they arrive after the pool list has failed. The single
  // request counted below must be over before they are released.
  const fields = await app.hold('/system/defineForm/formList')
  await app.open('/crm/pages/crmList/clue?pageType=cluePool')
  await expect.poll(async () => (await app.requests('/crm/pool/list')).length).toBe(1)
  // late fields may ask for nothing
  await fields.release()
  await button('重试').tap()
  await cards().first().waitFor()
  await button('华东公海').tap()
  await app.page.getByRole('dialog', { name: '选择公海' }).getByText('展会线索池').tap()
  const pools = async () =>
    (await app.requests('/crm/clue/poolPage')).map(({ body }) => JSON.parse(body).poolId)
  // Rows were asked for with two different pool ids: that of the pool shown at first and that of
  // the pool chosen in the dialog.
  await expect.poll(async () => new Set(await pools()).size).toBe(2)
  expect(await pools()).not.toContain('')
})

it('shows in its place what was done to a record two screens above', async () => {
  // pages that are asked for together may arrive in any order
  const pages = async () =>
    (await app.requests('/crm/customer/page')).map(({ url }) => /current=(\d)/.exec(url)![1]).sort()
  await app.open('/crm/pages/crmList/customer?pageType=customer')
  await cards().first().waitFor()
  await scroll()
  await expect.poll(() => cards().count()).toBe(40)
  // Counting from 0, this is the 31st card, which lies on the second page (21 to 40). The test
  // therefore needs that page to be read again too.
  const card = cards().nth(30)
  await card.scrollIntoViewIfNeeded()
  const place = await app.top('.paged-list').evaluate(list => list.scrollTop)
  await card.tap()
  await button('写跟进').tap()
  await app.page.getByRole('textbox', { name: '请输入跟进内容' }).fill('约好下周到厂')
  const field = (name: string) => app.page.getByRole('group', { name }).getByRole('button')
  await field('联系人').tap()
  await app.page.getByRole('dialog').getByRole('radio').first().tap()
  await button('确定').tap()
  await field('沟通类型').tap()
  await app.page.getByRole('dialog').getByText('上门拜访').tap()
  await button('确认提交').tap()
  await app.says('添加成功')
  await button('写跟进').waitFor()
  // Saving the follow-up leads back to the customer and asks for no rows yet. The list reads both
  // its pages again when it is returned to, hence two of each below.
  expect(await pages()).toEqual(['1', '2'])
  await app.page.goBack()
  await expect.poll(pages).toEqual(['1', '1', '2', '2'])
  // zh-CN with two digits gives "03/09" for 9 March, and the card writes "03-09".
  const today = new Date().toLocaleDateString('zh-CN', { month: '2-digit', day: '2-digit' }).replace('/', '-')
  await expect.poll(() => card.innerText()).toContain(`最后跟进时间: ${today}`)
  expect(await app.top('.paged-list').evaluate(list => list.scrollTop)).toBe(place)
})

it('names a customer as it is called since it was renamed above', async () => {
  const on = onDetail(app)
  await cards().first().tap()
  await app.top('.card-row').filter({ hasText: '所属客户' }).getByRole('button').first().tap()
  await on.act('编辑')
  const name = app.top('.form-row input').first()
  await expect.poll(() => name.inputValue()).not.toBe('')
  const renamed = `${await name.inputValue()}（集团）`
  await name.fill(renamed)
  await on.button('查询工商信息').tap()
  await on.button('输入客户').tap()
  await on.button('保存').tap()
  await expect.poll(() => on.title().innerText()).toContain(renamed)
  // The first step back leaves the customer for the contact, the second leaves the contact for the
  // list.
  await app.page.goBack()
  await app.page.goBack()
  await expect.poll(() => cards().first().innerText()).toContain(renamed)
})
