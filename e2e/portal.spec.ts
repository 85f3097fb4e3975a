/** The customers' portal, and the desk on the other side of it. */
import { expect, inject, it } from 'vitest'
import { chooseFiles, visit, type SeenRequest, type Visit } from './app'
import { fixGap, slide } from './captcha'
import { MANAGER, onForm } from './form'
import { signInByCode } from './signIn'

const CUSTOMER = '13900000001'
const PURCHASER = '13900000002'
const SERVICE = { ...MANAGER, phone: '13800000003' }

const button = (app: Visit, name: string) => app.page.getByRole('button', { name, exact: true })
const route = (app: Visit) => new URL(app.page.url()).hash.split('?')[0]

const signIn = (app: Visit, phone = CUSTOMER) => signInByCode(app, phone, 'member')

/** The portal, once it has greeted its customer. */
async function visitSignedIn(): Promise<Visit> {
  const app = await visit()
  await app.open('/member/pages/ticket/ticket?identity=qingyu')
  await button(app, '点击登录').tap()
  await signIn(app)
  await app.page.getByText('秦海峰').waitFor()
  return app
}

it('leads through the login to the form; the ticket is answered by the desk, and closed by the customer', async () => {
  const app = await visit()
  const on = onForm(app)
  await app.open('/member/pages/ticket/ticket?identity=qingyu')
  await app.page.getByRole('button', { name: /备件更换/ }).tap()
  // a login name is no number to send a code to
  const typed = app.page.getByPlaceholder('请输入手机号')
  await typed.fill('haifeng')
  await button(app, '短信登录').tap()
  expect(await typed.inputValue()).toBe('')
  await button(app, '账号登录').tap()
  await signIn(app)
  await expect.poll(() => route(app)).toBe('#/member/pages/ticket/addTicket')

  await on.input('标题').fill('滤芯 <10 μm 缺货')
  await on.input('设备型号').fill('QY-C120')
  await on.input('问题描述').fill('请尽快寄来')
  await button(app, '提交工单').tap()
  await app.says('【备件审批】请选择处理用户')
  await on.field('备件审批人').tap()
  await app.page.getByText('林晓彤').last().tap()
  await button(app, '确定').tap()
  await on.field('备件发货人').tap()
  await button(app, '全选').tap()
  await button(app, '确定').tap()
  await on.field('送达确认人').tap()
  await on.sheet().getByText('客户服务部').tap()
  await button(app, '确定').tap()
  await button(app, '提交工单').tap()
  await button(app, '查看详情').tap()
  await expect.poll(() => app.top('.detail-card h2').innerText()).toContain('滤芯 <10 μm 缺货')

  // the staff's server calls are none of the portal's
  const asked = await app.server<SeenRequest[]>('requests')
  expect(asked.filter(({ headers }) => headers.authorization).map(({ url }) => url)).toEqual([])

  const desk = await visit({ ...SERVICE, world: app.world })
  await desk.open('/tallwick/pages/ticketList/ticketList?type=allTicket')
  await desk.top('.record-card').filter({ hasText: '滤芯' }).tap()
  const write = async (text: string, isInternal: boolean) => {
    await button(desk, '写回复').tap()
    if (isInternal) await desk.page.getByRole('tab', { name: '内部协作' }).tap()
    await desk.page.getByRole('textbox', { name: '输入工单回复...' }).fill(text)
    await button(desk, '确定').tap()
    await desk.says('回复成功')
    await expect.poll(() => route(desk)).toBe('#/tallwick/pages/ticketDetail/ticketDetail')
  }
  await write('库存只剩两件', true)
  await write('今天发货', false)

  await app.page.goBack()
  await app.open('/member/pages/ticket/ticketList?type=pending')
  await app.top('.record-card').first().tap()
  await expect.poll(() => app.top('.timeline').innerText()).toContain('今天发货')
  expect(await app.top('.timeline').innerText()).not.toMatch(/协作|库存只剩两件/)

  await button(app, '关单').tap()
  await app.page.getByRole('textbox', { name: '请输入关闭原因' }).fill('已收到')
  await button(app, '确定').tap()
  await app.says('操作成功')
  await expect.poll(() => app.top('.detail-card h2').innerText()).toContain('已关闭')

  expect([app.problems, desk.problems]).toEqual([[], []])
})

const PASSWORD = 'Pellarin2026'

async function signInByPassword(app: Visit, phone: string) {
  await fixGap(app)
  await app.top('[placeholder="请输入手机号"]').fill(phone)
  await app.top('[placeholder="请输入密码"]').fill(PASSWORD)
  await button(app, '登录').tap()
  await slide(app)
}

it('leads from a link to its ticket by the login, which lets go of who does not sign in', async () => {
  const app = await visit()
  const token = await app.server<string>('signIn', { phone: CUSTOMER })
  const { data } = await app.page.request
    .post(`${inject('appUrl')}api/ticket/member/ticket/myCreatePage`, {
      headers: { MemberAuthorization: token },
      data: { current: 1, size: 1 },
    })
    .then(reply => reply.json())
  const [{ id, title }] = data.records

  await app.open(`/member/pages/ticket/ticketDetail?id=${id}`)
  await expect.poll(() => route(app)).toBe('#/member/pages/login/login')
  await button(app, '返回').tap()
  await expect.poll(() => route(app)).toBe('#/member/pages/ticket/ticket')

  await app.open(`/member/pages/ticket/ticket?identity=qingyu&id=${id}`)
  await expect.poll(() => route(app)).toBe('#/member/pages/login/login')
  await app.page.getByLabel('记住密码').check()
  await signInByPassword(app, CUSTOMER)
  await expect.poll(() => app.top('.detail-card h2').innerText()).toContain(title)
  const [login] = await app.requests('/auth/member/login')
  expect(login!.body).not.toContain(PASSWORD)
  await app.page.reload()
  await button(app, '返回').tap()
  await app.top('.portal-templates').first().waitFor()
  expect(route(app)).toBe('#/member/pages/ticket/ticket')
  // also where the portal is open
  await app.page.evaluate(to => (location.hash = to), `/member/pages/ticket/ticket?identity=qingyu&id=${id}`)
  await expect.poll(() => app.top('.detail-card h2').innerText()).toContain(title)

  // the next customer on this phone finds nothing of the one before, even while nobody can tell who that is
  await app.open('/member/pages/my/index')
  await button(app, '全部工单').tap()
  await app.top('.record-card').first().waitFor()
  await app.server('disturb', { path: '/ticket/member/ticket/*', reply: { code: 401 } })
  await app.top('.record-card').first().tap()
  await expect.poll(() => app.top('[placeholder="请输入密码"]').inputValue()).toBe(PASSWORD)
  await app.server('disturb', { path: '/system/member/user/getMyInfo', reply: { code: 500 } })
  await signInByPassword(app, PURCHASER)
  await app.page.getByText('叶晓岚').waitFor()
  expect(route(app)).toBe('#/member/pages/ticket/ticket')
  expect(app.problems).toEqual([])
})

it('keeps the account: a new address at once, and the way out', async () => {
  const app = await visit()
  const token = await app.server<string>('signIn', { phone: CUSTOMER })
  await app.open('/member/pages/my/index')
  await app.page.evaluate(stored => localStorage.setItem('member-mobile-token', stored), token)
  await button(app, '账号管理').tap()
  await app.page.getByRole('button', { name: /^邮箱/ }).tap()
  await app.top('[placeholder="请输入邮箱"]').fill('qin@haiyue')
  await button(app, '保存').tap()
  await app.says('请输入正确邮箱!')
  await app.top('[placeholder="请输入邮箱"]').fill('qin@haiyue.test')
  await button(app, '保存').tap()
  await app.says('保存成功')
  await app.page.getByText('qin@haiyue.test').waitFor()

  // the sign-in ends overnight, and the phone loads the page anew
  await app.server('disturb', { path: '/system/member/user/getMyInfo', reply: { code: 401 } })
  await app.page.reload()
  await signIn(app)
  await app.page.getByText('qin@haiyue.test').waitFor()

  const head = app.top('.member-tab__head')
  await button(app, '返回').tap()
  await head.locator('[data-source]').waitFor()
  await button(app, '账号管理').tap()
  await button(app, '退出登录').tap()
  await button(app, '确定').tap()
  await app.page.getByText('点击登录').waitFor()
  expect(await head.locator('[data-source]').count()).toBe(0)

  // nobody can tell yet who the next one is
  await app.server('disturb', { path: '/system/member/user/getMyInfo', times: 9, reply: { code: 500 } })
  await button(app, '点击登录').tap()
  await signIn(app, PURCHASER)
  await app.top('.my-tickets').waitFor()
  expect(await head.innerText()).toBe('')
  expect(app.problems).toEqual([])
})

it('registers a customer, whose ticket is still there after a sign-in that expired meanwhile', async () => {
  const app = await visit()
  const { input } = onForm(app)
  const phone = '13900007788'
  await fixGap(app)
  await app.open('/member/pages/ticket/ticket?identity=qingyu')
  await button(app, '工 工艺咨询').tap()
  await button(app, '立即注册').tap()
  await app.top('[placeholder="请输入会员名称"]').fill('沈一诺')
  await app.top('[placeholder="请输入手机号"]').fill(phone)
  await button(app, '获取验证码').tap()
  await slide(app)
  await app.says('验证码已发送')
  await app.top('[placeholder="验证码"]').fill('202612')
  await button(app, '立即注册').tap()

  await input('标题').fill('薄膜选型')
  await input('问题描述').fill('厚度 5<D<8 μm')
  await app.server('disturb', { path: '/ticket/member/ticket', reply: { code: 401 } })
  await button(app, '提交工单').tap()
  await signInByPassword(app, phone)
  await expect.poll(() => route(app)).toBe('#/member/pages/ticket/addTicket')
  await button(app, '提交工单').tap()
  await button(app, '查看详情').tap()
  await app.page.getByRole('tab', { name: '工单信息' }).tap()
  await app.page.getByText('厚度 5<D<8 μm').waitFor()
  expect(app.problems).toEqual([])
})

it.each([
  ['gives it back to who has filled it in', CUSTOMER],
  ['hides it from anybody else', PURCHASER],
])('a ticket waits while the next tab has ended its sign-in, and %s', async (_case, next) => {
  const app = await visit()
  const title = () => onForm(app).input('标题')
  await app.open('/member/pages/ticket/ticket?identity=qingyu')
  await button(app, '工 工艺咨询').tap()
  await signIn(app)
  await title().fill('薄膜选型')
  await onForm(app).input('问题描述').fill('厚度 5<D<8 μm')

  const tab = await app.page.context().newPage()
  await tab.goto(app.page.url().replace(/#.*/, '#/member/pages/my/index'))
  await tab.getByText('秦海峰').waitFor()
  const token = await app.server<string>('signIn', { phone: PURCHASER })
  await tab.evaluate(stored => {
    localStorage.setItem('member-mobile-token', stored)
    location.hash = '/member/pages/my/accountManage'
  }, token)
  await tab.getByRole('button', { name: '姓名 叶晓岚' }).waitFor()
  await tab.getByRole('button', { name: '退出登录' }).tap()
  await tab.getByRole('button', { name: '确定' }).tap()
  await tab.getByText('点击登录').waitFor()
  await tab.close()

  await button(app, '提交工单').tap()
  await signIn(app, next)
  const isBack = next === CUSTOMER
  await expect.poll(() => route(app)).toBe(`#/member/pages/ticket/${isBack ? 'addTicket' : 'ticket'}`)
  if (isBack) expect(await title().inputValue()).toBe('薄膜选型')
  else expect(await app.page.locator('.edit-frame').count()).toBe(0)
  expect(app.problems).toEqual([])
})

it.each([
  ['back to who has filled it in', CUSTOMER],
  ['to nobody else', PURCHASER],
])('gives a ticket %s, also where its form was the first screen after an update', async (_case, next) => {
  const app = await visit()
  const title = () => onForm(app).input('标题')
  await app.open('/member/pages/ticket/ticket?identity=qingyu')
  await button(app, '工 工艺咨询').tap()
  await signIn(app)
  await title().waitFor()
  const address = app.page.url().replace(/.*#/, '')
  // earlier versions of the app did not keep whose the token is
  await app.page.evaluate(() => localStorage.removeItem('member-sign-in'))
  await app.open(address)
  await title().fill('薄膜选型')
  await onForm(app).input('问题描述').fill('厚度 5<D<8 μm')
  // by now the server has told
  await app.page.waitForFunction(() => localStorage['member-sign-in']?.includes('person'))
  await app.server('disturb', { path: '/ticket/member/ticket', reply: { code: 401 } })
  await button(app, '提交工单').tap()
  await signIn(app, next)
  const isBack = next === CUSTOMER
  await expect.poll(() => route(app)).toBe(`#/member/pages/ticket/${isBack ? 'addTicket' : 'ticket'}`)
  expect(await app.page.locator('.edit-frame').count()).toBe(isBack ? 1 : 0)
  if (isBack) expect(await title().inputValue()).toBe('薄膜选型')
  expect(app.problems).toEqual([])
})

it('sends a ticket after the same customer has signed in again in the next tab, though the form was reloaded', async () => {
  const app = await visit()
  const { input } = onForm(app)
  await app.open('/member/pages/ticket/ticket?identity=qingyu')
  await button(app, '工 工艺咨询').tap()
  await signIn(app)
  await input('标题').waitFor()
  await app.page.reload()
  await input('标题').fill('薄膜选型')
  await input('问题描述').fill('厚度 5<D<8 μm')
  const tab = await app.page.context().newPage()
  await tab.goto(app.page.url().replace(/#.*/, '#/member/pages/my/index'))
  const token = await app.server<string>('signIn', { phone: CUSTOMER })
  await tab.evaluate(stored => localStorage.setItem('member-mobile-token', stored), token)
  await tab.close()
  await button(app, '提交工单').tap()
  await button(app, '查看详情').waitFor()
  expect(app.problems).toEqual([])
})

it('signs nobody out who taps the head of the portal before it is known who is there', async () => {
  const app = await visitSignedIn()
  const profile = await app.hold('/system/member/user/getMyInfo', { times: 2 })
  await app.page.reload()
  await app.top('.member-tab__head').tap()
  await profile.release()
  await app.page.getByText('秦海峰').waitFor()
  expect(route(app)).toBe('#/member/pages/ticket/ticket')
  expect(app.problems).toEqual([])
})

it('opens nothing over the screen to which the user has gone before it is known who is there', async () => {
  const app = await visitSignedIn()
  const profile = await app.hold('/system/member/user/getMyInfo', { times: 3 })
  await app.page.reload()
  await app.page.getByRole('button', { name: /备件更换/ }).tap()
  await profile.asked()
  await app.page.evaluate(() => (location.hash = '/member/pages/my/index'))
  await app.top('.my-tickets').waitFor()
  await profile.release()
  await app.page.getByText('秦海峰').last().waitFor()
  expect(route(app)).toBe('#/member/pages/my/index')
})

it('keeps a reply whose picture and files find the sign-in ended, and takes them once there is one again', async () => {
  const app = await visit()
  const token = await app.server<string>('signIn', { phone: CUSTOMER })
  await app.open('/member/pages/ticket/ticket?identity=qingyu')
  await app.top('.portal-templates').first().waitFor()
  await app.page.evaluate(stored => localStorage.setItem('member-mobile-token', stored), token)
  const photo = Buffer.alloc(200)
  const onReply = async () => {
    await expect.poll(() => route(app)).toBe('#/member/pages/ticket/addReply')
    expect(await app.top('textarea').inputValue()).toBe('请看照片')
  }
  await app.open('/member/pages/ticket/ticketList?type=pending')
  await app.top('.record-card').first().tap()
  await button(app, '写回复').tap()
  await app.top('textarea').fill('请看照片')

  await app.server('disturb', { path: '/system/member/files/accessory', times: 2, reply: { code: 401 } })
  await chooseFiles(button(app, '上传附件'), { '正面.png': photo, '背面.png': photo })
  await signInByPassword(app, CUSTOMER)
  await onReply()
  for (const name of ['正面.png', '背面.png']) {
    const row = app.top('.file-row').filter({ hasText: name })
    await row.getByText('上传失败，点击重试').tap()
    await row.getByText('KB').waitFor()
    await row.getByRole('progressbar').waitFor({ state: 'detached' })
  }

  await app.server('disturb', { path: '/system/member/files', reply: { code: 401 } })
  await chooseFiles(button(app, '上传图片'), { '型号.png': photo })
  await signInByPassword(app, CUSTOMER)
  await onReply()
  await button(app, '确定').tap()
  await app.says('回复成功')
  expect(app.problems).toEqual([])
})

it('belongs to one company: who is signed in to its portal is a stranger in another’s', async () => {
  const app = await visit()
  const home = '/member/pages/ticket/ticket?identity='
  const follow = (address: string) => app.page.evaluate(to => (location.hash = to), address)
  await app.open(`${home}qingyu`)
  await button(app, '点击登录').tap()
  await signIn(app)
  await app.page.getByText('秦海峰').waitFor()

  // opened in the same page, and in a new one
  await follow(`${home}hezhou`)
  await button(app, '点击登录').waitFor()
  await app.open(`${home}hezhou`)
  await button(app, '点击登录').waitFor()
  await app.top('.portal-templates button').first().tap()
  await button(app, '短信登录').waitFor()
  expect(app.page.url()).toContain('identity=hezhou')

  // what waits for that login is not opened by another company's
  await app.open(`${home}qingyu`)
  await button(app, '点击登录').tap()
  await signIn(app)
  await app.page.getByText('秦海峰').waitFor()
  expect(route(app)).toBe('#/member/pages/ticket/ticket')

  // an answer that comes when another company's portal is open signs in to neither that one …
  await app.open('/member/pages/login/login?identity=qingyu')
  const data = await app.server('signIn', { phone: CUSTOMER })
  const late = await app.hold('/auth/member/phoneLogin', { reply: { code: 200, data } })
  await signIn(app)
  await late.asked()
  await follow(`${home}hezhou`)
  await late.release()
  await button(app, '点击登录').waitFor()
  // … nor out of its own
  await follow(`${home}qingyu`)
  await app.page.getByText('秦海峰').waitFor()

  // whoever copies an address finds the same company
  await button(app, '我的').tap()
  await button(app, '全部工单').tap()
  await app.top('.record-card').first().tap()
  await expect.poll(() => route(app)).toBe('#/member/pages/ticket/ticketDetail')
  expect(app.page.url()).toContain('identity=qingyu')
  expect(app.problems).toEqual([])
})

it('shows of a ticket what is the customer’s, and leads to nothing of the staff’s', async () => {
  const app = await visit()
  const token = await app.server<string>('signIn', { phone: CUSTOMER })
  await app.open('/member/pages/ticket/ticket?identity=qingyu')
  await app.page.evaluate(stored => localStorage.setItem('member-mobile-token', stored), token)

  const field = (id: number, formType: string, name: string, defineFormContent: string) => ({
    id,
    defineFormId: id,
    defineFormContent,
    defineFormVo: { id, identification: id, name, formType, attributes: '{}' },
  })
  const ticket = {
    id: '7',
    title: '漏油',
    formStyleVo: { content: JSON.stringify([1, 2, 3, 4].map(identification => ({ identification }))) },
    ticketDetailVoList: [
      field(1, 'user', '负责人', '{"id":"1","name":"林晓彤"}'),
      field(2, 'customer', '所属客户', '{"id":"2","name":"海岳机械"}'),
      field(3, 'mobile', '联系电话', '139****0001'),
      field(4, 'location', '现场', '{"lat":30.2,"lng":120.2,"name":"二号厂房","address":"江陵路 8 号"}'),
    ],
  }
  const by = { objectType: 'ticket', creatorName: '陈志远', createTime: '2026-03-02 10:00:00' }
  const events = [
    { ...by, id: 8, type: 'follow', content: '已电话说明', followVo: { content: '客户很急，先拖一拖' } },
    { ...by, id: '9', type: 'reply', ticketReplyVo: { id: 1, ticketEventId: 9, content: '明天到' } },
  ]
  Object.assign(events[1]!, { uploadFileVoList: [{ id: '5', objectId: 9, fileName: '单据.bin' }] })
  const path = '/ticket/member/ticket'
  await app.server('disturb', { path: `${path}/eventList`, times: 9, reply: { code: 200, data: events } })
  await app.server('disturb', { path: `${path}/7`, times: 9, reply: { code: 200, data: ticket } })
  await app.open('/member/pages/ticket/ticketDetail?id=7')

  const entry = (text: string) => app.top('.event').filter({ hasText: text })
  expect(await entry('已电话说明').innerText()).toMatch(/陈志远 添加了联系记录 工单/)
  expect(await app.top('.timeline').innerText()).not.toContain('拖一拖')
  expect(await entry('已电话说明').getByRole('button').count()).toBe(0)
  await app.page.route('**/accessoryDownload*', route => route.fulfill({ body: 'PK' }))
  const [file] = await Promise.all([
    app.page.waitForEvent('download'),
    entry('明天到').getByRole('button', { name: '下载' }).tap(),
  ])
  expect(file.suggestedFilename()).toBe('单据.bin')

  await app.page.getByRole('tab', { name: '工单信息' }).tap()
  const fields = app.top('.detail-fields')
  await expect.poll(() => fields.innerText()).toMatch(/林晓彤[^]*海岳机械[^]*139\*{4}0001/)
  expect(await fields.getByRole('button').allInnerTexts()).toEqual(['地图'])
  await button(app, '地图').tap()
  await app.top('.visiting').getByText('江陵路 8 号').waitFor()

  const identification = '1'
  const user = {
    id: '1',
    identification,
    name: '负责人',
    formType: 'user',
    attributes: '{"isMust":1,"isCreate":1}',
  }
  const formStyleVo = { content: JSON.stringify([{ identification }]) }
  const form = { ticketTemplate: { defineFormList: [user], formStyleVo } }
  await app.server('disturb', { path: `${path}/form`, reply: { code: 200, data: form } })
  await app.open('/member/pages/ticket/ticket')
  await app.top('.portal-templates button').first().tap()
  await expect.poll(() => onForm(app).field('负责人').isDisabled()).toBe(true)
  await button(app, '提交工单').tap()
  await app.page.getByText('提交成功').waitFor()
  expect(app.problems).toEqual([])
})

it('lets a company register in two steps, with a way back between them, and asks it to sign in', async () => {
  const app = await visit({ phone: MANAGER.phone })
  const field = (placeholder: string) => app.top(`[placeholder="${placeholder}"]`)
  await app.open('/member/pages/login/register?identity=qingyu')
  await field('联系人姓名').fill('沈一诺')
  await field('请输入手机号').fill('13900007799')
  await button(app, '获取验证码').tap()
  await app.says('验证码已发送')
  await field('验证码').fill('202612')
  await button(app, '下一步').tap()
  await field('公司ID').fill('hezhou')
  await app.page.goBack()
  expect(await field('联系人姓名').inputValue()).toBe('沈一诺')
  await button(app, '下一步').tap()
  await field('请输入公司名称').fill('禾舟包装')
  await field('用户名').fill('shen')
  await field('密码').fill(PASSWORD)
  await button(app, '提交').tap()
  await expect.poll(() => app.page.url()).toContain('#/member/pages/login/login?identity=hezhou')

  // the staff's start waits for the first of the staff's screens
  expect(await app.requests('/auth/getAuth')).toEqual([])
  await app.page.evaluate(() => (location.hash = '/pages/file/fileList'))
  await expect.poll(async () => (await app.requests('/auth/getAuth')).length).toBe(1)
  expect(app.problems).toEqual([])
})
