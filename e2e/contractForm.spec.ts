/*
 * Follows amounts and products from a quotation or a deal into a contract, and checks them in the
 * requests that are sent. Amounts are typed in whole units and sent in thousandths. In between,
 * requests for settings and products are held back, fail or come without their products, to show
 * when a save has to wait, when it is given up, and that an amount somebody typed or stored is not
 * replaced unnoticed.
 */
import type { Route } from 'playwright-core'
import { beforeEach, expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { MANAGER, onForm } from './form'

interface Row {
  id: string
  name: string
  generateNum?: string
}
/**
 * The content is unknown because it differs from field to field; whoever needs a number has to
 * convert it.
 */
interface Value {
  systemField: string
  defineFormContent: unknown
}

let app: Visit
beforeEach(async () => {
  app = await visit(MANAGER)
  // Runs after each test. A test that provokes complaints itself has to empty the list before it
  // ends.
  return () => expect(app.problems).toEqual([])
})

it('quotes products line by line; the contract takes them over, and plans its payments', async () => {
  const on = onForm(app)
  const [customer] = await on.records<Row>('/crm/customer/page')
  const query = new URLSearchParams({ customerId: customer!.id, customerName: customer!.name })
  await app.open(`/crm/pages/createCustomer/createQuotation?${query}`)
  await on.input('报价主题').fill('产线改造报价')
  await on.input('报价总额').fill('240')
  await on.field('有效期至').tap()
  await on.sheet().getByRole('button', { name: '确定' }).tap()
  await on.button('添加报价单明细').tap()
  await on.field('关联产品').tap()
  await on.sheet().getByRole('radio').first().tap()
  await on.sheet().getByRole('button', { name: '确定' }).tap()
  // the server works it out: whoever reads it first replaces it
  const price = await on.input('标准售价').inputValue()
  // The unit price starts as the standard price of the product and can then be overwritten.
  await expect.poll(() => on.input('单价').inputValue()).toBe(price)
  await on.input('单价').fill('120.5')
  await on.input('数量').fill('2')
  await on.button('提交').tap()
  await app.says('提交成功')
  const [quotation] = await on.sent<{ quotationParticularList: object[] }>('POST', '/crm/quotation')
  expect(quotation!.quotationParticularList).toHaveLength(1)

  await app.open(`/crm/pages/newContract/newContract?${query}`)
  await on.field('所属报价单').tap()
  // The quotation just made is expected first in the list; its number is the text by which the
  // sheet offers it.
  const [{ generateNum = '' } = {}] = await on.records<Row>('/crm/quotation/page')
  await on.sheet().getByText(generateNum).tap()
  await expect.poll(() => on.input('数量').inputValue()).toBe('2')
  // The total typed in the quotation wins: the lines would add up to 120.5 × 2 = 241.
  await expect.poll(() => on.input('订单金额').inputValue()).toBe('240')
  // chosen already, it changes nothing
  await on.input('订单金额').fill('230')
  await on.field('所属报价单').tap()
  await on.sheet().getByText(generateNum).tap()
  await on.input('订单名称').fill('产线改造')
  await on.field('签订日期').tap()
  await on.sheet().getByRole('button', { name: '确定' }).tap()
  await on.field('付款方式').tap()
  await on.sheet().locator('.choice-row').first().tap()
  await on.button('保存并新建回款计划').tap()
  await expect.poll(() => app.page.url()).toContain('/collection/batchAdd?contractId=')
  const [contract] = await on.sent<{ contractProductList: object[]; contractDetailList: object[] }>(
    'POST',
    '/crm/contract',
  )
  expect(contract!.contractDetailList).toContainEqual(
    expect.objectContaining({ systemField: 'money', defineFormContent: 230_000 }),
  )
  // 120.5 is sent as 120 500, and twice that makes 241 000. The total of the line stays
  // independent of the amount of the order, which is 230 000.
  expect(contract!.contractProductList).toMatchObject([{ unitPrice: 120_500, count: 2, totalPrice: 241_000 }])
})

it('has a new line of a quotation at once; its rules follow, and a save waits for them', async () => {
  const on = onForm(app)
  const [customer] = await on.records<Row>('/crm/customer/page')
  const query = new URLSearchParams({ customerId: customer!.id, customerName: customer!.name })
  const path = '/crm/quotationParticular/form'
  // The real form, but without its settings, so that the screen has to ask for them separately.
  // That second request is the one held below.
  const data = { ...(await on.ask<object>('get', path)), formSetVo: null }
  await app.server('disturb', { path, reply: { code: 200, success: 0, data } })
  await app.open(`/crm/pages/createCustomer/createQuotation?${query}`)
  await on.input('报价主题').fill('产线改造报价')
  await on.input('报价总额').fill('240')
  await on.field('有效期至').tap()
  await on.sheet().getByRole('button', { name: '确定' }).tap()
  const settings = await app.hold('/system/formSet/findNew')
  await on.button('添加报价单明细').tap()
  await on.button('添加报价单明细').tap()
  await settings.asked()
  // Both lines can be filled in while the settings are still on their way.
  for (const line of [0, 1]) {
    await on.field('关联产品').nth(line).tap()
    await on.sheet().getByRole('radio').first().tap()
    await on.sheet().getByRole('button', { name: '确定' }).tap()
    await on.input('数量').nth(line).fill('2')
  }
  await on.button('提交').tap()
  // Nothing may be sent yet. The save is not lost either: it goes out after the release, without
  // another tap.
  expect(await on.sent('POST', '/crm/quotation')).toEqual([])
  await settings.release()
  await app.says('提交成功')
})

it('saves no contract without the products of its opportunity, and loads them again', async () => {
  const on = onForm(app)
  const [deal] = await on.records<{ customerId: string; customerName: string }>('/crm/opportunity/page')
  const { customerId, customerName } = deal!
  await app.open(`/crm/pages/newContract/newContract?${new URLSearchParams({ customerId, customerName })}`)
  await on.input('订单名称').fill('产线改造')
  await on.input('订单金额').fill('100')
  await on.field('签订日期').tap()
  await on.sheet().getByRole('button', { name: '确定' }).tap()
  await on.field('付款方式').tap()
  await on.sheet().locator('.choice-row').first().tap()

  // Takes the resolve function out of the promise, so the test decides when the products fail. The
  // route handler waits for it and then aborts.
  let arrive = () => {}
  const arrival = new Promise<void>(resolve => (arrive = resolve))
  const failOnce = async (route: Route) => {
    await arrival
    await route.abort()
  }
  // Applies once, so loading the products a second time reaches the server.
  await app.page.route('**/opportunityProductList*', failOnce, { times: 1 })
  await on.field('所属商机').tap()
  await on.sheet().locator('.choice-row').first().tap()
  await on.button('提交').tap()
  expect(await on.sent('POST', '/crm/contract')).toEqual([])
  arrive()
  await app.says('产品加载失败，请重试')
  // The save that was waiting is dropped with the failed products, and the amount typed before is
  // untouched.
  expect(await on.sent('POST', '/crm/contract')).toEqual([])
  expect(await on.input('订单金额').inputValue()).toBe('100')
  // This tap loads the products again. They change the amount, so the save stops once more, and
  // the next tap confirms it.
  await on.button('提交').tap()
  // the deal has brought an amount that nobody has seen yet
  await app.says('金额已更新，请确认后再提交')
  expect(await on.sent('POST', '/crm/contract')).toEqual([])
  await on.button('提交').tap()
  await app.says('提交成功')
  const [contract] = await on.sent<{ contractProductList: object[] }>('POST', '/crm/contract')
  expect(contract!.contractProductList).not.toEqual([])
  // The aborted request may have left complaints. They are removed from the same array that the
  // hook looks at, so this has to come last.
  app.problems.splice(0)
})

it('opens a stored one as it was stored, also when it comes without its products', async () => {
  const on = onForm(app)
  const contracts = await on.records<Row & { opportunityId?: string }>('/crm/contract/page')
  // Needs a contract that belongs to an opportunity, since that is where products could be fetched
  // from anew.
  const { id } = contracts.find(({ opportunityId }) => opportunityId)!
  const path = `/crm/contract/form?contractId=${id}`
  const data = await on.ask<{ contract: { contractDetailVoList: Value[] } }>('get', path)
  const { contractDetailVoList } = data.contract
  await app.server('disturb', {
    path: '/crm/contract/form',
    reply: { code: 200, data: { ...data, contract: { ...data.contract, contractProductVoList: null } } },
  })
  await app.open(`/crm/pages/newContract/newContract?id=${id}`)
  await on.input('订单名称').waitFor()
  await on.button('提交').tap()
  await app.says('提交成功')
  const [sent] = await on.sent<{ contractDetailList: Value[] }>('PUT', '/crm/contract')
  // Read from the stored contract and from the request alike; Number makes a text and a number
  // comparable.
  const moneyOf = (values: Value[]) =>
    Number(values.find(({ systemField }) => systemField === 'money')!.defineFormContent)
  expect(moneyOf(sent!.contractDetailList)).toBe(moneyOf(contractDetailVoList))
  // The missing products go back as an empty list and not as null.
  expect(sent).toMatchObject({ contractProductList: [] })
})
