/*
 * Drives the customer form in a browser, from typed fields to the request bodies that leave the
 * page. The hook gives each test a new `app`, and the helpers read that shared variable when they
 * are called, so a test may replace it by signing in as somebody else. Fields are sought on the
 * top screen, panels on the whole page. Where a test needs existing data it asks the server
 * directly, beside the page.
 */
import { beforeEach, describe, expect, inject, it } from 'vitest'
import { visit, type Visit } from './app'

const MANAGER = { phone: '13800000001', company: '青屿自动化' }
const LIST = '/crm/pages/crmList/customer'
const FORM = '/crm/pages/createCustomer/createCustomer'
const CONTACT = '/crm/pages/newContact/newContact'

interface Customer {
  id: string
  name: string
  status: number
  informationCompletion: number
}
interface Value {
  systemField: string
  defineFormContent: unknown
}

let app: Visit
beforeEach(async () => {
  app = await visit(MANAGER)
  // Vitest runs the returned function after the test. It reads `app` only then, so a test that has
  // replaced the visit is judged by its new one.
  return () => expect(app.problems).toEqual([])
})

const screen = () => app.top('.screen__scroller')
/**
 * Matches the start of the accessible name, so whatever follows the label does no harm. The text
 * goes into the pattern unescaped: a bracket or a dot in it would act as an operator.
 */
const input = (name: string) => screen().getByRole('textbox', { name: new RegExp(`^${name}`) })
const field = (name: string) => screen().getByRole('button', { name: new RegExp(`^${name}`) })
/**
 * Exact, because 保存 is also the beginning of 保存并新建联系人.
 */
const button = (name: string) => screen().getByRole('button', { name, exact: true })
const option = (name: string) => screen().getByRole('radio', { name, exact: true })
const sheet = () => app.page.getByRole('dialog')
/**
 * Polls, since the route may change after the tap has returned, and drops the query:
 * `#/a/b?pageType=customer` counts as `/a/b`.
 */
const isAt = (route: string) =>
  expect.poll(() => new URL(app.page.url()).hash.split('?')[0]).toBe(`#${route}`)

const sent = async <Body = Record<string, unknown>>(method: string, path: string): Promise<Body[]> =>
  (await app.requests(path, method)).map(({ body }) => JSON.parse(body))
/**
 * Keys the values by field, so that expectations need not know their order. Of two values for one
 * field the last would win.
 */
const valuesOf = ({ customerDetailList }: Record<string, unknown>) =>
  Object.fromEntries(
    (customerDetailList as Value[]).map(value => [value.systemField, value.defineFormContent]),
  )

/**
 * Signs in as the manager whoever `app` belongs to, and sees no more than the first 100 records.
 */
async function records(path: string): Promise<Customer[]> {
  const reply = await app.page.request.post(`${inject('appUrl')}api${path}?current=1&size=100`, {
    headers: { Authorization: await app.server<string>('signIn', MANAGER) },
    data: {},
  })
  return (await reply.json()).data.records
}

async function openForm() {
  await app.open(`${LIST}?pageType=customer`)
  await button('新建').tap()
  await input('客户名称').waitFor()
}

/**
 * Needs an open form. The query comes first, then 输入客户 goes on with the typed name instead of a
 * company from the registry.
 */
async function fillIn(name: string) {
  await input('客户名称').fill(name)
  await button('查询工商信息').tap()
  await button('输入客户').tap()
  await option('终端客户').tap()
  await field('客户等级').tap()
  await sheet().getByText('B级').tap()
  await field('审核人').tap()
  await sheet().getByText('方雨桐').tap()
  await sheet().getByRole('button', { name: '确定' }).tap()
}

describe('a new customer', () => {
  it('is found in the registry, sent once however often its button is tapped, and tops the list', async () => {
    await openForm()
    await input('客户名称').fill('远帆')
    // Saves too early on purpose. Each refusal names the next gap, so the steps follow the order
    // of the form's checks: query, customer type, approver.
    await button('保存').tap()
    await app.says('请先搜索客户名称！')
    await button('查询工商信息').tap()
    await button('宁波远帆食品有限公司').tap()
    // The trailing blank must be gone from both values that are sent, `secondName` and the joined
    // `name`.
    await input('厂区').fill('二厂 ')
    await button('保存').tap()
    await app.says('[客户类型]不能为空')
    await option('终端客户').tap()
    await field('客户等级').tap()
    await sheet().getByText('B级').tap()
    await button('保存').tap()
    await app.says('【客户审核】请选择处理用户')
    await field('审核人').tap()
    await sheet().getByText('方雨桐').tap()
    await sheet().getByRole('button', { name: '确定' }).tap()

    await button('保存').dblclick()
    await app.says('添加成功')
    await isAt(LIST)
    await expect.poll(() => app.top('.record-card').first().innerText()).toContain('宁波远帆食品有限公司二厂')
    // Counted only after the list is reached, when the second of the two taps has had its chance
    // to send.
    const saves = await sent('POST', '/crm/customer')
    expect(saves).toHaveLength(1)
    expect(saves[0]).toMatchObject({ entryMode: 'tyc', isTyc: true })
    expect(valuesOf(saves[0]!)).toMatchObject({ name: '宁波远帆食品有限公司二厂', secondName: '二厂' })
  })

  it('keeps what was typed when its name is taken, or the line is lost', async () => {
    const [taken] = await records('/crm/customer/page')
    await openForm()
    await fillIn(taken!.name)
    await input('备注').fill('展会上认识')
    await button('保存').tap()
    await app.says('已存在')
    expect(await input('备注').inputValue()).toBe('展会上认识')

    // Another name makes the earlier query void, so saving is refused until the registry is asked
    // again.
    await input('客户名称').fill(`${taken!.name}分公司`)
    await button('保存').tap()
    await app.says('请先搜索客户名称！')
    await button('查询工商信息').tap()
    await button('输入客户').tap()
    // Aborts one request only; the same tap repeated below gets through to the server.
    await app.page.route('**/crm/customer', request => request.abort(), { times: 1 })
    await button('保存').tap()
    await app.page.getByText('内容可能已经提交').waitFor()
    await app.page.getByText('我知道了').tap()
    await button('保存').tap()
    await app.says('添加成功')
    // Emptied in place, because the cleanup would fail on whatever was noted during the provoked
    // failures.
    app.problems.splice(0)
  })

  it('is followed by its contact, from where the way back leads past the finished form', async () => {
    await openForm()
    await fillIn('湖州临川机械有限公司')
    await button('保存并新建联系人').tap()
    await isAt(CONTACT)
    expect(await field('所属客户').textContent()).toBe('湖州临川机械有限公司')
    await app.page.goBack()
    // One step back from the contact reaches the list, so the saved form no longer stands in the
    // history.
    await isAt(LIST)
    await expect.poll(() => app.top('.record-card').first().innerText()).toContain('湖州临川机械有限公司')
  })
})

it('goes to the pool when it is created there', async () => {
  await app.open(`${LIST}?pageType=customerPool`)
  await button('新建').tap()
  await fillIn('湖州临川机械有限公司')
  await button('保存').tap()
  await isAt(LIST)
  await expect.poll(() => app.top('.record-card').first().innerText()).toContain('湖州临川机械')
})

describe('a customer of an agent', () => {
  beforeEach(async () => {
    const [agent] = await records('/crm/agent/page')
    await app.open(`${FORM}?agentId=${agent!.id}&agentName=${agent!.name}`)
    await input('客户名称').waitFor()
  })

  it('starts from what is known of the agent, and keeps what was entered while others are linked', async () => {
    expect(await input('公司电话').inputValue()).toMatch(/^1\d{10}$/)
    expect(await button('保存并新建联系人').count()).toBe(0)
    await input('备注').fill('代理商推荐')

    await option('关联客户').tap()
    await button('保存').tap()
    await app.says('请选择关联客户')
    await field('选择客户').tap()
    const rows = sheet().getByRole('checkbox')
    await rows.nth(0).tap()
    await rows.nth(1).tap()
    await sheet().getByRole('button', { name: '确定' }).tap()
    await option('新建客户').tap()
    // Linking and creating are two faces of one form; the remark has to survive the change between
    // them.
    expect(await input('备注').inputValue()).toBe('代理商推荐')

    await option('关联客户').tap()
    // The mark between two names shows that both ticked customers are still chosen.
    expect(await field('选择客户').textContent()).toContain('、')
    await button('保存').dblclick()
    await app.says('提交成功')
    const links = await sent('POST', '/crm/agent/bindCustomer')
    // An array in `toMatchObject` must match in length too, so a second request from the double
    // tap would fail here.
    expect(links).toMatchObject([{ customerIdList: [expect.any(String), expect.any(String)] }])
  })

  it('is saved as theirs', async () => {
    await fillIn('湖州临川机械有限公司')
    await button('保存').tap()
    await app.says('添加成功')
    expect(await sent('POST', '/crm/customer')).toMatchObject([
      { channel: 'agent', agentId: expect.any(String) },
    ])
  })
})

it('says of a customer that is saved unchanged as much as before', async () => {
  const customers = await records('/crm/customer/page')
  // Keeps one customer per level of completion. With levels 40, 60, 40 the keys are 40, 60, and 40
  // holds the third customer's id. Keys and values run in the same order, which the last
  // comparison relies on.
  const levels = new Map(customers.map(customer => [customer.informationCompletion, customer.id]))
  // With a single level, a form that sent a constant would pass unnoticed.
  expect(levels.size).toBeGreaterThan(1)
  for (const id of levels.values()) {
    await app.open(`${FORM}?id=${id}`)
    await input('客户名称').waitFor()
    await button('保存').tap()
    await app.says('提交成功')
  }
  const saved = await sent<Customer>('PUT', '/crm/customer')
  expect(saved.map(({ informationCompletion }) => informationCompletion)).toEqual([...levels.keys()])
})

it('mends the own rejected customer, whose approver may be named late', async () => {
  app = await visit({ phone: '13800000002' })
  const rejected = (await records('/crm/customer/page')).find(({ status }) => status === 3)!
  // Has to be held before the form opens, so that the form is filled in while the colleagues are
  // still on their way.
  const colleagues = await app.hold('/system/user/formList')
  await app.open(`${FORM}?id=${rejected.id}`)
  expect(await input('客户名称').inputValue()).toBe(rejected.name)
  // Changed and put back: the first save must still count as found in the registry, without a new
  // query.
  await input('客户名称').fill(`${rejected.name}。`)
  await input('客户名称').fill(rejected.name)
  await input('厂区').fill('三厂')
  await input('备注').fill('资料已补')
  expect(await field('审核人').textContent()).toBe('请选择处理用户')
  await colleagues.release()
  await expect.poll(() => field('审核人').textContent()).not.toBe('请选择处理用户')
  expect(await input('备注').inputValue()).toBe('资料已补')
  await button('保存').tap()
  await app.says('提交成功')

  await app.open(`${FORM}?id=${rejected.id}`)
  // The name is shown without the plant, though it was saved with it. Otherwise the second save
  // would append 三厂 twice.
  expect(await input('客户名称').inputValue()).toBe(rejected.name)
  // on its way again
  expect(await field('审核人').count()).toBe(0)
  await button('保存').tap()
  await app.says('提交成功')
  const expected = { name: `${rejected.name}三厂`, secondName: '三厂', remark: '资料已补' }
  const saves = await sent('PUT', '/crm/customer')
  expect(saves.map(valuesOf)).toMatchObject([expected, expected])
  expect(saves[0]).toMatchObject({ entryMode: 'tyc', isTyc: true })
})
