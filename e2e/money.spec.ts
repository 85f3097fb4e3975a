import { beforeEach, describe, expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { onDetail, type OnDetail } from './detail'
import { MANAGER, onForm, type OnForm } from './form'

const CONTRACT = '/crm/pages/contractDetail/contractDetail'

interface Contract {
  id: string
  customerId: string
  customerName: string
  contractName: string
  contractMoney: number
  status: number
}

let app: Visit
let on: OnDetail
let form: OnForm
/** One that is in force, and partly paid. */
let contract: Contract

beforeEach(async () => {
  app = await visit(MANAGER)
  on = onDetail(app)
  form = onForm(app)
  contract = (await form.records<Contract>('/crm/contract/page')).find(({ status }) => status === 2)!
})

const row = (text: string) => app.top('.link-row').filter({ hasText: text })
const figures = () => app.top('.detail-card dd').allInnerTexts()
const back = () => app.page.goBack()

async function openFinance() {
  await app.open(`${CONTRACT}?id=${contract.id}`)
  await on.tab('财务').tap()
  await app.page.getByText('展开').tap()
}

describe('a contract', () => {
  it.each<[string, object, string[]]>([
    ['under review', { status: 1 }, ['删除']],
    ['in force', { status: 2 }, ['跟进', '作废', '编辑', '绑定联系人', '删除']],
    ['that was voided', { status: 2, isCancelled: 1 }, ['跟进', '绑定联系人', '删除']],
    ['in its final version', { status: 4 }, ['跟进', '编辑', '绑定联系人', '删除']],
    ['that was deleted', { status: 2, isDeleted: 1 }, []],
  ])('%s offers what can be done', async (state, record, expected) => {
    const reply = { code: 200, success: 0, data: { id: '7', ...record } }
    await app.server('disturb', { path: '/crm/contract/7', times: 9, reply })
    await app.open(`${CONTRACT}?id=7`)
    await expect.poll(on.actions).toEqual(expected)
    await on.tab('财务').tap()
    const canAdd = expected.includes('编辑')
    expect(await on.button('回款计划').count()).toBe(canAdd ? 1 : 0)
    const hasAsked = async () => (await app.requests('/crm/contract/arrivalList')).length > 0
    await expect.poll(hasAsked).toBe(state !== 'under review')
  })

  it('shows its collections and plans to those who have no part in the finances', async () => {
    await app.server('user', { phone: MANAGER.phone, rights: ['crm', 'crm/contract'] })
    await app.open(`${CONTRACT}?id=${contract.id}`)
    await on.tab('财务').tap()
    await row('回款金额').first().waitFor()
    expect(await on.tab('发票').count()).toBe(0)
    expect(app.problems).toEqual([])
  })

  it('has a plan kept by a collection, for as long as that stands', async () => {
    await openFinance()
    await row('期数：2').tap()
    await expect.poll(async () => (await figures())[0]).toBe('未回款')

    await on.button('回款').tap()
    expect(await form.field('所属客户').isDisabled()).toBe(true)
    expect(await form.field('回款计划').innerText()).toBe('2')
    await form.input('回款金额').fill('0')
    await form.button('确认提交').tap()
    await app.says('请输入正确金额')
    await form.input('回款金额').fill('400.005')
    await form.button('确认提交').dblclick()
    await app.says('操作成功')
    const sent = await form.sent('POST', '/crm/arrival')
    expect(sent).toHaveLength(1)
    expect(sent[0]).toMatchObject({ money: 400_005, contractId: contract.id })
    await expect.poll(async () => (await figures())[0]).toBe('已回款')
    expect(await on.actions()).toEqual(['编辑', '删除'])

    await app.top('.card-row').filter({ hasText: '所属订单' }).getByRole('button').tap()
    await on.tab('财务').tap()
    await row('￥400.005').tap()
    await expect.poll(figures).toEqual(['2', '￥400.005'])
    const read = async () => (await app.requests('/crm/arrival/*', 'GET')).length
    const before = await read()
    await on.act('删除')
    await on.answer('确认删除？', '确定').tap()
    await app.says('删除成功')
    await on.tab('财务').waitFor()
    await expect.poll(() => row('￥400.005').count()).toBe(0)
    // it closes as it was: nobody asks for what has gone
    expect(await read()).toBe(before)
    await back()
    await expect.poll(async () => (await figures())[0]).toBe('未回款')
    expect(app.problems).toEqual([])
  })
})

it('plans no payments for a contract that was voided just now', async () => {
  await app.open(`${CONTRACT}?id=${contract.id}`)
  await on.tab('财务').tap()
  const reading = await app.hold(`/crm/contract/${contract.id}`)
  await on.act('作废')
  await on.answer('确认作废', '确定').tap()
  await app.says('作废成功')
  await on.button('回款计划').tap()
  await reading.release()
  await expect.poll(() => on.button('回款计划').count()).toBe(0)
  expect(app.page.url()).toContain(CONTRACT)
})

it('collects the money of a plan once, also before the plan has been read again', async () => {
  interface Plan {
    id: string
    contractId?: string
    isArrival?: number
  }
  const plans = await form.records<Plan>('/crm/arrivalPlan/page')
  const { id } = plans.find(({ contractId, isArrival }) => contractId && isArrival !== 1)!
  await app.open(`/crm/pages/collection/planDetail?id=${id}`)
  await on.button('回款').tap()
  await form.input('回款金额').fill('400')
  // read for the return, and for the change
  const reading = await app.hold(`/crm/arrivalPlan/${id}`, { times: 2 })
  await form.button('确认提交').tap()
  await app.says('操作成功')
  await app.top('.detail-card').waitFor()
  await on.button('回款').tap()
  await reading.release()
  await expect.poll(on.actions).toEqual(['编辑', '删除'])
  expect(app.page.url()).toContain('planDetail')
})

it.each(['editCollection', 'editPlan'])(
  '%s keeps the time of a payment whose remark is mended',
  async screen => {
    const path = screen === 'editPlan' ? '/crm/arrivalPlan' : '/crm/arrival'
    const payment = {
      id: '7',
      customerId: '1',
      customerName: '青屿',
      contractId: '2',
      contractName: '年度订单',
    }
    const data = { ...payment, money: 5000, arrivalTime: '2026-03-05 16:03:32' }
    await app.server('disturb', { path: `${path}/7`, reply: { code: 200, success: 0, data } })
    await app.open(`/crm/pages/collection/${screen}?id=7`)
    await form.input('备注').fill('已核对')
    expect(await form.field(screen === 'editPlan' ? '计划回款日期' : '回款日期').innerText()).toBe(
      '2026-03-05',
    )
    await app.server('disturb', { path, method: 'PUT', reply: { code: 200, success: 0 } })
    await form.button('确认提交').tap()
    await app.says('操作成功')
    expect(await form.sent('PUT', path)).toMatchObject([{ remark: '已核对', arrivalTime: data.arrivalTime }])
    expect(app.problems).toEqual([])
  },
)

it('a collection of another customer settles no plan of the first one', async () => {
  const { customerId, customerName, id: contractId, contractName } = contract
  const opener = new URLSearchParams({ customerId, customerName, contractId, contractName })
  await app.open(`/crm/pages/collection/editCollection?${opener}`)
  await form.field('回款计划').tap()
  await form.sheet().getByText('3', { exact: true }).tap()
  await expect.poll(() => form.field('回款计划').innerText()).toBe('3')

  await form.field('所属客户').tap()
  await form.sheet().locator('.choice-row').filter({ hasNotText: customerName }).first().tap()
  expect(await form.field('回款计划').innerText()).toBe('选择回款计划')
  expect(await form.field('关联订单').innerText()).toBe('请选择订单')
})

describe('the amount of a contract', () => {
  const list = () => app.top('.form-section').filter({ hasText: /^回款计划 \d/ })
  const amounts = () =>
    list()
      .getByRole('textbox', { name: /^订单金额/ })
      .evaluateAll(inputs => inputs.map(input => Number((input as HTMLInputElement).value)))

  it('is divided by a cycle, so that the parts add up, and planned at once', async () => {
    await app.open(`/crm/pages/collection/batchAdd?contractId=${contract.id}&contractType=1`)
    await form.button('确认提交').tap()
    await app.says('请生成批量添加数据')
    await form.button('批量生成').tap()
    await app.says('请填写计划回款日期')
    await form.screen.getByText('选择计划回款日期').tap()
    await form.sheet().getByRole('button', { name: '确定' }).tap()
    await form.screen.getByRole('textbox', { name: '间隔时间' }).fill('1')
    await form.screen.getByRole('textbox', { name: '计划回款条数' }).fill('7期')
    await form.button('批量生成').tap()
    await expect.poll(() => list().count()).toBe(7)
    const cents = (await amounts()).map(amount => Math.round(amount * 100))
    expect(cents.reduce((sum, amount) => sum + amount, 0)).toBe(contract.contractMoney / 10)
    expect(Math.max(...cents) - Math.min(...cents)).toBeLessThan(2)

    await list().first().getByRole('button', { name: '删除' }).tap()
    await list()
      .first()
      .getByRole('button', { name: /^回款方式/ })
      .tap()
    await form.sheet().getByText('支付宝').tap()
    await form.button('新增一条').tap()
    await form.button('确认提交').tap()
    await app.says('请填写计划回款日期')
    await list().last().getByRole('button', { name: '删除' }).tap()
    await form.button('确认提交').dblclick()
    await app.says('操作成功')
    const batches = await form.sent<object[]>('POST', '/crm/arrivalPlan/saveBatch')
    expect(batches).toHaveLength(1)
    expect(batches[0]).toMatchObject(
      [1, 2, 3, 4, 5, 6].map(index => ({ index, contractId: contract.id, companyInvoiceName: '' })),
    )
    expect(batches[0]![0]).toMatchObject({ arrivalWay: 'alipay', arrivalWayName: '支付宝' })
    expect(app.problems).toEqual([])
  })

  it('is divided among days in their order, whatever the order of the taps', async () => {
    await app.open('/crm/pages/collection/batchAdd')
    await form.button('批量生成').tap()
    await app.says('请选择所属客户')

    await app.open(`/crm/pages/collection/batchAdd?contractId=${contract.id}&contractType=1`)
    await form.option('自定义日期').tap()
    await form.screen.getByText('选择日期（多选）').tap()
    const day = (number: number) =>
      form
        .sheet()
        .locator('.van-calendar__day')
        .filter({ hasText: new RegExp(`^${number}$`) })
    for (const number of [17, 5, 11, 5]) await day(number).tap()
    await back()
    await form.button('批量生成').tap()
    await expect.poll(() => list().count()).toBe(2)
    const days = await list()
      .getByRole('button', { name: /^计划回款日期/ })
      .allInnerTexts()
    expect(days.map(text => text.slice(-2))).toEqual(['11', '17'])
  })
})

it('an invoice is marked as written, with its date', async () => {
  const [invoice] = await form.ask<{ id: string; makeStatus: number }[]>(
    'get',
    `/crm/contract/invoiceList?contractId=${contract.id}`,
  )
  await form.ask('put', '/crm/makeInvoice', { id: invoice!.id, makeStatus: 1 })
  await app.server('disturb', { path: '/crm/makeInvoice/make', reply: { msg: '发票号码重复' } })
  await openFinance()
  await on.tab('发票').tap()
  await row('开票金额').first().tap()
  await on.act('标记为已开票')
  const sheet = on.sheet('邮寄信息')
  const confirm = sheet.getByRole('button', { name: '确定' })
  await confirm.tap()
  await app.says('请选择开票日期')
  await sheet.getByRole('textbox', { name: '发票号码' }).fill('00412')
  await sheet.getByRole('button', { name: /^实际开票日期/ }).tap()
  await on.sheet('实际开票日期').getByRole('button', { name: '确定' }).tap()
  await confirm.tap()
  await app.says('发票号码重复')
  await confirm.tap()
  await app.says('操作成功')
  await expect.poll(() => on.title().innerText()).toContain('已开票')
  await on.tab('全部旅程').tap()
  await on.button('修改记录').tap()
  await app.top('.event').filter({ hasText: '开票状态' }).waitFor()
  expect((await on.sent('/crm/makeInvoice/make')).at(-1)).toMatchObject({ makeNum: '00412' })
  expect(app.problems).toEqual([])
})

it('money that came in is bound to whose it is, and freed again', async () => {
  const [receipt] = await form.records<{ id: string }>('/crm/arrival/isNotBoundPage')
  await app.open(`/crm/pages/receiptDetail/receiptDetail?id=${receipt!.id}`)
  await on.button('绑定').tap()
  await form.field('所属终版订单').tap()
  await app.says('请选择客户')
  await form.field('所属客户').tap()
  await form.sheet().getByRole('searchbox').fill(contract.customerName)
  await form.sheet().getByRole('searchbox').press('Enter')
  await form.sheet().getByRole('button', { name: contract.customerName }).tap()
  await form.field('所属终版订单').tap()
  await form.sheet().getByText(contract.contractName).tap()
  await form.button('确定').dblclick()
  await app.says('绑定成功')
  await expect.poll(() => on.title().innerText()).toContain('已绑定')
  await app.top('.card-row').filter({ hasText: contract.contractName }).waitFor()

  await on.act('解绑')
  await on.answer('确认解绑该到账信息？', '确定').tap()
  await app.says('解绑成功')
  await expect.poll(() => on.title().innerText()).toContain('未绑定')
  expect(app.problems).toEqual([])
})

it('a deal goes on from a won opportunity to a contract, its plans, a payment and an invoice', async () => {
  interface Opportunity {
    id: string
    name: string
    processName: string
    userName: string
  }
  const won = (await form.records<Opportunity>('/crm/opportunity/page')).find(
    ({ processName, userName }) => processName === '赢单' && userName === '林晓彤',
  )!
  await app.open(`/crm/pages/customerDetail/opportunityDetail?id=${won.id}`)
  await on.tab('产品').waitFor()
  await on.tab('订单').tap()
  await on.button('新建').tap()
  await form.input('订单名称').fill('二期扩产订单')
  await form.input('订单金额').fill('100.01')
  await form.field('签订日期').tap()
  await form.sheet().getByRole('button', { name: '确定' }).tap()
  await form.field('付款方式').tap()
  await form.sheet().getByText('货到付款').tap()
  await form.button('保存并新建回款计划').tap()

  await expect.poll(() => form.field('关联订单').innerText()).toBe('二期扩产订单')
  await form.screen.getByText('选择计划回款日期').tap()
  await form.sheet().getByRole('button', { name: '确定' }).tap()
  await form.screen.getByRole('textbox', { name: '间隔时间' }).fill('1')
  await form.screen.getByRole('textbox', { name: '计划回款条数' }).fill('2')
  await form.button('批量生成').tap()
  await form.screen.getByText('计划回款金额总计：￥100.01').waitFor()
  await form.button('确认提交').tap()

  await row('二期扩产订单').tap()
  await on.tab('财务').tap()
  await app.page.getByText('展开').tap()
  await expect
    .poll(() => row('期数').allInnerTexts())
    .toEqual([expect.stringContaining('￥50.01'), expect.stringContaining('￥50')])
  await row('期数：2').tap()
  await on.button('回款').tap()
  await form.button('确认提交').tap()
  await expect.poll(async () => (await figures())[0]).toBe('已回款')
  await back()
  await row('回款金额：￥50.01').first().waitFor()

  await on.tab('发票').tap()
  await on.button('发票').tap()
  await form.field('开票审核人').tap()
  await form.sheet().getByText('方雨桐').tap()
  await form.sheet().getByRole('button', { name: '确定' }).tap()
  await form.input('开票金额').fill('100.01')
  await form.button('确认提交').tap()
  await row('开票金额：￥100.01').tap()
  await app.top('.card-row').filter({ hasText: '所属订单' }).getByRole('button').tap()
  await app.top('.card-row').filter({ hasText: '所属商机' }).getByRole('button').tap()
  await expect.poll(() => on.title().innerText()).toContain(won.name)
  expect(app.problems).toEqual([])
})
