/*
 * Drives one sales deal through its form from creation to a later edit, checking both what the
 * browser sends and what the server keeps. The form is first opened with a customer in its
 * address, so a deal is created with one contact and two products. It is then reopened by the id
 * of the record just stored, one product is removed and the change is saved. The second half
 * depends on the record made by the first.
 */
import { expect, it } from 'vitest'
import { visit } from './app'
import { MANAGER, onForm } from './form'

const FORM = '/crm/pages/createCustomer/createOpportunity'

interface Deal {
  id: string
  name: string
}
interface Sent {
  contactsIdList: string[]
  opportunityProductList: object[]
}

it('brings its products along, and keeps its contacts when it is mended', async () => {
  const app = await visit(MANAGER)
  const on = onForm(app)
  const [customer] = await on.records<Deal>('/crm/customer/page')
  await app.open(`${FORM}?${new URLSearchParams({ customerId: customer!.id, customerName: customer!.name })}`)
  await on.field('联系人').tap()
  await on.sheet().locator('.choice-row').first().tap()
  await on.sheet().getByText('确定').tap()
  await on.field('销售流程').tap()
  await on.sheet().getByText('大客户流程').tap()
  await on.input('商机名称').fill('二期扩产')
  await on.input('预算金额').fill('500000')

  await on.button('添加产品').tap()
  await on.sheet().getByRole('radio').first().tap()
  await on.sheet().getByRole('button', { name: '确定' }).tap()
  const product = on.sheet().getByRole('checkbox')
  await product.first().tap()
  await product.nth(1).tap()
  await on.sheet().getByRole('button', { name: '确定' }).last().tap()
  await on.input('单价').first().fill('0.1')
  await on.input('数量').first().fill('3')
  // A quantity of 0 makes the first submit stop with a message and put 1 in its place. Nothing is
  // posted until the second submit, which therefore sends a count of 1 for this product.
  await on.input('数量').last().fill('0')
  await on.button('提交').tap()
  await app.says('产品数量不能小于1，已重置')
  expect(await on.sent('POST', '/crm/opportunity')).toEqual([])
  await on.button('提交').tap()
  await app.says('提交成功')
  const [created] = await on.sent<Sent>('POST', '/crm/opportunity')
  expect(created!.contactsIdList).toHaveLength(1)
  // The price typed as 0.1 is sent as 100, and three of them as 300. The match is exact, so a
  // floating-point remainder, as in 0.1 * 3, would fail here.
  expect(created!.opportunityProductList).toMatchObject([
    { unitPrice: 100, count: 3, totalPrice: 300 },
    { count: 1 },
  ])

  const [deal] = await on.records<Deal>('/crm/opportunity/page')
  expect(deal!.name).toBe('二期扩产')
  await app.open(`${FORM}?id=${deal!.id}`)
  await expect.poll(() => on.input('单价').first().inputValue()).toBe('0.1')
  await on.screen.getByRole('button', { name: /^删除/ }).last().tap()
  await on.button('提交').tap()
  await app.says('提交成功')
  const [changed] = await on.sent<Sent>('PUT', '/crm/opportunity')
  expect(changed!.opportunityProductList).toHaveLength(1)
  // The server is asked for the contacts, because the body of the PUT alone would not show whether
  // the stored link survived.
  const contacts = await on.ask<Deal[]>('get', `/crm/opportunity/contactsList?opportunityId=${deal!.id}`)
  expect(contacts).toHaveLength(1)
  expect(app.problems).toEqual([])
})
