/** What people type reads as they typed it, wherever it stands. */
import { beforeEach, expect, inject, it } from 'vitest'
import { visit, type Visit } from './app'

const MANAGER = { phone: '13800000001', company: '青屿自动化' }

let app: Visit
beforeEach(async () => {
  app = await visit(MANAGER)
  // Vitest runs a function returned from beforeEach once the test is over, so a test that passed
  // all its steps still fails if app.problems holds anything by then.
  return () => expect(app.problems).toEqual([])
})

/**
 * Leaves out screens marked inert, so a control of the same name on one of them is not matched.
 * The three finders below search inside it.
 */
const screen = () => app.page.locator('.screen:not([inert])')
const button = (name: string) => screen().getByRole('button', { name, exact: true })
const field = (label: string) => screen().getByRole('group', { name: label }).getByRole('button')
const text = (name: string) => screen().getByRole('textbox', { name })
const entry = (said: string) => app.top('.event').filter({ hasText: said }).first()

/**
 * Asks the server directly, with its own sign-in, for a page of one record. An empty list would
 * make records[0] undefined and the call throw.
 */
async function newestCustomer(): Promise<string> {
  const reply = await app.page.request.post(`${inject('appUrl')}api/crm/customer/page?current=1&size=1`, {
    headers: { Authorization: await app.server<string>('signIn', MANAGER) },
    data: {},
  })
  return (await reply.json()).data.records[0].id
}

it('in a journey, from a follow-up, a comment, a plan and a field', async () => {
  const id = await newestCustomer()
  await app.open(`/crm/pages/createCustomer/createCustomer?id=${id}`)
  await text('备注').fill('A<B级件 & <b>急</b>')
  await button('保存').tap()
  await app.says('提交成功')

  await app.open(`/crm/pages/customerDetail/customerDetail?id=${id}`)
  await entry('A<B级件 & <b>急</b>').waitFor()
  await button('写跟进').tap()
  await text('请输入跟进内容').fill('规格 5<D<8 mm')
  await field('沟通类型').tap()
  await button('电话').tap()
  await screen().getByRole('switch', { name: '转为工作计划' }).tap()
  await text('计划标题').fill('报价 <急>')
  await screen().getByRole('checkbox', { name: '计划内容' }).check()
  // The text holds an entity and a tag side by side: unescaping it once too often would turn
  // "&lt;p&gt;" into "<p>", and too little escaping would swallow the "<p>".
  await text('请输入计划内容').fill('&lt;p&gt; 与 <p>')
  await field('计划类型').tap()
  await app.page.getByRole('dialog').getByText('拜访客户').waitFor()
  await button('确定').tap()
  await field('抄送人').tap()
  await app.page.getByRole('dialog').getByText('方雨桐').tap()
  await button('确定').tap()
  // Listening starts before the tap, or the reply could be over before anyone waits for it. Its
  // data is the new plan's id, with which the plan is opened below.
  const saved = app.page.waitForResponse(reply => reply.url().endsWith('/system/schedule'))
  await button('确认提交').tap()
  const plan = (await (await saved).json()).data

  await entry('规格 5<D<8 mm').getByRole('button', { name: '评论' }).tap()
  await text('输入评论...').fill('<script>甲</script>')
  await button('提交').tap()
  await entry('规格 5<D<8 mm').getByText('<script>甲</script>').waitFor()
  await entry('报价 <急>').getByText('&lt;p&gt; 与 <p>').waitFor()

  await app.open(`/pages/schedule/form?id=${plan}`)
  expect(await text('请输入计划内容').innerText()).toBe('&lt;p&gt; 与 <p>')
})

it('in an editor whose field alone has a frame: the looks of a part follow those that all share', async () => {
  await app.open('/pages/schedule/form')
  const editor = app.top('[contenteditable]')
  await editor.tap()
  // The tap gives the editor the focus. The computed style is what is left after all rules have
  // competed, so a shared focus outline that won over the editor's own rule would show here.
  expect(await editor.evaluate(element => getComputedStyle(element).outlineStyle)).toBe('none')
})
