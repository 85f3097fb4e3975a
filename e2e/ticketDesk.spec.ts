/** The desk's work on tickets, from filing one to its end. */
import { beforeEach, expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { MANAGER, onForm } from './form'

const SERVICE = { ...MANAGER, phone: '13800000003' }

let app: Visit
beforeEach(async () => {
  app = await visit(MANAGER)
  return () => expect(app.problems).toEqual([])
})

/**
 * Takes the visit first, because one test works with two of them and each needs its own finder. It
 * searches the whole page, dialogs included, and matches names exactly, so '回复' does not find
 * '写回复'.
 */
const buttonOf = (app: Visit) => (name: string) => app.page.getByRole('button', { name, exact: true })

/** Files a ticket for a service visit, and answers its title. */
async function file() {
  const { input, button, sheet } = onForm(app)
  const title = '三号线传感器偶发误报 <5%'
  await app.open('/tallwick/pages/tabbar/ticket/ticket')
  await app.top('.create-button').tap()
  await sheet().getByRole('button', { name: '定期保养' }).tap()
  // The form is sent without a title first and must refuse that itself. The later count of one
  // POST therefore covers two things: this try sent nothing, and the double click further down
  // sent only one ticket.
  await button('提交工单').tap()
  await app.says('[标题]不能为空')
  await input('标题').fill(title)
  await input('问题描述').fill('每天两三次')
  await button('提交工单').dblclick()
  await app.says('提交成功')
  expect(await app.requests('/ticket/ticket', 'POST')).toHaveLength(1)
  return title
}

it('files a ticket; whoever claims it works on it until it is done', async () => {
  const title = await file()

  // The second visit gets the first one's world, and so finds the ticket that was just filed there
  // by another person.
  const desk = await visit({ ...SERVICE, world: app.world })
  const button = buttonOf(desk)
  await desk.open('/tallwick/pages/ticketList/ticketList?type=allTicket')
  await desk.top('.record-card').filter({ hasText: title }).tap()
  await button('领取').tap()
  await button('确定').tap()
  await desk.says('操作成功')
  await button('已完成').waitFor()

  await button('关注').tap()
  await button('已关注').waitFor()

  await button('写回复').tap()
  await desk.page.getByRole('tab', { name: '内部协作' }).tap()
  await desk.page.getByRole('textbox', { name: '输入工单回复...' }).fill('先带备件去')
  // Holds back the reading of the operations that follows the reply. Between asked and release the
  // page has saved the reply but has no new operations yet, and the button for finishing the
  // ticket has to stand all that time.
  const operations = await desk.hold('/flowable/task/operation')
  await button('确定').tap()
  await desk.says('回复成功')
  await operations.asked()
  expect(await button('已完成').count()).toBe(1)
  await operations.release()
  await desk.page.getByRole('tab', { name: '全部旅程' }).tap()
  await button('内部协作').tap()
  await expect.poll(() => desk.top('.timeline').innerText()).toContain('先带备件去')
  // an answer to colleagues does not go to the customer
  await button('回复').first().tap()
  await desk.top('.quote-line').waitFor()
  expect(await desk.page.getByRole('tab', { selected: true }).last().innerText()).toBe('内部协作')
  await desk.page.goBack()

  await button('已完成').tap()
  await button('确定').tap()
  await desk.says('操作成功')
  await expect.poll(() => desk.top('.detail-card h2').innerText()).toContain('已完成')
  expect(desk.problems).toEqual([])

  await app.open('/tallwick/pages/ticketList/ticketList?type=myTicket')
  // A dot does not match a line break, but [^] does, so the state may stand on a later line of the
  // card than the title.
  await expect.poll(() => app.top('.record-card').first().innerText()).toMatch(/三号线.*[^]*已完成/)
  await app.page.getByRole('checkbox', { name: '已完成工单' }).uncheck()
  // The locator is evaluated anew at each poll. The count falls to zero once the list without
  // finished tickets has replaced the old one.
  await expect.poll(() => app.top('.record-card').filter({ hasText: title }).count()).toBe(0)
})

it('shows in its list what was decided about a ticket from there', async () => {
  const button = buttonOf(app)
  await app.open('/tallwick/pages/ticketList/ticketList?type=allTicket')
  const waiting = app.top('.record-card').filter({ hasText: '待审核' })
  await waiting.first().tap()
  await app.page.getByRole('button', { name: '去审核' }).tap()
  await button('同意').tap()
  await button('确定').tap()
  await app.says('操作成功')
  // The review lies on top of the ticket, and the ticket on top of the list, so it takes two steps
  // back.
  await app.page.goBack()
  await app.page.goBack()
  // A list that is still empty has no waiting tickets either. Some card has to be there before a
  // count of zero means anything.
  await app.top('.record-card').first().waitFor()
  await expect.poll(() => waiting.count()).toBe(0)
})

it('searches for what the box says once an order is chosen', async () => {
  await app.open('/tallwick/pages/ticketList/ticketList?type=allTicket')
  await app.top('.record-card').first().waitFor()
  await app.top('input[type=search]').fill('没有这张工单')
  // The box was filled without pressing Enter. Choosing the order has to take up its text as well,
  // which the condition shown at the end proves.
  await buttonOf(app)('创建时间').tap()
  await app.page.getByRole('dialog', { name: '排序' }).getByRole('button', { name: '确定' }).tap()
  await app.page.getByText('当前条件：“没有这张工单”').waitFor()
})

it('asks for a reason before a ticket is suspended, and keeps it when that is refused', async () => {
  const button = buttonOf(app)
  await app.open('/tallwick/pages/ticketList/ticketList?type=allTicket')
  await app.top('.record-card').filter({ hasText: '待处理' }).first().tap()
  await button('更多').tap()
  await button('挂起').tap()
  await button('确定').tap()
  await app.says('请输入挂起原因')
  const reason = app.page.getByRole('textbox', { name: '请输入挂起原因' })
  await reason.fill('等客户停机')
  // any other code than 200 is a refusal
  await app.server('disturb', { path: '/ticket/ticket/suspend', reply: { code: 403, msg: '没有权限' } })
  await button('确定').tap()
  await app.says('没有权限')
  // The refusal must leave the dialog open with its text in place, as the next try sends the same
  // reason without typing it again.
  expect(await reason.inputValue()).toBe('等客户停机')
  // so much later it is no double tap
  await app.page.clock.install()
  await app.page.clock.fastForward(500)
  // This try succeeds, so the refusal set up above was used up by the request before it.
  await button('确定').tap()
  await app.says('操作成功')
  await expect.poll(() => app.top('.detail-card h2').innerText()).toContain('已挂起')

  await app.page.goBack()
  await expect.poll(() => app.top('.record-card').filter({ hasText: '已挂起' }).count()).toBeGreaterThan(2)
})

it('makes a ticket of what was said in a chat, with the messages that belong to it', async () => {
  const button = buttonOf(app)
  const message = () => app.top('.chat-message')
  await app.open('/tallwick/pages/autoTicket/ticketList')
  // without knowing the messages that belong to it already, none are proposed
  await app.server('disturb', { path: '/ticket/ticketCorpMessage/listCorpMessageId', reply: { code: 500 } })
  await button('消息记录').first().tap()
  // The first loading failed on the reply with code 500, so the page offers another try, and only
  // that one brings messages and the marked word.
  await button('重试').tap()
  await expect.poll(() => app.top('mark').innerText()).toBe('投诉')
  // the next ones come as soon as these stand
  await expect.poll(() => message().count()).toBeGreaterThanOrEqual(10)
  // twice as many around the word are on an earlier page
  await button('上下5条').tap()
  await app.page.getByText('上下15条').tap()
  await expect.poll(() => message().count()).toBe(30)
  await expect.poll(() => app.top('mark').innerText()).toBe('投诉')
  // Thirty messages are shown at this point. Taking the tick from one leaves 30 - 1 = 29, the
  // number of entries the request below must carry.
  await app.page.getByRole('checkbox', { name: '属于工单' }).first().uncheck()
  await button('确定').tap()
  await app.says('操作成功')
  const [sent] = await app.requests('/ticket/ticketCorpMessage', 'PUT')
  expect(JSON.parse(sent!.body)).toHaveLength(29)

  await button('生成工单').first().tap()
  await button('确定').waitFor()
  // With the list of drafts held back, the tab already counts the new ticket while the draft it
  // was made from is still on show. A second tap on that draft must not ask again.
  const drafts = await app.hold('/ticket/ticketAutomatic/list')
  await button('确定').tap()
  await expect.poll(() => app.page.getByRole('tab', { name: '工单(1)' }).count()).toBe(1)
  // once is enough, also where the draft still stands
  await button('生成工单').first().tap()
  await drafts.release()
  expect(await app.page.getByText('确认生成工单？').count()).toBe(0)
})

it('asks for a word when another ticket is searched for, and lists all once the box is emptied', async () => {
  const { field, sheet, sent } = onForm(app)
  // String turns a missing q into 'undefined', so a request without the parameter would stand out
  // from one with an empty word.
  const searched = async () => (await sent('POST', '/ticket/ticket/page')).map(({ q }) => String(q))
  await app.open('/tallwick/pages/tabbar/ticket/ticket')
  await app.top('.create-button').tap()
  await sheet().getByRole('button', { name: '定期保养' }).tap()
  await field('关联工单').tap()
  const box = sheet().getByRole('searchbox')
  await box.press('Enter')
  await app.says('请输入关键词搜索')
  // The one empty search comes from opening the sheet. Pressing Enter in the empty box brought the
  // message and added no request, or there would be two entries here.
  await expect.poll(searched).toEqual([''])
  await box.fill('减速电机')
  await box.press('Enter')
  await expect.poll(searched).toEqual(['', '减速电机'])
  await sheet().getByRole('button', { name: '清空' }).tap()
  await expect.poll(searched).toEqual(['', '减速电机', ''])
})

it('names a department of the new handler in the shorter form', async () => {
  const { ask, records, field, sent } = onForm(app)
  const button = buttonOf(app)
  // The page is opened with the ids of a ticket that exists, read from the server beforehand. With
  // no ticket at all, the address below could not be built and the test would throw.
  const [ticket] = await records<{ id: string; ticketTemplateId: string }>('/ticket/ticket/page')
  await app.open(
    `/tallwick/pages/updateTicket/updateTicket?id=${ticket!.id}&ticketTemplateId=${ticket!.ticketTemplateId}`,
  )
  await field('处理人').tap()
  await app.page.getByText('周明远').last().tap()
  await button('确定').tap()
  await button('提交工单').tap()
  await app.says('提交成功')
  // The default keeps the destructuring from throwing when nothing was sent. Both ids are then
  // undefined and the last expectation fails instead.
  const [{ branchId, processorId } = {}] = await sent('PUT', '/ticket/ticket')
  const branches = await ask<{ id: string; userBranchVoList: { userId: string }[] }[]>(
    'get',
    '/system/branch/formList',
  )
  // The two ids sent must belong together: the department is looked up by branchId in the form
  // list, and the chosen handler has to be among its users.
  const named = branches.find(({ id }) => id === branchId)
  expect(named?.userBranchVoList).toContainEqual(expect.objectContaining({ userId: processorId }))
})

it('moves a sub-ticket forwards alone, also before it has been read again', async () => {
  // Builds the options for both disturb and hold, so the two readings of the sub-ticket differ in
  // nothing but the status.
  const subTicket = (status: number) => {
    const data = { id: '7', isDraw: 1, status, ticketAuthVo: { isModifyStatus: 1 } }
    return { reply: { code: 200, success: 0, data } }
  }
  await app.server('disturb', { path: '/ticket/ticketSon/7', ...subTicket(1) })
  await app.server('disturb', { path: '/ticket/ticketSon/updateStatus', reply: { code: 200, success: 0 } })
  await app.open('/tallwick/pages/childTicketDetail/childTicketDetail?id=7')
  const offered = app.page.getByRole('dialog').locator('.choice-row')
  await buttonOf(app)('未处理').tap()
  // Only states ahead of the present one are offered: from status 1 there are two left, from
  // status 2 just the last.
  await expect.poll(() => offered.allInnerTexts()).toEqual(['处理中', '已完成'])
  const reading = await app.hold('/ticket/ticketSon/7', subTicket(2))
  await offered.first().tap()
  await reading.asked()
  // The second reading is still held, so the page shows the old state and the choice opens from
  // it. Once the reading arrives with status 2, the open list has to drop '处理中'.
  await buttonOf(app)('未处理').tap()
  await reading.release()
  await expect.poll(() => offered.allInnerTexts()).toEqual(['已完成'])
})
