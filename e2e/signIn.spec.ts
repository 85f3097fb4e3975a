import { beforeEach, describe, expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { fixGap, GAP, slide } from './captcha'

const SALESPERSON = '13800000002'
const MANAGER = '13800000001'
const STRANGE_DEVICE = '13800000041'
const PASSWORD = 'Pellarin2026'
const SMS_CODE = '202612'

let app: Visit
beforeEach(async () => {
  app = await visit()
  await fixGap(app)
  await app.open('/pages/login/login')
})

const field = (name: string) => app.top(`[placeholder="${name}"]`)
const button = (name: string) => app.page.getByRole('button', { name, exact: true })
const route = () => new URL(app.page.url()).hash
const stored = (key: string) => app.page.evaluate(name => localStorage.getItem(name), key)

async function signIn(phone: string, password = PASSWORD) {
  await field('请输入手机号').fill(phone)
  await field('请输入密码').fill(password)
  await button('登录').tap()
  await slide(app)
}

const arrived = () => expect.poll(route).toBe('#/crm/pages/crmPage/crmPage')

describe('by password', () => {
  it('opens the first tab, and the sign-in outlives a reload', async () => {
    await signIn(SALESPERSON)
    await arrived()
    const [login] = await app.requests('/auth/login')
    expect(login!.body).not.toContain(PASSWORD)
    expect(JSON.parse(login!.body)).toMatchObject({ username: SALESPERSON, loginType: 'app' })
    expect(JSON.parse(login!.body).uniqueCode).toBe(await stored('visitorId'))

    const token = await stored('mobile_token')
    const reads = async () => (await app.requests('/system/user/getMyInfo')).length
    await expect.poll(reads).toBe(1)
    await app.page.reload()
    await expect.poll(reads).toBeGreaterThan(1)
    expect(route()).toBe('#/crm/pages/crmPage/crmPage')
    expect(await stored('mobile_token')).toBe(token)
    expect(app.problems).toEqual([])
  })

  it('keeps what was typed when the server refuses, or does not answer', async () => {
    await signIn(SALESPERSON, 'wrong')
    await app.says('手机号或密码错误')
    expect(await field('请输入手机号').inputValue()).toBe(SALESPERSON)
    expect(await field('请输入密码').inputValue()).toBe('wrong')
    await app.top('.piece').waitFor({ state: 'detached' })

    await app.page.route('**/api/auth/login', login => login.abort(), { times: 1 })
    await signIn(SALESPERSON)
    await app.says('接口请求失败')
    expect(await field('请输入密码').inputValue()).toBe(PASSWORD)
    await app.top('.piece').waitFor({ state: 'detached' })

    await button('登录').tap()
    await slide(app)
    await arrived()
  })

  it('leads on, once work begins, whoever has signed in before', async () => {
    await app.page.clock.install()
    await app.server('user', { phone: SALESPERSON, lockedUntil: Date.now() + 3_600_000 })
    await signIn(SALESPERSON)
    await expect.poll(route).toBe('#/pages/error/530')
    await app.server('user', { phone: SALESPERSON, lockedUntil: 0 })
    await app.page.clock.fastForward(60_000)
    await arrived()
  })

  it('offers the companies of somebody who works for several', async () => {
    await signIn(MANAGER)
    const rows = app.page.getByRole('dialog', { name: '请选择您的组织' }).getByRole('listitem')
    await expect.poll(() => rows.count()).toBe(2)
    const name = await rows.nth(1).locator('.name').textContent()
    await rows.nth(1).getByRole('button').tap()
    await arrived()
    await expect.poll(() => stored('userInfo')).toContain(name)
  })

  it('remembers the password only when asked to, and nowhere in clear', async () => {
    await app.page.getByLabel('记住密码').check()
    await signIn(SALESPERSON)
    await arrived()
    const kept = await app.page.evaluate(async () => {
      const request = indexedDB.open('secrets')
      await new Promise(resolve => (request.onsuccess = resolve))
      const all = request.result.transaction('secrets').objectStore('secrets').getAll()
      await new Promise(resolve => (all.onsuccess = resolve))
      const texts = all.result.map(({ data }) => (data ? new TextDecoder('latin1').decode(data) : ''))
      return JSON.stringify([texts, { ...localStorage }])
    })
    expect(kept).not.toContain(PASSWORD)

    await app.open('/pages/login/login')
    await expect.poll(() => field('请输入密码').inputValue()).toBe(PASSWORD)
    await app.page.getByLabel('记住密码').uncheck()
    await button('登录').tap()
    await slide(app)
    await arrived()
    await app.open('/pages/login/login')
    await app.page.getByText('短信登录').waitFor()
    expect(await field('请输入密码').inputValue()).toBe('')
  })

  it('forgets the password once it has been changed', async () => {
    await app.page.getByLabel('记住密码').check()
    await signIn(SALESPERSON)
    await arrived()
    await app.open('/pages/passwordManage/passwordManage')
    await button('获取验证码').tap()
    await app.says('验证码已发送')
    await field('请输入验证码').fill(SMS_CODE)
    await field('密码由8-16位字母、数字、特殊字符组成').fill('Qingyu2027')
    await field('确认密码').fill('Qingyu2027')
    const secrets = () =>
      app.page.evaluate(async () => {
        const request = indexedDB.open('secrets')
        await new Promise(resolve => (request.onsuccess = resolve))
        const keys = request.result.transaction('secrets').objectStore('secrets').getAllKeys()
        await new Promise(resolve => (keys.onsuccess = resolve))
        request.result.close()
        return keys.result
      })
    expect(await secrets()).toContain('secret-password')
    await button('保存').tap()
    await app.says('密码修改成功')
    expect(await secrets()).not.toContain('secret-password')
  })
})

describe('by SMS code', () => {
  const askForCode = async (phone: string) => {
    await field('请输入手机号').fill(phone)
    await button('获取验证码').tap()
    await slide(app)
    await app.says('验证码已发送')
  }

  it('sends the code once a minute, and takes it, even if the line is lost right after', async () => {
    await app.page.getByText('短信登录').tap()
    await askForCode(SALESPERSON)
    await app.page.getByRole('button', { name: /^\d+s$/ }).tap()
    await app.says('倒计时结束后再发送')
    await field('验证码').fill(SMS_CODE)
    await app.page.route('**/api/auth/getAuth', rights => rights.abort(), { times: 1 })
    await button('登录').tap()
    await arrived()
    expect(await app.requests('/auth/sendLoginCode')).toHaveLength(1)
  })

  it('tells whose phone the company does not know what its administrator needs', async () => {
    await app.page.getByText('短信登录').tap()
    await askForCode(STRANGE_DEVICE)
    await field('验证码').fill(SMS_CODE)
    await button('登录').tap()
    const popup = app.page.getByRole('dialog', { name: '请联系管理员添加白名单' })
    await popup.getByText((await stored('visitorId'))!).waitFor()
    expect(await stored('mobile_token')).toBeNull()
  })

  it('registers a company, once the agreement is accepted', async () => {
    await app.page.getByText('立即注册').tap()
    await app.page.getByText('已有账号？').waitFor()
    await app.page.goBack()
    await app.page.getByText('立即注册').tap()
    await field('请输入公司名称').fill('宁波舟山港航设备有限公司')
    await field('请输入联系人名称').fill('沈一诺')
    await askForCode('13900001234')
    await field('验证码').fill(SMS_CODE)
    await button('立即注册').tap()
    await app.says('请阅读和同意用户协议和隐私政策')
    await app.page.getByLabel('我已阅读和同意').check()
    await button('立即注册').tap()
    await arrived()
    await expect.poll(() => stored('userInfo')).toContain('沈一诺')
  })
})

describe('the slider', () => {
  it('starts over with another picture after a miss, and works by keyboard', async () => {
    await field('请输入手机号').fill(SALESPERSON)
    await field('请输入密码').fill(PASSWORD)
    await app.page.keyboard.press('Enter')
    await slide(app, GAP - 40)
    await app.top('.tip').getByText('验证失败').waitFor()
    await expect.poll(async () => (await app.requests('/auth/captcha/get')).length).toBe(2)
    await app.top('.slide[aria-busy="false"]').waitFor()
    for (let step = 0; step < GAP / 4; step++) await app.page.keyboard.press('ArrowRight')
    await app.page.keyboard.press('Enter')
    await arrived()
  })

  it.each([
    ['a tap', [25], null],
    ['a drag half way', [25, 125], 200],
    ['a drag beyond the right end', [25, 400], 424],
    ['a drag back beyond the left end', [25, 125, -40], 0],
  ])('reports where the piece lies after %s', async (_, way, x) => {
    const repData = { originalImageBase64: '', jigsawImageBase64: '', token: 'T', secretKey: '' }
    await app.page.route('**/captcha/get', get => get.fulfill({ json: { repCode: '0000', repData } }))
    await field('请输入手机号').fill(SALESPERSON)
    await field('请输入密码').fill(PASSWORD)
    await button('登录').tap()
    await app.top('.piece').waitFor()
    const { x: left, y } = (await app.top('.bar').boundingBox())!
    const [first, ...others] = way
    const { mouse } = app.page
    await mouse.move(left + first!, y + 20)
    await mouse.down()
    for (const at of others) await mouse.move(left + at, y + 20)
    const [check] = await Promise.all([app.page.waitForRequest('**/captcha/check'), mouse.up()])
    expect(JSON.parse(check.postDataJSON().pointJson)).toEqual({ x, y: 5 })
  })
})
