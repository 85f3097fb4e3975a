import { afterEach, beforeEach, describe, expect, inject, it } from 'vitest'
import { chooseFiles, visit, type HeldAnswer, type SeenRequest, type Visit } from './app'
import { signInByCode } from './signIn'

let app: Visit

beforeEach(async () => {
  app = await visit({ phone: '13800000001' })
})
afterEach(() => expect(app.problems).toEqual([]))

/** Milliseconds after which the app leads to the login. */
const LOGIN_DELAY = 1500

const route = () => new URL(app.page.url()).hash.split('?')[0]
/** Without the search for a new version, for which the app takes its time. */
const requests = async () =>
  (await app.server<SeenRequest[]>('requests'))
    .map(({ url }) => url)
    .filter(url => !url.startsWith('/api/system/appVersion/'))

it('ends at the login screen, once and with nothing in the way, when the sign-in has expired', async () => {
  await app.page.clock.install()
  await app.open('/crm/pages/newContact/newContact')
  await app.top('input').first().waitFor()
  // from now on nobody knows the token
  await app.server('disturb', { path: '/*', times: 1000, reply: { code: 401 } })
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await app.page.getByText('登录过期，请重新登录').waitFor()
  await expect.poll(route).toBe('#/pages/login/login')
  await app.top('[placeholder="请输入手机号"]').fill('13800000001')

  const asked = await requests()
  await app.page.clock.fastForward(LOGIN_DELAY)
  expect(await requests()).toEqual(asked)
  expect(await app.page.locator('.feedback').count()).toBe(0)
  expect(await app.top('[placeholder="请输入手机号"]').inputValue()).toBe('13800000001')
})

interface Phone {
  phoneSimulator: {
    push(event: string, message: object): void
    backKey(): void
    log: { name: string; detail?: unknown }[]
  }
}

it('opens the record of a push message, and calls whom the server names', async () => {
  await app.open('/crm/pages/crmPage/crmPage')
  const log = () => app.page.evaluate(() => (globalThis as unknown as Phone).phoneSimulator.log)
  // the companion app is told last of all
  await expect.poll(async () => (await log()).map(({ name }) => name)).toContain('broadcast')

  await tapNotice()
  await expect.poll(route).toBe('#/tallwick/pages/ticketDetail/ticketDetail')

  // each call needs a tap of its own
  const call = { event: 'callPhone', payload: { data: '13900001111' } }
  await expect.poll(() => app.server('emit', call)).toBe(1)
  await expect.poll(async () => (await log()).at(-1)).toEqual({ name: 'call', detail: '13900001111' })
})

it('leaves who uses the portal alone when the staff sign-in of the same phone ends', async () => {
  await app.page.clock.install()
  const customer = await app.server<string>('signIn', { phone: '13900000001' })
  await app.page.addInitScript(token => {
    if (location.protocol !== 'about:') localStorage.setItem('member-mobile-token', token)
  }, customer)
  await app.open('/pages/file/fileList')
  // the staff's own request is answered when a customer's screen has opened
  const late = await app.hold('/auth/getAuth', { reply: { code: 401 } })
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await late.asked()
  const shared = '/pages/visiting/locationAcquisition'
  const place = JSON.stringify({ lat: 30.2, lng: 120.2 })
  await app.page.evaluate(
    to => (location.hash = to),
    `${shared}?isComponent=true&isMember=true&data=${place}`,
  )
  await expect.poll(route).toBe(`#${shared}`)
  await late.release()

  const tokens = () =>
    app.page.evaluate(() => [localStorage.mobile_token, localStorage['member-mobile-token']])
  await expect.poll(tokens).toEqual([undefined, customer])
  const signed = async () =>
    (await app.requests('/system/member/common/*')).map(({ headers }) => [
      headers.authorization,
      headers.memberauthorization,
    ])
  await expect.poll(signed).toContainEqual([undefined, customer])
  await app.page.clock.fastForward(LOGIN_DELAY)
  expect(route()).toBe(`#${shared}`)
})

/** Whoever comes back hears of it first. */
const expire = () => app.server('disturb', { path: '/auth/getAuth', reply: { code: 401 } })
const comeBack = () => app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
/** The screens hear of it, too. */
const hideAndShow = () =>
  app.page.evaluate(() => {
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }
  })
const signIn = (phone: string) => signInByCode(app, phone)
/** A push message about a ticket. */
const tapNotice = () =>
  app.page.evaluate(() => {
    const payload = JSON.stringify({ type: 'ticket', data: { id: '7' } })
    ;(globalThis as unknown as Phone).phoneSimulator.push('click', { payload })
  })

/** The same, once the user has signed out. */
async function tapNoticeSignedOut() {
  await app.open('/pages/tabbar/mine')
  await app.page.waitForFunction(() => localStorage.userInfo)
  await app.page.getByText('退出登录').tap()
  await app.page.getByRole('button', { name: '确定' }).tap()
  await app.top('form').waitFor()
  await tapNotice()
}

it('gives a half-filled form back to whoever signs in again, and to nobody else', async () => {
  const name = () => app.top('.form-row input').first()

  await app.open('/crm/pages/crmPage/crmPage')
  await app.page.evaluate(() => (location.hash = '/crm/pages/newContact/newContact'))
  await name().fill('沈一诺')
  await expire()
  await comeBack()
  await expect.poll(route).toBe('#/pages/login/login')
  await signIn('13800000001')
  await expect.poll(route).toBe('#/crm/pages/newContact/newContact')
  expect(await name().inputValue()).toBe('沈一诺')

  await expire()
  await comeBack()
  await expect.poll(route).toBe('#/pages/login/login')
  await tapNotice()
  await signIn('13800000002')
  await expect.poll(route).toBe('#/crm/pages/crmPage/crmPage')
  expect(await app.page.locator('.edit-frame').count()).toBe(0)
  await expect.poll(() => app.page.evaluate(() => localStorage.notifyData)).toBeUndefined()
  expect(route()).toBe('#/crm/pages/crmPage/crmPage')
})

it('keeps whom a link signs in while it is still asked whose screens wait for the one before', async () => {
  await app.open('/crm/pages/newContact/newContact')
  await app.page.waitForFunction(() => localStorage.userInfo)
  await expire()
  await comeBack()
  await expect.poll(route).toBe('#/pages/login/login')
  const owner = await app.hold('/system/user/getMyInfo')
  await signIn('13800000001')
  await owner.asked()
  const token = await app.server<string>('signIn', { phone: '13800000002' })
  await app.page.evaluate(to => (location.hash = to), `/pages/thirdIndex/thirdIndex?token=${token}`)
  await expect.poll(route).toBe('#/crm/pages/crmPage/crmPage')
  await owner.release()
  expect(await stored()).toBe(token)
  // the login that came too late
  app.problems.splice(0)
})

it.each([
  ['/pages/schedule/form', '周明远'],
  ['/crm/pages/crmPage/dynamic', '客户(3)'],
  ['/pages/language/language', '英文'],
])('has all that a restored tab could not read, once its owner is back: %s', async (address, text) => {
  await app.open(address)
  await app.top('').getByText(text, { exact: true }).waitFor()
  await endAtServer(await stored())
  await app.page.reload()
  await expect.poll(route).toBe('#/pages/login/login')
  await signIn('13800000001')
  await expect.poll(route).toBe(`#${address}`)
  await app.top('').getByText(text, { exact: true }).waitFor()
})

it.each([
  ['opens a notice that came after signing out once the same person is back', '13800000001'],
  ['opens it to nobody else', '13800000002'],
])('%s', async (_case, next) => {
  await tapNoticeSignedOut()
  await signIn(next)
  await expect.poll(() => app.page.evaluate(() => localStorage.notifyData)).toBeUndefined()
  const isBack = next === '13800000001'
  await expect
    .poll(route)
    .toBe(isBack ? '#/tallwick/pages/ticketDetail/ticketDetail' : '#/crm/pages/crmPage/crmPage')
})

const stored = () => app.page.evaluate(() => localStorage.mobile_token as string | undefined)

const endAtServer = (token?: string) =>
  app.page.evaluate(own => fetch('/api/auth/logout', { headers: { Authorization: own! } }), token)

/** The next tab of the browser signs somebody in. No app runs there that could end it again. */
async function signInNextTab(who: object): Promise<string> {
  const token = await app.server<string>('signIn', who)
  const tab = await app.page.context().newPage()
  await tab.goto(`${inject('appUrl')}api/auth/ping`)
  await tab.evaluate(stored => localStorage.setItem('mobile_token', stored), token)
  await tab.close()
  await expect.poll(stored).toBe(token)
  return token
}

/** The login ends the sign-ins of all tabs. */
async function openLoginNextTab() {
  const tab = await app.page.context().newPage()
  await tab.goto(`${inject('appUrl')}#/pages/login/login`)
  await tab.locator('form').waitFor()
  await tab.close()
}

/** Milliseconds after the last refusal in which the lock opens. */
const LOCK_DELAY = 200
const lock = (until: number) => app.server('user', { phone: '13800000001', lockedUntil: until })
/** `late` is the answer to the question whether the lock still holds. */
const overTheLock = async (phone: string, late: HeldAnswer) => {
  await lock(0)
  await app.page.evaluate(() => (location.hash = '/pages/login/login'))
  await app.top('form').waitFor()
  await late.release()
  await signIn(phone)
}
const whileOthersComeNextDoor = async (_phone: string, late: HeldAnswer) => {
  await late.release()
  await signInNextTab({ phone: '13800000002' })
  await lock(0)
  await app.page.clock.fastForward(60_000)
}

it.each([
  ['who signs in again', '13800000001', overTheLock],
  ['not the next person', '13800000002', overTheLock],
  ['who stays, whoever signs in in the next tab', '13800000001', whileOthersComeNextDoor],
])('gives what working hours have locked back: %s', async (_case, phone, comeIn) => {
  const name = () => app.top('.form-row input').first()
  let underWay = 0
  app.page.on('request', () => underWay++)
  app.page.on('requestfinished', () => underWay--)
  app.page.on('requestfailed', () => underWay--)
  await app.page.clock.install()
  await app.open('/crm/pages/crmPage/crmPage')
  await app.top('.module-tile').first().waitFor()
  await app.page.evaluate(() => (location.hash = '/crm/pages/newContact/newContact'))
  await name().fill('沈一诺')
  const late = await app.hold('/system/userConfig/getUserNotInWorkTime')
  await lock(Date.now() + 3_600_000)
  await comeBack()
  await expect.poll(route).toBe('#/pages/error/530')
  await late.asked()
  // a later refusal would lead back to the lock
  await expect.poll(() => underWay).toBe(1)
  await app.page.clock.fastForward(LOCK_DELAY)

  await comeIn(phone, late)
  const isBack = phone === '13800000001'
  await expect.poll(route).toBe(isBack ? '#/crm/pages/newContact/newContact' : '#/crm/pages/crmPage/crmPage')
  expect(await app.page.locator('.edit-frame').count()).toBe(isBack ? 1 : 0)
  if (isBack) return expect(await name().inputValue()).toBe('沈一诺')

  // who is here now can save
  await app.page.evaluate(() => (location.hash = '/crm/pages/reviewEvent/review?id=1'))
  await app.top('.screen__scroller').getByRole('textbox', { name: '输入评论' }).fill('好')
  await app.top('.screen__scroller').getByRole('button', { name: '提交', exact: true }).tap()
  await expect.poll(async () => (await app.requests('/crm/eventComment')).length).toBe(1)
})

it('tells the next person all that a user needs, also who comes by the link of another client', async () => {
  await app.open('/crm/pages/crmPage/crmPage')
  await app.top('.module-tile').first().waitFor()
  await lock(Date.now() + 3_600_000)
  await comeBack()
  await expect.poll(route).toBe('#/pages/error/530')
  const token = await app.server<string>('signIn', { phone: '13800000002' })
  const asked = async () => (await app.requests('/crm/config/findConfig')).length
  const before = await asked()
  await app.page.evaluate(to => (location.hash = to), `/pages/thirdIndex/thirdIndex?token=${token}`)
  await expect.poll(route).toBe('#/crm/pages/crmPage/crmPage')
  await expect.poll(asked).toBe(before + 1)
})

it('opens a notice once there is a sign-in again, over a list that loads by itself', async () => {
  await app.open('/crm/pages/crmPage/crmPage')
  await app.top('.module-tile').first().waitFor()
  await app.server('disturb', { path: '/crm/contacts/*', reply: { code: 401 } })
  await app.page.evaluate(() => (location.hash = '/crm/pages/crmList/contacts'))
  await expect.poll(route).toBe('#/pages/login/login')
  await tapNotice()
  await signIn('13800000001')
  await expect.poll(route).toBe('#/tallwick/pages/ticketDetail/ticketDetail')
  await app.page.goBack()
  await app.top('.record-card').first().waitFor()
})

it('opens a notice that waited for the server to tell who is here', async () => {
  await app.page.clock.install()
  await tapNoticeSignedOut()
  const asked = async () => (await app.requests('/system/user/getMyInfo')).length
  const before = await asked()
  await app.server('disturb', { path: '/system/user/getMyInfo', http: 502, times: 2 })
  await signIn('13800000001')
  await expect.poll(route).toBe('#/crm/pages/crmPage/crmPage')
  await expect.poll(asked).toBeGreaterThan(before)
  await expect
    .poll(async () => {
      await app.page.clock.fastForward(10_000)
      return route()
    })
    .toBe('#/tallwick/pages/ticketDetail/ticketDetail')
  app.problems.splice(0)
})

it('has everything a little later when the start has lost answers', async () => {
  const lost = ['/system/user/getMyInfo', '/crm/config/findConfig'].map(async path => {
    await app.page.route(`**/api${path}`, request => request.abort(), { times: 1 })
    await app.page.waitForEvent('requestfailed', request => request.url().endsWith(path))
  })
  await app.page.clock.install()
  await app.open('/crm/pages/createCustomer/createOpportunity')
  await Promise.all(lost)
  await app.top('.form-row').first().waitFor()
  await app.page.clock.fastForward(10_000)
  await app.top('.edit-frame').getByText('添加产品').waitFor()
  // the companion app is told who it is
  await expect
    .poll(() => app.page.evaluate(() => (globalThis as unknown as Phone).phoneSimulator.log))
    .toContainEqual({
      name: 'broadcast',
      detail: expect.objectContaining({
        extras: { token: expect.any(String), userId: expect.stringMatching(/^\d+$/) },
      }),
    })
  app.problems.splice(0)
})

it('goes on in the background at the back key of an Android phone where nothing lies below', async () => {
  await app.page.addInitScript(() => Object.defineProperty(navigator, 'userAgent', { value: 'Android' }))
  const pressBack = () =>
    app.page.evaluate(() => {
      const { phoneSimulator } = globalThis as unknown as Phone
      phoneSimulator.backKey()
      return phoneSimulator.log.map(({ name }) => name)
    })
  for (const address of ['/member/pages/ticket/ticket', '/member/pages/my/index', '/pages/login/login']) {
    await app.open(address)
    await app.top('form, nav').first().waitFor()
    expect(await pressBack()).toContain('moveToBack')
    expect(route()).toBe(`#${address}`)
  }
})

it('goes on for its own company while the next tab has signed in to another', async () => {
  const button = (name: string) => app.top('.screen__scroller').getByRole('button', { name, exact: true })
  const input = (name: string) => app.top('.screen__scroller').getByRole('textbox', { name })
  const follow = (address: string) => app.page.evaluate(to => (location.hash = to), address)
  const saves = async () =>
    (await app.requests('/crm/contacts/batch')).map(({ headers }) => headers.authorization)

  await app.open('/crm/pages/crmPage/crmPage')
  await app.top('.module-tile').first().waitFor()
  const own = await stored()
  await follow('/crm/pages/newContact/newContact?customerId=1&customerName=青屿')
  const others = await signInNextTab({ phone: '13800000001', company: '禾舟包装' })
  await input('姓名').fill('沈一诺')
  await input('手机').fill('13900001234')
  await chooseFiles(button('上传附件'), { '大门.png': Buffer.alloc(200) })
  await app.top('.file-row').getByText('KB').waitFor()
  await app.top('.file-row').getByRole('progressbar').waitFor({ state: 'detached' })

  // the server ends the older sign-in
  await endAtServer(own)
  await button('提交').tap()
  await expect.poll(route).toBe('#/pages/login/login')
  expect(await stored()).toBe(others)
  // whoever follows an address there comes back to it, and loses nothing
  const login = await app.top('form').elementHandle()
  await follow('/crm/pages/crmList/contacts')
  await login?.waitForElementState('hidden')
  await expect.poll(route).toBe('#/pages/login/login')
  await signIn('13800000001')
  await expect.poll(route).toBe('#/crm/pages/newContact/newContact')
  await button('提交').tap()
  await expect.poll(saves).toEqual([own, await stored()])
  await app.says('提交成功')
})

describe('a page beside another tab', () => {
  const MANAGER = { phone: '13800000001' }
  const follow = (address: string) => app.page.evaluate(to => (location.hash = to), address)

  beforeEach(async () => {
    await app.open('/crm/pages/crmPage/crmPage')
    await app.top('.module-tile').first().waitFor()
    await app.page.waitForFunction(() => localStorage.userInfo)
  })

  it('is still the same person’s after a reload', async () => {
    const own = await stored()
    await signInNextTab({ phone: '13800000002' })
    await follow('/crm/pages/crmList/contacts')
    await app.page.reload()
    await app.top('.record-card').first().waitFor()
    const signs = (await app.requests('/crm/contacts/page')).map(({ headers }) => headers.authorization)
    expect(new Set(signs)).toEqual(new Set([own]))
  })

  it('is still theirs when the browser has put it away meanwhile, but not where an address is typed', async () => {
    const own = await stored()
    const askedWith = async () => (await app.requests('/crm/contacts/page')).at(-1)?.headers.authorization
    const list = '/crm/pages/crmList/contacts'
    await follow(list)
    await app.top('.record-card').first().waitFor()
    await app.page.goto(`${inject('appUrl')}api/auth/ping`)
    const others = await signInNextTab({ phone: '13800000002' })
    await app.page.goBack()
    await app.top('.record-card').first().waitFor()
    expect(await askedWith()).toBe(own)

    await app.open(list)
    await app.top('.record-card').first().waitFor()
    expect(await askedWith()).toBe(others)

    // it heard nothing of a sign-out, either
    await app.page.goto(`${inject('appUrl')}api/auth/ping`)
    await openLoginNextTab()
    const next = await signInNextTab({ phone: '13800000001' })
    await app.page.goBack()
    await app.top('.record-card').first().waitFor()
    expect(await askedWith()).toBe(next)
  })

  it('goes on with the newer sign-in of the same person, and ends that one by signing out', async () => {
    // a late refusal would lead to the login
    await app.page.waitForLoadState('networkidle')
    await endAtServer(await stored())
    await signInNextTab(MANAGER)
    await follow('/crm/pages/crmList/contacts')
    await app.top('.record-card').first().waitFor()
    await follow('/pages/tabbar/mine')
    await app.top('').getByText('退出登录').tap()
    await app.page.getByRole('button', { name: '确定' }).tap()
    await expect.poll(route).toBe('#/pages/login/login')
    expect(await stored()).toBeUndefined()
  })

  it('asks nobody to sign in who has just done so in the next tab', async () => {
    await follow('/crm/pages/crmList/contacts')
    await app.top('.record-card').first().waitFor()
    await endAtServer(await stored())
    await comeBack()
    await expect.poll(route).toBe('#/pages/login/login')
    await app.top('form').waitFor()
    await signInNextTab({ phone: '13800000002' })
    await hideAndShow()
    expect(route()).toBe('#/pages/login/login')
    await signInNextTab(MANAGER)
    await hideAndShow()
    await expect.poll(route).toBe('#/crm/pages/crmList/contacts')
  })

  it('hides what was in sight once its user has signed out next door', async () => {
    await openLoginNextTab()
    await comeBack()
    await expect.poll(route).toBe('#/pages/login/login')
  })

  it('stays signed in where the server ends the newer sign-in of the next tab', async () => {
    const others = await signInNextTab({ phone: '13800000002' })
    const tab = await app.page.context().newPage()
    await tab.goto(`${inject('appUrl')}api/auth/ping`)
    await tab.evaluate(token => localStorage.setItem('mobile_token', token), others)
    await endAtServer(others)
    await tab.goto(`${inject('appUrl')}#/crm/pages/crmList/contacts`)
    await tab.getByPlaceholder('请输入手机号').waitFor()
    await tab.close()
    await follow('/crm/pages/crmList/contacts')
    await app.top('.record-card').first().waitFor()
  })

  it('leaves the other tab signed in when its own sign-in has ended, also after a reload', async () => {
    const own = await stored()
    const others = await signInNextTab({ phone: '13800000002' })
    await endAtServer(own)
    await follow('/crm/pages/crmList/contacts')
    await expect.poll(route).toBe('#/pages/login/login')
    await app.page.reload()
    await app.top('form').waitFor()
    expect(await stored()).toBe(others)

    await openLoginNextTab()
    const next = await signInNextTab({ phone: '13800000002' })
    await app.page.reload()
    await app.top('form').waitFor()
    expect(await stored()).toBe(next)
  })
})

it('says so where the browser is too old, and does not start', async () => {
  const { page, open } = await visit()
  await page.addInitScript(() => Reflect.deleteProperty(window, 'reportError'))
  await open('')
  expect(await page.locator('#launch').innerText()).toBe('当前浏览器版本过低，请升级后使用')
  expect(await page.locator('#app').innerHTML()).toBe('')
})
