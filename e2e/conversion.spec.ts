/*
 * Turns a clue into a customer, with a contact and if wanted a deal, or links it to a customer
 * that exists already. Before each test a suitable clue is looked up on the server; the test then
 * reaches the form through the clue's own action. The checks look at the one request that carries
 * everything and at the records that came out of it. Uploads are held back to see how switching
 * between the parts of the form treats files that are still on their way.
 */
import { beforeEach, expect, it } from 'vitest'
import { chooseFiles, visit, type Visit } from './app'
import { onDetail } from './detail'
import { MANAGER, onForm, type OnForm } from './form'

interface Clue {
  id: string
  name: string
  status: number
  isAssign: number
  processBoostId: string
}
interface Row {
  id: string
  name: string
  customerId: string
}

let app: Visit
let on: OnForm
let clue: Clue
beforeEach(async () => {
  app = await visit(MANAGER)
  on = onForm(app)
  // The clue must be assigned, not yet a customer and without stages: one with stages does not
  // offer the action that opens the form. If there is none, the tests fail when they read its id.
  clue = (await on.records<Clue>('/crm/clue/page')).find(
    ({ status, isAssign, processBoostId }) => status !== 3 && isAssign === 1 && !processBoostId,
  )!
  return () => expect(app.problems).toEqual([])
})

async function openConversion() {
  await app.open(`/crm/pages/customerDetail/clueDetail?id=${clue.id}`)
  await onDetail(app).act('转客户')
  await on.screen.getByText('客户信息').waitFor()
}

it('turns a clue into a customer with its contact and a deal with products, in one request', async () => {
  await openConversion()
  await on.input('客户名称').fill('湖州临川机械有限公司')
  // The name alone is not enough: saving is refused until the company has been looked up.
  await on.button('保存').tap()
  await app.says('请先搜索客户名称！')
  await on.button('查询工商信息').tap()
  await on.button('输入客户').tap()
  await on.option('终端客户').tap()
  await on.field('客户等级').tap()
  await on.sheet().getByText('B级').tap()
  await on.field('审核人').tap()
  await on.sheet().getByText('方雨桐').tap()
  await on.sheet().getByRole('button', { name: '确定' }).tap()
  // the clue knows whom it is about
  expect(await on.input('姓名').inputValue()).not.toBe('')
  expect(await on.input('详细地址').inputValue()).toMatch(/\d+ 号$/)
  // the clue shows its number masked
  expect(await on.input('手机').inputValue()).toMatch(/^1\d{10}$/)

  // The deal brings required fields of its own, so the next save asks for its flow.
  await on.screen.getByRole('checkbox', { name: '同时创建商机' }).tap()
  await on.button('保存').tap()
  await app.says('请选择销售流程')
  await on.field('销售流程').tap()
  await on.sheet().getByText('标准销售流程').tap()
  await on.input('商机名称').fill('首条检测线')
  await on.button('添加产品').tap()
  await on.sheet().getByRole('radio').first().tap()
  await on.sheet().getByRole('button', { name: '确定' }).tap()
  await on.sheet().getByRole('checkbox').first().tap()
  await on.sheet().getByRole('button', { name: '确定' }).last().tap()
  // A thousands separator is refused rather than dropped.
  await on.input('单价').fill('1,200')
  await on.button('保存').tap()
  await app.says('[单价]格式不正确')
  await on.input('单价').fill('12.5')
  await on.button('增加').tap()
  // Nothing is cleared before the 3 is typed. The count must still be 3 at the end, so the digit
  // has to replace what stands there.
  await on.input('数量').tap()
  await app.page.keyboard.type('3')
  await on.button('保存').dblclick()
  await app.says('提交成功')

  const requests = await on.sent<{ opportunity: object }>('POST', '/crm/clue/transitionCustomer')
  // The double tap must not create a second customer.
  expect(requests).toHaveLength(1)
  // 12.5 is sent as 12 500 thousandths; three of them make 37 500.
  expect(requests[0]!.opportunity).toMatchObject({
    opportunityProductList: [{ unitPrice: 12_500, count: 3, totalPrice: 37_500 }],
  })
  const [customer] = await on.records<Row>('/crm/customer/page')
  expect(customer!.name).toBe('湖州临川机械有限公司')
  // Contact and deal both have to point at the new customer, whose id was not known when the
  // request was sent.
  expect((await on.records<Row>('/crm/contacts/page'))[0]!.customerId).toBe(customer!.id)
  expect((await on.records<Row>('/crm/opportunity/page'))[0]).toMatchObject({
    name: '首条检测线',
    customerId: customer!.id,
  })
  // back on the clue, which is closed
  await expect.poll(() => onDetail(app).actions()).not.toContain('转客户')
})

it('lets a file arrive while the form that it is for is left out, and does not wait for it', async () => {
  await openConversion()
  const upload = await app.hold('/system/files/accessory')
  await chooseFiles(on.button('上传附件').first(), { '厂区.png': Buffer.from('picture') })
  await upload.asked()
  await on.option('关联客户').tap()
  await on.screen.getByText('厂区.png').waitFor({ state: 'detached' })
  // The upload ends while its field is not on the screen. Back on the form, the file is there and
  // its progress bar goes away.
  await upload.release()
  await on.option('新建客户').tap()
  await on.screen.getByRole('button', { name: '删除厂区.png' }).waitFor()
  await on.screen.getByRole('progressbar').waitFor({ state: 'detached' })

  // This one is never released. Saving has to succeed all the same, because the part of the form
  // with the file is left out.
  const other = await app.hold('/system/files/accessory')
  await chooseFiles(on.button('上传附件').first(), { '车间.png': Buffer.from('picture') })
  await other.asked()
  await on.option('关联客户').tap()
  await on.option('关联联系人').tap()
  for (const name of ['选择客户', '选择联系人']) {
    await on.field(name).tap()
    await on.sheet().locator('.choice-row').first().tap()
  }
  await on.button('保存').tap()
  await app.says('提交成功')
})

it('links a customer that exists, with one of its own contacts', async () => {
  await openConversion()
  await on.option('关联客户').tap()
  await on.option('关联联系人').tap()
  await on.button('保存').tap()
  // The customer is asked for first.
  await app.says('请选择客户')
  await on.field('选择客户').tap()
  await on.sheet().locator('.choice-row').first().tap()
  await on.field('选择联系人').tap()
  await on.sheet().locator('.choice-row').first().tap()
  // nobody of another customer stays chosen
  await on.field('选择客户').tap()
  // A different customer than before, which has to empty the contact, so it is chosen again.
  await on.sheet().locator('.choice-row').nth(1).tap()
  await expect.poll(() => on.field('选择联系人').textContent()).toBe('请选择联系人')
  await on.field('选择联系人').tap()
  await on.sheet().locator('.choice-row').first().tap()
  await on.button('保存').tap()
  await app.says('提交成功')

  const [request] = await on.sent('POST', '/crm/clue/transitionCustomer')
  // With a linked customer, what the form for a new one would hold is sent as empty lists, and the
  // type of the deal as an empty text.
  expect(request).toMatchObject({
    toCustomerType: 'associate',
    toContactsType: 'associate',
    toOpportunityType: '',
    customer: { customerDetailList: [], contactsList: [] },
  })
  const contacts = await on.records<Row>('/crm/contacts/page')
  // Looks up the contact that was sent, to see that it belongs to the second customer and not to
  // the one chosen first.
  expect(contacts.find(({ id }) => id === request!.contactsId)!.customerId).toBe(request!.customerId)
})
