/** The sign-in screens that other clients open by their address. */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Route } from 'playwright-core'
import { describe, expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { fixGap, slide } from './captcha'
import { signInByCode } from './signIn'

const SALESPERSON = '13800000002'
const MANAGER = '13800000001'

let app: Visit

const address = () => decodeURI(new URL(app.page.url()).hash)
const stored = (key: string) => app.page.evaluate(name => localStorage.getItem(name), key)
const HOME = '#/crm/pages/crmPage/crmPage'

describe('the entry from another client', () => {
  const entry = '/pages/thirdIndex/thirdIndex'

  it('takes a token that the server knows', async () => {
    app = await visit()
    const token = await app.server<string>('signIn', { phone: SALESPERSON })
    await app.open(`${entry}?token=${token}`)
    await expect.poll(address).toBe(HOME)
    expect(await stored('mobile_token')).toBe(token)
  })

  it('keeps a token that nobody can check for another try', async () => {
    app = await visit()
    const token = await app.server<string>('signIn', { phone: SALESPERSON })
    await app.server('disturb', { path: '/auth/getAuth', http: 502 })
    await app.open(`${entry}?token=${token}`)
    await app.page.getByText('重试').tap()
    await expect.poll(address).toBe(HOME)
    expect(await stored('mobile_token')).toBe(token)
  })

  it('keeps whom working hours lock out at the lock, until work begins', async () => {
    app = await visit()
    await app.page.clock.install()
    const lock = (lockedUntil: number) => app.server('user', { phone: SALESPERSON, lockedUntil })
    await lock(Date.now() + 3_600_000)
    await app.open(`${entry}?token=${await app.server<string>('signIn', { phone: SALESPERSON })}`)
    await expect.poll(address).toBe('#/pages/error/530')
    await app.top('h1').waitFor()
    await lock(0)
    await app.page.clock.fastForward(60_000)
    await expect.poll(address).toBe(HOME)
  })

  it('keeps the stored sign-in when a link brings a token that is refused', async () => {
    app = await visit({ phone: SALESPERSON })
    await app.open(`${entry}?token=forged&orvane_appid=A1`)
    await expect.poll(address).toBe(HOME)
    expect(await stored('mobile_token')).not.toContain('forged')
    expect(await stored('orvane_appid')).toBe('A1')
  })

  it('keeps a notice until somebody has signed in', async () => {
    app = await visit()
    await app.open(`${entry}?orvane_appid=A1&type=customer&data={"id":"7"}`)
    await expect.poll(address).toBe('#/pages/login/login')
    expect(await stored('notifyData')).toContain('"type":"customer"')
  })
})

it.each<[string, (token: string) => string, byLogin?: boolean]>([
  ['with a token', token => `thirdIndex/thirdIndex?token=${token}`],
  ['with a code', () => 'workWxCallback/workWxCallback?code=C1&orvane_appid=A1'],
  ['that names the company alone, by the login', () => 'thirdIndex/thirdIndex?orvane_appid=A1', true],
])('leads on from a link %s, once the server has ended the stored sign-in', async (_case, link, byLogin) => {
  app = await visit({ phone: SALESPERSON })
  await app.open(HOME.slice(1))
  await app.page.waitForFunction(() => localStorage.userInfo)
  const headers = { Authorization: (await stored('mobile_token'))! }
  await app.page.evaluate(signed => fetch('/api/auth/logout', { headers: signed }), headers)
  const brought = await app.server<string>('signIn', { phone: SALESPERSON })
  await app.server('disturb', { path: '/auth/work/login', reply: { code: 200, data: brought } })
  // whatever else the start may ask for is refused before, and has led to the login by then
  await app.page.route('**/api/auth/**', async request => {
    if (request.request().postData() ?? request.request().headers().equipmenttype) await sleep(2000)
    await request.continue()
  })
  await app.open(`/pages/${link(brought)}`)
  const token = byLogin ? await signInByCode(app, SALESPERSON) : brought
  await expect.poll(address).toBe(HOME)
  await app.top('.module-tile').first().waitFor()
  expect(await stored('mobile_token')).toBe(token)
  expect(app.problems).toEqual([])
})

it('keeps a form for its owner where links bring nobody, whomever the next tab has signed in', async () => {
  app = await visit({ phone: SALESPERSON })
  // until the app has heard of it
  const follow = (to: string) =>
    app.page.evaluate(hash => {
      const heard = new Promise<unknown>(done => addEventListener('hashchange', done, { once: true }))
      location.hash = hash
      return heard.then(() => undefined)
    }, to)
  await app.open(HOME.slice(1))
  await app.page.waitForFunction(() => localStorage.userInfo)
  await follow('/crm/pages/newContact/newContact')
  await app.top('.form-row input').first().fill('沈一诺')
  const headers = { Authorization: (await stored('mobile_token'))! }
  await app.page.evaluate(signed => fetch('/api/auth/logout', { headers: signed }), headers)
  const next = await app.server<string>('signIn', { phone: MANAGER })
  await app.page.evaluate(token => localStorage.setItem('mobile_token', token), next)

  // the second is followed while the first is under way
  const answer = await app.hold('/auth/getAuth')
  await follow('/pages/thirdIndex/thirdIndex?orvane_appid=A1')
  await answer.asked()
  await follow('/pages/thirdIndex/thirdIndex?orvane_appid=A2')
  await answer.release()
  await expect.poll(address).toBe('#/pages/login/login')
  await signInByCode(app, SALESPERSON)
  await expect.poll(address).toBe('#/crm/pages/newContact/newContact')
  expect(await app.top('.form-row input').first().inputValue()).toBe('沈一诺')
})

describe('the hand-over from the desktop sidebar', () => {
  it.each([
    ['add=true&type=clue', '/crm/pages/createCustomer/createClue?pageType=clue&isPc=1&pc=sidebar'],
    ['add=true&type=contacts', '/crm/pages/newContact/newContact?pageType=customer&isPc=1&pc=sidebar'],
    [
      'add=true&type=contacts&isContactsCustomer=1',
      '/crm/pages/createCustomer/createCustomer?pageType=customer&isPc=1&pc=sidebar',
    ],
    ['type=customer&id=7', '/crm/pages/customerDetail/customerDetail?id=7&pc=sidebar'],
    ['type=customer&id=7&token=forged', '/crm/pages/customerDetail/customerDetail?id=7&pc=sidebar'],
    ['add=true&type=customer', '/pages/thirdIndex/pcToMobile?add=true&type=customer'],
  ])('%s', async (query, expected) => {
    app = await visit({ phone: SALESPERSON })
    await app.open(`/pages/thirdIndex/pcToMobile?${query}`)
    await expect.poll(address).toContain(expected)
  })

  const sidebar = 'pcToMobile?type=customer&id=1'
  const record = '/crm/pages/customerDetail/customerDetail?id=1'
  it.each([
    ['keeps what is open for the same person', SALESPERSON, sidebar, record, ['沈一诺']],
    ['leaves nothing below for another one', MANAGER, sidebar, record, []],
    ['leads the same person back to a form', SALESPERSON, 'thirdIndex?', '/newContact', ['沈一诺']],
    ['leads another one to the first tab', MANAGER, 'thirdIndex?', HOME, []],
  ])('%s', async (_case, phone, link, end, expected) => {
    app = await visit({ phone: SALESPERSON })
    const follow = (to: string) => app.page.evaluate(hash => (location.hash = hash), to)
    await app.open(HOME.slice(1))
    await app.top('.module-tile').first().waitFor()
    await follow('/crm/pages/newContact/newContact')
    await app.top('.form-row input').first().fill('沈一诺')
    const token = await app.server<string>('signIn', { phone })
    await follow(`/pages/thirdIndex/${link}&token=${token}`)
    await expect.poll(address).toContain(end)
    const written = () =>
      app.page
        .locator('.edit-frame input')
        .evaluateAll(inputs => inputs.map(input => (input as HTMLInputElement).value).filter(Boolean))
    await expect.poll(written).toEqual(expected)
    expect(await stored('mobile_token')).toBe(token)
  })

  it.each([
    ['thirdIndex/pcToMobile?type=customer&id=1', '/auth/getAuth'],
    ['thirdIndex/thirdIndex?orvane_appid=A1', '/auth/getAuth'],
    ['workWxCallback/workWxCallback?orvane_appid=A1&code=C1', '/auth/work/login'],
  ])(
    'changes nothing for whoever goes back before the server has confirmed it: %s',
    async (link, question) => {
      app = await visit({ phone: SALESPERSON })
      await app.open(HOME.slice(1))
      await app.top('.module-tile').first().waitFor()
      const own = await stored('mobile_token')
      const token = await app.server<string>('signIn', { phone: MANAGER })
      const isCode = link.includes('code')
      const answer = await app.hold(question, isCode ? { reply: { code: 200, data: token } } : {})
      await app.page.evaluate(to => (location.hash = to), `/pages/${link}${isCode ? '' : `&token=${token}`}`)
      await answer.asked()
      // the link is still sliding out of sight as the answer comes
      await app.page.emulateMedia({ reducedMotion: 'no-preference' })
      await app.page.goBack()
      await app.top('.module-tile').first().waitFor()
      await answer.release()
      expect([address(), await stored('mobile_token')]).toEqual([HOME, own])
    },
  )
})

describe('the way back from WeCom', () => {
  const callback = '/pages/workWxCallback/workWxCallback?code=secret&orvane_appid=A1'

  it.each([
    ['that the sign-in has ended', 401],
    ['that working hours keep the user out', 530],
  ])('is not cut short where whoever was here hears late %s', async (_news, code) => {
    app = await visit({ phone: MANAGER })
    await app.page.clock.install()
    await app.open(HOME.slice(1))
    await app.top('.module-tile').first().waitFor()
    const late = await app.hold('/auth/getAuth', { reply: { code } })
    await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await late.asked()

    const token = await app.server<string>('signIn', { phone: SALESPERSON })
    const asked = new Promise<Route>(resolve => void app.page.route('**/api/auth/work/login', resolve))
    await app.page.evaluate(to => (location.hash = to), callback)
    const login = await asked
    await late.release()
    await app.page.clock.fastForward(1500)
    await login.fulfill({ json: { code: 200, success: 0, data: token } })
    await expect.poll(() => stored('mobile_token')).toBe(token)
    await expect.poll(address).toBe(HOME)
  })

  it('tries again when the line is lost, and tells nobody the code when it gives up', async () => {
    app = await visit()
    let attempts = 0
    await app.page.route('**/api/auth/work/login', login => {
      attempts++
      return login.abort()
    })
    await app.open(callback)
    const question = app.page.getByRole('dialog')
    await question.getByText('请求超时').waitFor()
    expect(attempts).toBe(4)
    expect(await question.textContent()).not.toContain('secret')
  })

  it.each([
    ['leads to the login', undefined, '#/pages/login/login'],
    ['lets whoever is signed in go on', SALESPERSON, HOME],
  ])('%s when the code is refused', async (_case, phone, end) => {
    app = await visit({ phone })
    await app.open(callback)
    await app.says('授权码无效')
    await expect.poll(address).toBe(end)
  })

  it('sends a code once where the same link is followed again, however it is spelt', async () => {
    app = await visit()
    const token = await app.server<string>('signIn', { phone: SALESPERSON })
    const answer = await app.hold('/auth/work/login', { reply: { code: 200, data: token } })
    const link = `${callback}&from=https%3A%2F%2Fqingyu.test`
    await app.open(link)
    await answer.asked()
    await expect.poll(address).toContain('https://')
    await app.page.evaluate(to => (location.hash = to), link)
    await expect.poll(address).toContain('https://')
    await answer.release()
    await expect.poll(address).toBe(HOME)
    expect(await app.requests('/auth/work/login')).toHaveLength(1)
  })

  it('lets somebody whom WeChat alone knows sign in', async () => {
    app = await visit()
    const reply = { code: 10026, data: 'O1' }
    await app.page.route('**/api/auth/weChat/login', login => login.fulfill({ json: reply }))
    await app.open(`${callback}&state=wechat&wxPubAppId=W1`)
    await expect.poll(address).toBe('#/pages/login/login?state=wechat&openId=O1&wxPubAppId=W1')
    await app.page.getByText('短信登录').waitFor()
    expect(await app.page.getByText('立即注册').count()).toBe(0)
  })
})

it('lists the companies of a person, and signs in to the one tapped', async () => {
  app = await visit({ phone: MANAGER })
  await app.open('/pages/login/company')
  const company = app.top('.company button').nth(1)
  const name = await company.textContent()
  await company.tap()
  await expect.poll(address).toBe(HOME)
  await expect.poll(() => stored('userInfo')).toContain(name!.trim())
})

it('signs in with the company’s identity and an SMS code', async () => {
  app = await visit()
  await fixGap(app)
  await app.open('/pages/login/messageLogin')
  await app.top('[placeholder="请输入公司ID"]').fill('qingyu')
  // a link that brings nobody takes nothing away
  await app.page.evaluate(() => (location.hash = '/pages/thirdIndex/thirdIndex?orvane_appid=A1'))
  await expect.poll(() => stored('orvane_appid')).toBe('A1')
  await expect.poll(address).toBe('#/pages/login/messageLogin')
  await app.top('[placeholder="请输入手机号"]').fill(SALESPERSON)
  await app.page.getByText('获取验证码').tap()
  await slide(app)
  await app.page.getByText('验证码已发送').waitFor()
  await app.top('[placeholder="输入短信验证码"]').fill('202612')
  await app.page.getByRole('button', { name: '登录', exact: true }).tap()
  await expect.poll(address).toBe(HOME)
  expect(await stored('identity')).toBe('qingyu')
})
