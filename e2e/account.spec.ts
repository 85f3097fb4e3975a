import { beforeEach, describe, expect, it } from 'vitest'
import { chooseFiles, visit, type Visit } from './app'
import { swipe } from './browser'

const MANAGER = '13800000001'
const SMS_CODE = '202612'
const OTHER_COMPANY = '苏州禾舟包装机械有限公司'

let app: Visit

const visitAs = (phone?: string) => async () => {
  app = await visit({ phone, company: phone && '青屿自动化' })
}

const button = (name: string | RegExp) => app.page.getByRole('button', { name, exact: true })
const field = (hint: string) => app.top(`[placeholder="${hint}"]`)
const title = (name: string) => app.page.getByRole('heading', { name, exact: true }).waitFor()
const route = () => new URL(app.page.url()).hash
const stored = (key: string) => app.page.evaluate(name => localStorage.getItem(name), key)

describe('the signed-in person', () => {
  beforeEach(visitAs(MANAGER))

  it('moves to another company, with its rights and its data', async () => {
    await app.open('/pages/tabbar/mine')
    await button('切换企业').tap()
    const companies = app.page.getByRole('dialog', { name: '切换企业' })
    await companies.getByRole('button', { name: '确定' }).tap()
    expect(await app.requests('/auth/selectCompanyLogin', 'POST')).toEqual([])

    await companies.getByText(OTHER_COMPANY).tap()
    await companies.getByRole('button', { name: '确定' }).tap()
    await expect.poll(route).toBe('#/crm/pages/crmPage/crmPage')
    await expect.poll(() => app.top('nav').innerText()).toMatch(/^CRM(?!.*工单)/s)
    await expect.poll(() => stored('userInfo')).toContain(OTHER_COMPANY)
    await app.open('/pages/tabbar/mine')
    await app.page.getByText(OTHER_COMPANY).waitFor()
    expect(app.problems).toEqual([])
  })

  it('is told the id of a phone that the other company does not know', async () => {
    const profile = await app.hold('/system/user/getMyInfo', { times: 5 })
    await app.open('/pages/tabbar/mine')
    await app.server('disturb', { path: '/auth/selectCompanyLogin', reply: { code: 41 } })
    const token = await stored('mobile_token')
    await button('切换企业').tap()
    await app.page.getByText(OTHER_COMPANY).tap()
    // only now the app learns which company this is
    await profile.release()
    await button('确定').tap()
    const popup = app.page.getByRole('dialog', { name: '请联系管理员添加白名单' })
    await expect.poll(() => popup.innerText()).toContain(await stored('visitorId'))
    expect(await stored('mobile_token')).toBe(token)
  })

  it('signs out when the server has agreed, and ends at the login screen', async () => {
    await app.open('/pages/tabbar/mine')
    await app.page.evaluate(() => localStorage.setItem('agTag', 'qingyu'))
    await app.server('disturb', { path: '/auth/logout', reply: { msg: '请稍后重试' } })
    await button('退出登录').tap()
    await button('确定').tap()
    await app.says('请稍后重试')
    expect(await stored('mobile_token')).toBeTruthy()

    await button('退出登录').tap()
    await button('确定').tap()
    await expect.poll(route).toBe('#/pages/login/login?tag=qingyu')
    expect(await stored('mobile_token')).toBeNull()
    expect(await stored('userInfo')).toBeNull()
  })

  it.each([
    ['/pages/tabbar/agreement', '用户协议'],
    ['/pages/tabbar/agreement?type=privacy', '隐私政策'],
  ])('reads %s, and wipes it away', async (address, heading) => {
    await app.open(address)
    await app.page.frameLocator('iframe').getByRole('heading', { name: heading }).waitFor()
    await swipe(app.page, [4, 400], [300, 400])
    await title('CRM')
  })

  it('edits the profile, which only the overview saves', async () => {
    await app.open('/pages/accountManage/accountManage')
    await button(/^邮箱/).tap()
    await field('请输入邮箱').fill('xiaotong@')
    await button('保存').tap()
    await button('确定').tap()
    await app.says('请输入正确邮箱!')
    await button(/^邮箱/).tap()
    await field('请输入邮箱').fill('xiaotong@qingyu.test')
    await button('保存').tap()
    expect(await app.requests('/system/user/updateMyInfo', 'PUT')).toEqual([])

    // what was changed elsewhere meanwhile stays
    await app.server('user', { phone: MANAGER, company: '青屿自动化', name: '林晓桐' })
    await app.server('disturb', { path: '/system/user/getMyInfo', reply: { message: '请稍后重试' } })
    await button('确定').tap()
    await app.says('请稍后重试')
    expect(await app.requests('/system/user/updateMyInfo', 'PUT')).toEqual([])

    await button('确定').tap()
    await app.says('保存成功')
    expect(await stored('userInfo')).toContain('xiaotong@qingyu.test')
    await app.page.getByText('林晓桐').waitFor()
    await app.page.reload()
    await app.page.getByText('xiaotong@qingyu.test').waitFor()
    expect(app.problems).toEqual([])
  })

  /** Somebody else, who comes to the first tab. */
  async function signInByLink() {
    const token = await app.server<string>('signIn', { phone: '13800000002' })
    await app.page.evaluate(to => (location.hash = to), `/pages/thirdIndex/thirdIndex?token=${token}`)
    await title('CRM')
  }

  it('is asked alone whether the account is to end, not whom a link signs in', async () => {
    await app.open('/pages/tabbar/mine')
    await button('注销账号').tap()
    await app.page.getByRole('dialog').waitFor()
    await signInByLink()
    await expect.poll(() => app.page.getByRole('dialog').count()).toBe(0)
  })

  it('does not take whom a link signs in away from a form by a late move to another company', async () => {
    await app.open('/pages/tabbar/mine')
    await app.page.waitForFunction(() => localStorage.userInfo)
    await button('切换企业').tap()
    await app.page.getByText(OTHER_COMPANY).tap()
    const rights = await app.hold('/auth/getAuth')
    await button('确定').tap()
    await rights.asked()
    await signInByLink()
    await app.page.evaluate(() => (location.hash = '/crm/pages/newContact/newContact'))
    await app.top('.form-row input').first().fill('沈一诺')
    await rights.release()
    expect(await app.top('.form-row input').first().inputValue()).toBe('沈一诺')
  })

  it('leaves the profile of whom a link signs in meanwhile alone', async () => {
    await app.open('/pages/accountManage/accountManage')
    await button(/^邮箱/).tap()
    await field('请输入邮箱').fill('xiaotong@qingyu.test')
    await button('保存').tap()
    const present = await app.hold('/system/user/getMyInfo')
    await button('确定').tap()
    await present.asked()
    await signInByLink()
    await present.release()
    expect(await app.requests('/system/user/updateMyInfo', 'PUT')).toEqual([])
  })

  it('cannot empty the profile while it has not been read', async () => {
    await app.server('disturb', {
      path: '/system/user/getMyInfo',
      times: 2,
      reply: { message: '请稍后重试' },
    })
    await app.open('/pages/accountManage/accountManage')
    await button('重试').tap()
    await app.page.getByText('林晓彤').waitFor()
    expect(await app.requests('/system/user/updateMyInfo', 'PUT')).toEqual([])
  })

  it('cuts a new picture out of a photo', async () => {
    await app.open('/pages/accountManage/accountManage')
    const photo = await app.page.screenshot()
    await button('头像').tap()
    const confirm = app.page.getByRole('dialog').getByRole('button', { name: '确定' })
    await chooseFiles(confirm, { 'photo.png': photo })
    const cropper = app.page.getByRole('dialog', { name: '选择图片' })
    await cropper.locator('img').waitFor()
    const { mouse } = app.page
    await mouse.move(180, 400)
    await mouse.down()
    await mouse.move(180, 200, { steps: 4 })
    await mouse.up()
    await cropper.getByRole('button', { name: '确定' }).tap()
    await app.says('上传成功')
    const picture = app.top('.user-avatar img')
    await expect.poll(() => picture.evaluate(image => (image as HTMLImageElement).naturalWidth)).toBe(400)
  })

  it('sets a new password with a code', async () => {
    await app.open('/pages/tabbar/mine')
    await button('账号密码').tap()
    await button('获取验证码').tap()
    await app.says('验证码已发送')
    await button(/^\d+s$/).tap()
    await app.says('倒计时结束后再发送')
    expect(await app.requests('/system/user/sendMyPasswordCode', 'POST')).toHaveLength(1)

    await field('请输入验证码').fill(SMS_CODE)
    await field('密码由8-16位字母、数字、特殊字符组成').fill('Qingyu2027')
    await field('确认密码').fill('Qingyu2026')
    await button('保存').tap()
    await app.says('两次密码不一致')
    await field('确认密码').fill('Qingyu2027')
    await button('保存').tap()
    await app.says('密码修改成功')
    await expect.poll(route).toBe('#/pages/tabbar/mine')
    const [request] = await app.requests('/system/user/upPassword', 'POST')
    expect(JSON.parse(request!.body)).toEqual({
      code: SMS_CODE,
      newPassword: 'Qingyu2027',
      renewPassword: 'Qingyu2027',
    })
  })

  it('chooses a language, which open screens follow at once', async () => {
    await app.open('/pages/accountManage/accountManage')
    await expect.poll(() => stored('userInfo')).toBeTruthy()
    await app.page.evaluate(() => (location.hash = '/pages/language/language'))
    await app.page.getByRole('radio', { name: '英文' }).tap()
    await button('保存').tap()
    await title('Account management')
    await app.page.reload()
    await title('Account management')
  })
})

describe('outside the working hours', () => {
  beforeEach(visitAs(MANAGER))

  it('is locked out until work begins, and goes on where it was left', async () => {
    await app.page.clock.install()
    await app.server('user', { phone: MANAGER, lockedUntil: Date.now() + 3_600_000 })
    await app.open('/crm/pages/crmList/contacts')
    await title('系统已锁定 请在规定时间内使用')
    await app.page.getByText('今日使用时间：').waitFor()
    await swipe(app.page, [2, 400], [300, 400])
    expect(route()).toBe('#/pages/error/530')

    await app.server('user', { phone: MANAGER, lockedUntil: 0 })
    await app.page.clock.fastForward(60_000)
    await expect.poll(route).toBe('#/crm/pages/crmList/contacts')
    // what the user may do there is known, too
    await button('新建').waitFor()
  })
})

describe('a new version', () => {
  beforeEach(visitAs())

  const offer = (versionNum: string, forceWay: number) =>
    app.server('disturb', {
      path: '/system/appVersion/newList',
      times: 9,
      reply: {
        code: 200,
        success: 0,
        data: [{ file: '7', versionNum, type: 'wgt', forceWay, title: '发现新版本', content: '更快\n更稳' }],
      },
    })
  const dialog = () => app.page.getByRole('dialog', { name: '发现新版本' })

  it('is offered over the login screen, fetched, installed, and started when the user likes', async () => {
    await offer('99.1', 1)
    await app.open('/pages/login/login')
    await button('立即更新').tap()
    await button('下载完成，立即安装').tap()
    await button('安装完毕，点击重启').waitFor()
    await button('关闭').tap()
    await dialog().waitFor({ state: 'detached' })
    expect(route()).toBe('#/pages/login/login')
    expect(app.problems).toEqual([])
  })

  it('cannot be put off when it is mandatory, and restarts the app by itself', async () => {
    await offer('99.1', 2)
    await app.open('/pages/login/login')
    await dialog().waitFor()
    expect(await button('关闭').count()).toBe(0)
    await app.page.goBack()
    await swipe(app.page, [2, 400], [300, 400])
    await button('立即更新').tap()
    await app.page.getByText('安装成功，正在重启……').waitFor()
    await app.page.waitForEvent('load')
  })

  it('is not offered when it is an older one', async () => {
    await offer('1.99.99', 2)
    await app.open('/pages/login/login')
    await expect.poll(async () => (await app.requests('/system/appVersion/newList', 'GET')).length).toBe(1)
    await button('登录').waitFor()
    expect(await dialog().count()).toBe(0)
  })
})
