import { beforeEach, expect, it } from 'vitest'
import { loseAnswer, visit, type Visit } from './app'
import { MANAGER, onForm, type OnForm } from './form'

const FORM = '/crm/pages/newInvoice/newInvoice'

interface Invoice {
  id: string
  money: number
  customerId: string
  customerName: string
  contractId: string
  contractName: string
}

let app: Visit
let on: OnForm
beforeEach(async () => {
  app = await visit(MANAGER)
  on = onForm(app)
  return () => expect(app.problems).toEqual([])
})

const leftOf = ({ contractId }: Invoice) =>
  on.ask<number>('get', `/crm/makeInvoice/canMakeMoney?contractId=${contractId}`)

async function nameReviewer() {
  await on.field('开票审核人').tap()
  await on.sheet().getByText('方雨桐').tap()
  await on.sheet().getByRole('button', { name: '确定' }).tap()
}

it('asks for what a contract has left, and no more', async () => {
  const invoices = await on.records<Invoice>('/crm/makeInvoice/page')
  const lefts = await Promise.all(invoices.map(leftOf))
  const index = lefts.findIndex(left => left > 0)
  const { customerId, customerName, contractId, contractName } = invoices[index]!
  const left = lefts[index]! / 1000

  const opener = new URLSearchParams({ type: '2', customerId, customerName, contractId, contractName })
  const remainder = await app.hold('/crm/makeInvoice/canMakeMoney')
  await app.open(`${FORM}?${opener}`)
  expect(await on.field('所属客户').isDisabled()).toBe(true)
  // the only ones that the customer has
  await expect.poll(() => on.input('抬头').inputValue()).toBe(customerName)
  await expect.poll(() => on.input('收件人邮箱').inputValue()).toBe('invoice@example.com')

  await on.button('确认提交').tap()
  await app.says('请选择开票审核用户')
  const marked = on.screen.locator('.form-row--wrong').filter({ hasText: '开票审核人' })
  await marked.waitFor()
  await nameReviewer()
  await marked.waitFor({ state: 'detached' })
  await on.input('开票金额').fill(String(left + 0.01))
  await on.button('确认提交').tap()
  // nothing is known of what is left before
  await remainder.release()
  await app.says(`开票金额超出，剩余开票金额：${left}`)
  await on.input('开票金额').fill(String(left))
  await on.field('开票项目').tap()
  await on.sheet().getByText('服务费').tap()
  await on.button('确认提交').dblclick()
  await app.says('操作成功')

  const requests = await on.sent('POST', '/crm/makeInvoice')
  expect(requests).toHaveLength(1)
  expect(requests[0]).toMatchObject({
    contractId,
    money: left * 1000,
    makeItem: 'service',
    makeTime: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
    invoice: { invoiceRise: customerName },
    flowTaskIn: { invoice_approve: expect.any(String) },
  })
  expect(await leftOf(invoices[index]!)).toBe(0)
})

it('asks for all that is left once, also where the answer to it was lost', async () => {
  const invoices = await on.records<Invoice>('/crm/makeInvoice/page')
  const lefts = await Promise.all(invoices.map(leftOf))
  const index = lefts.findIndex(left => left > 0)
  const { customerId, customerName, contractId, contractName } = invoices[index]!
  await app.open(`${FORM}?${new URLSearchParams({ customerId, customerName })}`)
  await on.input('开票金额').fill(String(lefts[index]! / 1000))
  await on.field('关联订单').tap()
  const order = on.sheet().getByRole('button', { name: contractName })
  await order.waitFor()
  expect(await on.screen.getByText('开票金额超出').count()).toBe(0)
  const asked = async () => (await app.requests('/crm/makeInvoice/canMakeMoney')).length
  const before = await asked()
  await order.tap()
  await expect.poll(asked).toBe(before + 1)
  await nameReviewer()

  await app.page.route('**/crm/makeInvoice', loseAnswer, { times: 1 })
  const remainder = await app.hold(`/crm/makeInvoice/canMakeMoney`)
  await on.button('确认提交').tap()
  await app.page.getByRole('button', { name: '我知道了' }).tap()
  await remainder.asked()
  await on.button('确认提交').tap()
  await remainder.release()
  await app.says('开票金额超出，剩余开票金额：0')
  expect(await on.sent('POST', '/crm/makeInvoice')).toHaveLength(1)
  expect(await leftOf({ ...invoices[index]!, contractId })).toBe(0)
  app.problems.splice(0)
})

it('sends back what was stored, and nothing that was never chosen', async () => {
  const [invoice] = await on.records<Invoice>('/crm/makeInvoice/page')
  const { customerId, customerName, contractId, contractName, money } = invoice!
  const makeInvoice = {
    ...{ id: '7', customerId, customerName, contractId, contractName, money },
    makeTime: '2026-03-05 16:03:32',
    uploadFileList: [{ id: '31', name: '开票资料.pdf', size: 2048 }],
  }
  const reply = { code: 200, success: 0, data: { makeInvoice } }
  await app.server('disturb', { path: '/crm/makeInvoice/form', reply })
  await app.open(`${FORM}?id=7`)
  await on.screen.getByText('开票资料.pdf').waitFor()
  await on.input('备注').fill('已核对')

  await on.input('开票金额').fill('0')
  await on.button('确认提交').tap()
  await on.screen.getByText('请输入正确金额').waitFor()
  expect(await app.page.getByRole('alert').count()).toBe(0)
  await on.input('开票金额').fill('1')
  // told until it is known what is left
  await on.screen.getByText('开票金额超出').waitFor({ state: 'detached' })
  await app.server('disturb', { path: '/crm/makeInvoice', method: 'PUT', reply: { code: 200, success: 0 } })
  await on.button('确认提交').tap()
  await app.says('操作成功')
  const [sent] = await on.sent('PUT', '/crm/makeInvoice')
  expect(sent).toMatchObject({ remark: '已核对', makeTime: makeInvoice.makeTime, uploadFileId: ['31'] })
  expect(Object.keys(sent!)).not.toContain('makeItem')
})

it('keeps its own amount free while it is mended, but for its own contract alone', async () => {
  const invoices = await on.records<Invoice>('/crm/makeInvoice/page')
  const invoice = invoices[0]!
  const most = ((await leftOf(invoice)) + invoice.money) / 1000
  await app.open(`${FORM}?id=${invoice.id}`)
  await expect.poll(() => on.input('开票金额').inputValue()).toBe(String(invoice.money / 1000))
  expect(await on.field('关联订单').textContent()).toContain(invoice.contractName)
  await on.input('开票金额').fill(String(most + 1))
  await on.button('确认提交').tap()
  await on.screen.getByText(`剩余开票金额：${most}`, { exact: false }).waitFor()
})

it('offers the order that it was made for, though its list lacks it, to its own customer alone', async () => {
  const [invoice] = await on.records<Invoice>('/crm/makeInvoice/page')
  const reply = { code: 200, success: 0, data: [{ id: '9', contractName: '二期订单' }] }
  await app.server('disturb', { path: '/crm/contract/formList', reply, times: 2 })
  await app.open(`${FORM}?id=${invoice!.id}`)
  const order = (name: string) => on.sheet().getByRole('button', { name })
  for (const name of ['二期订单', invoice!.contractName, '二期订单']) {
    await on.field('关联订单').tap()
    await order(name).tap()
    await expect.poll(() => on.field('关联订单').textContent()).toContain(name)
  }

  await on.field('所属客户').tap()
  await on.sheet().locator('.choice-row').last().tap()
  await expect.poll(() => on.field('关联订单').textContent()).toContain('请选择订单')
  await on.field('关联订单').tap()
  await order('二期订单').waitFor()
  expect(await order(invoice!.contractName).count()).toBe(0)
})
