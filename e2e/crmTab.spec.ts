/*
 * Drives the CRM home screen: its module tiles and their arrangement, the create menu, the cards
 * with figures and the ticker with news. There is no common setup; a test either calls enter(),
 * which signs in and waits for the tiles, or makes its own visit when the server or the browser
 * must be prepared before the screen loads. Either way it sets the shared `app`, which the helpers
 * read. Arrangements are checked on the screen and in what was sent to the server, and several
 * tests hinge on when the settings are read relative to a change.
 */
import type { Route } from 'playwright-core'
import { expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { finger, swipe } from './browser'

const HOME = '/crm/pages/crmPage/crmPage'

let app: Visit

const modules = () => app.top('.crm-page__modules .module-tile')
const names = () => modules().allTextContents()
/**
 * Without `exact` a name matches as part of a longer one: "新建" would also find "新建联系人".
 */
const button = (name: string) => app.page.getByRole('button', { name, exact: true }).first()
const card = (title: string) => app.top('.stat-card').filter({ hasText: title })

async function enter(phone = '13800000001') {
  app = await visit({ phone })
  await app.open(HOME)
  await modules().first().waitFor()
}

it('shows the modules and the menu that the rights allow', async () => {
  await enter('13800000002')
  expect(await names()).toEqual(['线索', '客户', '联系人', '商机', '跟进记录', '通话记录', '订单', '更多'])
  await button('新建').tap()
  expect(await app.top('.create-menu').innerText()).not.toContain('新建代理商')
  await button('新建联系人').tap()
  await expect.poll(() => app.page.url()).toContain('newContact/newContact')
  // The form was opened from the menu, so the first step back shows the menu again. The open menu
  // is a step of its own, and the second one closes it.
  await app.page.goBack()
  await app.top('.create-menu').waitFor()
  await app.page.goBack()
  await expect.poll(() => app.top('.create-menu').count()).toBe(0)
  expect(app.problems).toEqual([])
})

it('gives way to the phone when somebody goes back on Android, menu and all', async () => {
  app = await visit({ phone: '13800000001' })
  // An init script runs before the page's own scripts, so it has to be added before the screen is
  // opened for the start to see an Android phone.
  await app.page.addInitScript(() => Object.defineProperty(navigator, 'userAgent', { value: 'Android' }))
  await app.open(HOME)
  await button('新建').tap()
  await app.top('.create-menu').waitFor()
  await app.page.goBack()
  const asked = () =>
    app.page.evaluate(() => {
      const { log } = (globalThis as unknown as { phoneSimulator: { log: { name: string }[] } })
        .phoneSimulator
      return log.map(({ name }) => name)
    })
  await expect.poll(asked).toContain('moveToBack')
  // Going back is handed to the phone, which shows in the simulator's log, and the menu stays
  // open. Without the Android user agent the same step closes it, as the test before shows.
  expect(await app.top('.create-menu').count()).toBe(1)
})

it('keeps an arrangement, and leaves the other settings as they are', async () => {
  await enter()
  // Changes the settings on the server after the screen has read them. The saved body must contain
  // this text at the end, which works if the settings are read afresh before saving and not sent
  // from memory.
  await app.server('user', { phone: '13800000001', config: { watermarkText: 'meanwhile' } })
  await button('更多').tap()
  await button('编辑').tap()
  const tiles = app.top('.drag-sort .module-tile')
  await tiles.filter({ hasText: '代理商' }).getByLabel('移除代理商').tap()
  await button('添加发票').tap()
  // One tile was removed and the invoices took its place, which makes nine again. This tenth is
  // refused with the message below and is missing from the expected names.
  await button('添加回款').tap()
  await app.page.getByText('最多选择 9 个').last().waitFor()

  await tiles.first().scrollIntoViewIfNeeded()
  // Boxes are measured relative to the viewport, so they are taken after scrolling. The 30 pixels
  // added below put the finger inside the tile instead of on its corner.
  const [from, to] = await Promise.all([tiles.nth(0).boundingBox(), tiles.nth(2).boundingBox()])
  // Carries the first tile to the third place: 线索, 客户, 联系人 become 客户, 联系人, 线索.
  await swipe(app.page, [from!.x + 30, from!.y + 30], [to!.x + 30, to!.y + 30], 8, 150)
  await button('完成').tap()
  await expect.poll(() => app.top('.edit-more').count()).toBe(0)

  const arranged = [
    '客户',
    '联系人',
    '线索',
    '商机',
    '跟进记录',
    '通话记录',
    '合伙人',
    '订单',
    '发票',
    '更多',
  ]
  expect(await names()).toEqual(arranged)
  // After a reload the order can no longer come from the screen's memory, so it must have been
  // stored.
  await app.page.reload()
  await modules().first().waitFor()
  expect(await names()).toEqual(arranged)
  const [saved] = await app.requests('/system/userConfig')
  expect(JSON.parse(saved!.body).watermarkText).toBe('meanwhile')
})

it('lets a tile fall into its place that was sorted and then flicked away', async () => {
  app = await visit({ phone: '13800000001' })
  await app.open('/crm/pages/setLabelBar/setLabelBar')
  await button('编辑').tap()
  const placeOf = async (name: string) => {
    const { x, y } = (await app.top('.drag-sort li').filter({ hasText: name }).boundingBox())!
    return [x, y]
  }
  const first = await placeOf('全部动态')
  const [x, y] = await placeOf('发票')
  const { press, move, lift } = await finger(app.page)
  await press([x! + 20, y! + 20])
  await move([first[0]! + 20, first[1]! + 20])
  // Waits until the first tile has made way, which means the sorting has taken place. Moving on
  // earlier would test a drag that had not sorted anything yet.
  await expect.poll(() => placeOf('全部动态')).not.toEqual(first)
  // Takes the finger far from the place it sorted into and lifts it at once. The tile must still
  // come to rest in the first place and not stay where the finger left it.
  await move([200, 600])
  await lift()
  await expect.poll(() => placeOf('发票')).toEqual(first)
})

it('has room for what the user sees, not for modules without a right', async () => {
  await enter('13800000002')
  await button('更多').tap()
  await button('编辑').tap()
  // This user sees seven modules, so an eighth fits below the limit of nine. Modules hidden for
  // lack of a right must not use up places.
  await button('添加公海').tap()
  await button('完成').tap()
  await expect
    .poll(names)
    .toEqual(
      expect.arrayContaining(['线索', '客户', '联系人', '商机', '跟进记录', '通话记录', '订单', '公海']),
    )
})

it('saves no arrangement over settings that it could not read', async () => {
  await enter()
  await button('更多').tap()
  await button('编辑').tap()
  await button('移除客户').tap()
  // Set after the screen has loaded, so it hits the reading that comes before a save. The first
  // tap on "完成" then sends nothing, and the second saves the change, which was kept meanwhile.
  await app.server('disturb', { path: '/system/userConfig/getMyConfig', http: 500 })
  await button('完成').tap()
  await app.says('')
  expect(await app.requests('/system/userConfig')).toEqual([])
  await button('完成').tap()
  await expect.poll(names).not.toContain('客户')
})

it('offers no arrangement to change that it could not read, and shows none from before a change', async () => {
  const CONFIG = '/system/userConfig/getMyConfig'
  // what only got lost would be asked for again
  const REFUSAL = { code: 500, success: 1, msg: '系统繁忙' }
  app = await visit({ phone: '13800000001' })
  // Refuses the settings until the route is taken away, so the start and repeated readings fail
  // alike.
  await app.page.route(`**${CONFIG}`, request => request.fulfill({ json: REFUSAL }))
  await app.open(HOME)
  const failure = app.top('button').filter({ hasText: '加载失败，点击重试' }).first()
  await failure.waitFor()
  await expect.poll(names).toEqual(['更多'])
  await button('更多').tap()
  await app.page.getByText('首页应用').waitFor()
  // With the arrangement unread there is nothing to edit, as a save would start from an incomplete
  // list.
  expect(await button('编辑').count()).toBe(0)
  await app.page.unroute(`**${CONFIG}`)
  await app.top('.edit-more').getByText('加载失败，点击重试').tap()
  await button('编辑').tap()

  // coming back asks for what is being changed
  let hasAnswer = false
  let release = () => {}
  // The executor runs at once, so `release` is already the promise's own resolver when the route
  // below is set up.
  const released = new Promise<void>(resolve => (release = resolve))
  // the browser itself would keep a second question back until the server has answered the first
  const answerLate = async (request: Route) => {
    // Fetches the server's answer now and delivers it later. It therefore describes the settings
    // before the change, however late it arrives.
    const response = await request.fetch()
    hasAnswer = true
    await released
    await request.fulfill({ response })
  }
  await app.page.route(`**${CONFIG}`, answerLate, { times: 1 })
  await app.page.evaluate(() => (location.hash = '/pages/language/language'))
  await app.top('[role=radio]').first().waitFor()
  await app.page.goBack()
  // The change may begin once the old state has been fetched. Otherwise the held answer could
  // already contain the change and prove nothing.
  await expect.poll(() => hasAnswer).toBe(true)
  await button('移除客户').tap()
  await button('完成').tap()
  await app.top('.edit-more').waitFor({ state: 'detached' })
  // The listener has to be in place before the release, or the event could pass before anybody
  // waits for it.
  const late = app.page.waitForEvent('requestfinished', request => request.url().endsWith(CONFIG))
  release()
  await late
  expect(await names()).not.toContain('客户')
  app.problems.splice(0)
})

it('counts by period, and asks again after a failure', async () => {
  await enter()
  const brief = card('销售简报')
  await expect.poll(() => brief.innerText()).toMatch(/\d+\s*新增\s*客户数/)
  // Comes after the first figures are shown, so the failure hits the request for the new period.
  // The repeated request must keep that period, from 1 January to 31 December, and not return to
  // the month.
  await app.server('disturb', { path: '/crm/count/saleCount', http: 500 })
  await brief.getByText('本月').tap()
  await app.page.getByText('今年', { exact: true }).tap()
  await brief.getByText('加载失败，点击重试').tap()
  await brief.locator('dd').first().waitFor()
  expect((await app.requests('/crm/count/saleCount')).at(-1)!.url).toMatch(
    /beginTime=\d+-01-01.*endTime=\d+-12-31/,
  )
})

it('reads the settings once at the start, and them and all figures anew on each return', async () => {
  await enter()
  const paths = [
    '/system/userConfig/getMyConfig',
    '/crm/count/saleCount',
    '/crm/crmTarget/countIndicatorsMenoy',
    '/crm/arrival/sumMoneyTop10',
    '/crm/opportunity/countAllByProcess',
  ]
  // Counts the requests per path. One each after the start and two each after coming back mean
  // that neither the settings nor a card is read twice in one go.
  const asked = () => Promise.all(paths.map(async path => (await app.requests(path)).length))
  await expect.poll(asked).toEqual([1, 1, 1, 1, 1])
  await button('新建').tap()
  await button('新建联系人').tap()
  await app.top('.form-row').first().waitFor()
  await app.page.goBack()
  await expect.poll(asked).toEqual([2, 2, 2, 2, 2])
})

it('shows how much of a target was achieved', async () => {
  app = await visit({ phone: '13800000001' })
  await app.server('disturb', {
    path: '/crm/crmTarget/countIndicatorsMenoy',
    http: 200,
    reply: {
      code: 200,
      success: 0,
      data: { sumMoney: 1234567, countIndicatorsMenoy: 154321, percent: '12.5%' },
    },
  })
  await app.open(HOME)
  const target = card('销售任务')
  await expect.poll(() => target.innerText()).toContain('12.5%')
  // Amounts arrive in thousandths and are rounded to two decimals: 1234567 / 1000 = 1234.567,
  // shown as 1234.57, and 154321 becomes 154.32. The percentage is shown as it was sent.
  expect(await target.locator('dd').allTextContents()).toEqual(['¥1234.57', '¥154.32'])
})

it('starts again with one tap when the first start found no line', async () => {
  app = await visit({ phone: '13800000001' })
  await app.page.route(/\/api\//, route => route.abort())
  await app.open(HOME)
  const retry = app.page.getByRole('button', { name: '重试' })
  await retry.waitFor()
  await app.page.unroute(/\/api\//)
  await retry.tap()
  await expect.poll(names).toContain('客户')
  // The same tap must bring the figures as well as the modules, without a second retry on the
  // card.
  await expect.poll(() => card('销售漏斗').locator('li').count()).toBeGreaterThan(3)
})

it('tells the news of followed records, until they are read', async () => {
  await enter()
  await app.top('.ticker').getByText('跟进了客户').tap()
  const unread = app.top('.message-card.is-unread')
  await expect.poll(() => unread.count()).toBe(9)
  await unread.first().tap()
  await expect.poll(() => app.page.url()).toContain('customerDetail/customerDetail?id=')
  await app.page.goBack()
  // Opening one message marks it as read, so nine unread become eight on return.
  await expect.poll(() => unread.count()).toBe(8)

  await button('更多').tap()
  await button('已读全部消息').tap()
  await button('确定').tap()
  await app.top('.load-note').filter({ hasText: '暂无数据' }).waitFor()
  await app.page.goBack()
  await app.top('.ticker').getByText('暂无最新动态').tap()
  // With nothing unread the ticker still leads to the messages, and the list now shows those
  // already read.
  await expect.poll(() => app.top('.message-card').count()).toBe(20)
})

it('opens the record of a notice that waited for the start', async () => {
  app = await visit({ phone: '13800000001' })
  await app.page.addInitScript(() => {
    // The script runs again for each document that loads. The mark in sessionStorage plants the
    // notice once, or it would be back after a reload, and about: pages are left out because they
    // may refuse access to storage.
    if (location.protocol === 'about:' || sessionStorage.getItem('noticed')) return
    sessionStorage.setItem('noticed', '1')
    localStorage.setItem('notifyData', 'autostringify-{"type":"customer","data":{"id":"7"}}')
  })
  await app.open(HOME)
  await expect.poll(() => app.page.url()).toContain('customerDetail/customerDetail?id=7')
  await app.page.goBack()
  await modules().first().waitFor()
  // The notice is removed once it is used, so it does not open the customer again at the next
  // start.
  expect(await app.page.evaluate(() => localStorage.getItem('notifyData'))).toBeNull()
})
