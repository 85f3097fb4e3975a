/** The customers' portal, and the desk on the other side of it. */
import { expect, it } from 'vitest'
import { visit, type SeenRequest, type Visit } from './app'
import { MANAGER, onForm } from './form'

const CUSTOMER = '13900000001'
const SERVICE = { ...MANAGER, phone: '13800000003' }

const button = (app: Visit, name: string) => app.page.getByRole('button', { name, exact: true })
const route = (app: Visit) => new URL(app.page.url()).hash.split('?')[0]

/** By an SMS code, which needs no slider. */
async function signIn(app: Visit) {
  await button(app, '短信登录').tap()
  await app.page.getByPlaceholder('请输入手机号').fill(CUSTOMER)
  const token = await app.server('signIn', { phone: CUSTOMER })
  await app.server('disturb', { path: '/auth/member/phoneLogin', reply: { code: 200, data: token } })
  await app.page.getByPlaceholder('验证码').fill('123456')
  await button(app, '登录').tap()
}

it('leads through the login to the form; the ticket is answered by the desk, and closed by the customer', async () => {
  const app = await visit()
  const on = onForm(app)
  await app.open('/member/pages/ticket/ticket?identity=qingyu')
  await app.page.getByRole('button', { name: /备件更换/ }).tap()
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
  expect(await app.top('.timeline').innerText()).not.toContain('库存只剩两件')

  await button(app, '关单').tap()
  await app.page.getByRole('textbox', { name: '请输入关闭原因' }).fill('已收到')
  await button(app, '确定').tap()
  await app.says('操作成功')
  await expect.poll(() => app.top('.detail-card h2').innerText()).toContain('已关闭')

  expect([app.problems, desk.problems]).toEqual([[], []])
})
