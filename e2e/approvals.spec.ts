/** Approvals, from the waiting task to the decision. */
import { beforeEach, describe, expect, it } from 'vitest'
import { chooseFiles, visit, type Visit } from './app'
import { onDetail } from './detail'

const MANAGER = { phone: '13800000001', company: '青屿自动化' }

let app: Visit
beforeEach(async () => {
  app = await visit(MANAGER)
  return () => expect(app.problems).toEqual([])
})

const button = (name: string | RegExp) => app.page.getByRole('button', { name, exact: true })
const tab = (name: string | RegExp) => app.page.getByRole('tab', { name })
const dialog = () => app.page.getByRole('dialog')
const remark = () => app.page.getByRole('textbox', { name: '请输入备注' })
const decisions = async (call: string) =>
  (await app.requests(`/flowable/task/${call}`)).map(({ body }) => JSON.parse(body))
async function openTasks() {
  await app.open('/pages/toDeal/index')
  await tab(/^待审(\(|$)/).tap()
}

/** The number on a tab such as 待审核(42). */
const count = async (name: string) =>
  Number((await tab(new RegExp(`^${name}\\(`)).innerText()).match(/\d+/)![0])

describe('the list of tasks', () => {
  it('a handled task leaves the waiting ones, wherever it stood, and the counts follow', async () => {
    await openTasks()
    const task = app.top('.flow-task')
    await task.first().waitFor()
    const waiting = await count('待审核')
    await task.nth(19).scrollIntoViewIfNeeded()
    await expect.poll(() => task.count()).toBe(40)
    await task.first().getByRole('button', { name: '拒绝' }).tap()
    await button('确定').tap()
    await app.says('请填写意见')
    await remark().fill('内容太少')
    await button('确定').dblclick()
    await app.says('操作成功')
    await expect.poll(() => count('待审核')).toBe(waiting - 1)
    await expect.poll(() => count('待审')).toBe(waiting - 1)
    expect(await task.count()).toBe(40)
    expect((await decisions('reject')).map(({ comment }) => comment)).toEqual(['内容太少'])

    await tab('已审核').tap()
    await expect.poll(() => task.first().innerText()).toContain('已拒绝')
  })

  it('offers nothing more on a handled task, also where the list can not be read anew', async () => {
    await openTasks()
    const task = app.top('.flow-task').first()
    const refuse = task.getByRole('button', { name: '拒绝' })
    await refuse.waitFor()
    const reading = await app.hold('/flowable/task/toDoList', { reply: { msg: '服务器繁忙' } })
    await refuse.tap()
    await remark().fill('内容太少')
    await button('确定').tap()
    await app.says('操作成功')
    await reading.asked()
    const place = (await task.locator('.review-btn').boundingBox())!
    await app.page.touchscreen.tap(place.x + 20, place.y + 20)
    expect(await dialog().count()).toBe(0)
    await reading.release()
    await expect.poll(() => refuse.count()).toBe(0)
    await app.top('.flow-task').nth(1).locator('.review-btn').waitFor()
  })

  it('keeps the remark when the server refuses, and drops it with the dialog', async () => {
    await openTasks()
    await app.top('.flow-task').getByRole('button', { name: '同意', exact: true }).first().tap()
    await remark().fill('请尽快回访')
    const refusal = { code: 500, success: 1, msg: '任务已被处理' }
    await app.server('disturb', { path: '/flowable/task/complete', reply: refusal })
    await button('确定').tap()
    await app.says('任务已被处理')
    expect(await remark().inputValue()).toBe('请尽快回访')
    await button('取消').tap()
    await expect.poll(() => dialog().count()).toBe(0)
  })
})

describe('a task', () => {
  const task = (name: string) => app.top('.flow-task').filter({ hasText: name }).first()

  /** Opens the first task of a kind out of the list, however far down it stands. */
  async function openTask(name: string) {
    await openTasks()
    await app.top('.flow-task').first().waitFor()
    await expect
      .poll(async () => {
        await app.top('.paged-list:visible').evaluate(list => list.scrollTo(0, list.scrollHeight))
        return task(name).count()
      })
      .toBe(1)
    await task(name).tap()
    await app.top('.detail-card').waitFor()
  }

  it('follows a salesperson’s note to the manager, whose word comes back to its journey', async () => {
    const seller = await visit({ ...MANAGER, phone: '13800000002', world: app.world })
    const by = seller.page
    const customer = await onDetail(seller).openFromList('/crm/pages/crmList/customer?pageType=customer')
    await by.getByRole('button', { name: '写跟进', exact: true }).tap()
    await by.getByRole('textbox', { name: '请输入跟进内容' }).fill('客户答应周五签约 & 付款')
    await by.getByRole('group', { name: '沟通类型' }).getByRole('button').tap()
    await by.getByRole('dialog').getByText('上门拜访').tap()
    await by.getByRole('button', { name: '确认提交' }).tap()
    await seller.says('添加成功')

    await openTasks()
    await expect.poll(() => app.top('.flow-task').first().innerText()).toContain(customer)
    const waiting = await count('待审核')
    await app.top('.flow-task').first().tap()
    await expect.poll(() => app.top('.info-rows').first().innerText()).toContain('客户答应周五签约 & 付款')
    await button('同意').tap()
    await button('确定').tap()
    await app.says('操作成功')
    // nothing is left to do
    await expect.poll(() => app.top('.review-btn').count()).toBe(0)
    await tab('审核流程').tap()
    await expect.poll(() => app.top('.flow-record').innerText()).toContain('已通过')
    await app.page.goBack()
    await expect.poll(() => count('待审核')).toBe(waiting - 1)

    await seller.open('/crm/pages/crmList/customer?pageType=customer')
    await seller.top('.record-card').first().tap()
    const note = seller.top('.event').filter({ hasText: '客户答应周五签约' })
    await expect.poll(() => note.innerText()).toContain('通过')
    expect(seller.problems).toEqual([])
  })

  it('shows a customer as the approver has corrected it', async () => {
    await openTask('客户审批')
    const level = () => app.top('.detail-fields__row').filter({ hasText: '客户等级' }).innerText()
    const before = await level()
    await button('填写').tap()
    await app
      .top('.edit-frame')
      .getByRole('button', { name: /^客户等级/ })
      .tap()
    await dialog()
      .getByText(before.includes('C级') ? 'B级' : 'C级')
      .tap()
    await button('保存').tap()
    await expect.poll(level).toContain(before.includes('C级') ? 'B级' : 'C级')
  })

  it('goes from hand to hand, back and on again', async () => {
    await openTask('订单审批')
    await button('挂起').tap()
    await dialog().getByRole('button', { name: '确定' }).tap()
    await expect.poll(() => app.top('.review-btn').innerText()).toBe('取消挂起')
    await button('取消挂起').tap()
    await dialog().getByRole('button', { name: '确定' }).tap()

    await button('同意并分配').tap()
    const form = app.page.getByRole('dialog', { name: '同意并分配' })
    for (const [node, picker] of Object.entries({ 条款复核: '选择用户', 交付准备: '选择用户组' })) {
      await form.getByRole('button', { name: '确定' }).tap()
      await app.says('请选择处理')
      await form.getByRole('button', { name: new RegExp(`^${node}`) }).tap()
      const staff = app.page.getByRole('dialog', { name: picker, exact: true })
      await staff.getByPlaceholder('搜索...').fill('林晓彤')
      await staff.getByText('林晓彤', { exact: true }).last().tap()
      await staff.getByRole('button', { name: '确定' }).tap()
      await staff.waitFor({ state: 'detached' })
    }
    await button('确定').tap()
    await app.says('操作成功')

    // the next node is a task of its own
    await expect.poll(() => app.top('.review-btn').count()).toBe(0)
    await openTask('条款复核')
    await button('退回').tap()
    await remark().fill('付款方式要改')
    await button('确定').tap()
    await app.says('请选择退回节点')
    await dialog()
      .getByRole('button', { name: /^退回节点/ })
      .tap()
    await dialog().last().getByText('销售经理审批').tap()
    await button('确定').tap()
    await app.says('操作成功')
    await tab('审核流程').tap()
    await expect.poll(() => app.top('.flow-record').innerText()).toContain('付款方式要改')
  })

  it('takes letters about an invoice, which stand in the review from then on', async () => {
    const invoice = await app.hold('/crm/reviewHistory/makeInvoiceDetail')
    await openTask('开票审批')
    await button('上传催款函').tap()
    await app.page.getByRole('status').getByText('加载中').waitFor()
    await invoice.release()
    const form = app.page.getByRole('dialog', { name: '上传催款函' })
    await form.getByRole('button', { name: '确定' }).tap()
    await app.says('请上传附件')
    const upload = form.getByRole('button', { name: '上传附件' })
    await chooseFiles(upload, { '催款函.pdf': Buffer.from('请付款') })
    await app.says('上传成功')
    await form.getByRole('button', { name: '确定' }).tap()
    await app.says('操作成功')
    await expect.poll(() => app.top('.info-rows').filter({ hasText: '催款函' }).innerText()).toContain('(1)')
  })

  it('is answered by name, with a quote, and typed signs stay what they are', async () => {
    await openTask('样机借用')
    await tab('回复').tap()
    const text = app.page.getByRole('textbox', { name: '回复' })
    await text.fill('交期<b>5周 & 运费?')
    await button('提及同事').tap()
    await app.page.getByPlaceholder('搜索...').fill('陈志远')
    await dialog().getByText('陈志远').first().tap()
    await dialog().getByRole('button', { name: '确定' }).tap()
    await button('发送').dblclick()
    const reply = app.top('.reply')
    await expect.poll(() => reply.count()).toBe(1)
    expect(await reply.innerText()).toMatch(/@陈志远.* 交期<b>5周 & 运费\?/)

    await button('回复林晓彤').tap()
    const height = () => text.evaluate(({ clientHeight }) => clientHeight)
    const oneLine = await height()
    await text.fill('运费\n由谁\n承担？')
    expect(await height()).toBe(oneLine + 2 * 24)
    await text.fill('客户')
    expect(await height()).toBe(oneLine)
    // the Enter that ends a word in Chinese, as Safari tells it
    await text.dispatchEvent('keydown', { key: 'Enter', keyCode: 229 })
    await text.pressSequentially('承担')
    await text.press('Enter')
    await expect.poll(() => reply.count()).toBe(2)
    expect((await reply.allInnerTexts()).join()).toContain('客户承担')
    await expect.poll(() => app.top('.reply blockquote').innerText()).toContain('交期<b>5周 & 运费?')
  })

  it('tells why the replies to a ticket did not come, not that there are none', async () => {
    await app.server('disturb', { path: '/ticket/ticketEvent/list', reply: { msg: '回复暂时无法查看' } })
    await openTask('备件审批')
    await app.says('回复暂时无法查看')
    await tab('回复').tap()
    await app.top('.reply-panel').getByRole('button', { name: '重试' }).tap()
    await app.top('.reply-panel').getByText('暂无回复').waitFor()
  })

  it('shows a ticket with its parts, of which single ones are rejected', async () => {
    await openTask('备件审批')
    await expect.poll(() => app.top('.module-rows').innerText()).toContain('备件明细')
    const reject = app.top('.module-rows h3').getByRole('button', { name: '驳回' })
    await reject.tap()
    await app.says('请选择需要驳回的数据！')
    const rejectRow = async (index: number, reason: string) => {
      await app.top('.module-rows input').nth(index).tap()
      await reject.tap()
      await app.page.getByPlaceholder('请输入驳回原因').fill(reason)
      await dialog().getByRole('button', { name: '确定' }).tap()
      await expect.poll(() => dialog().count()).toBe(0)
    }
    const rowsAnew = await app.hold('/ticket/reviewHistory/ticketDetail')
    await rejectRow(0, '型号不对')
    await rejectRow(1, '数量不对')
    await rowsAnew.release()
    const sent = (await app.requests('/ticket/ticket/rejectModule')).map(({ body }) => JSON.parse(body))
    expect(sent.map(({ idList, reason }) => [idList.length, reason])).toEqual([
      [1, '型号不对'],
      [1, '数量不对'],
    ])

    // the box to reply takes the place of the decisions
    await tab('回复').tap()
    await expect.poll(() => app.top('.review-btn').count()).toBe(0)
    await app.page.getByRole('textbox', { name: '回复' }).fill('请补充型号')
    await button('发送').tap()
    await expect.poll(() => app.top('.reply').first().innerText()).toContain('请补充型号')
    await tab('工单内容').tap()
    await app.top('.review-btn').waitFor()
  })
})
