// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { fieldKinds } from '@/util/defineForm/fieldKinds'
import { samplePeople } from '../people.ts'
import { openClient } from '../testClient.ts'
import type { Field } from './forms.ts'
import { formSeeds } from './seeds/forms.ts'

interface Row {
  id: string
  name: string
  userId: string
  attentionStatus: number
  detailMap: Record<string, string>
  [column: string]: unknown
}
interface Page<T = Row> {
  records: T[]
  total: number
  pages: number
}

let client: ReturnType<typeof openClient>

beforeEach(async () => {
  client = openClient()
  await client.become()
})

const get = async <T>(path: string) => (await client.call<T>('GET', path)).data
const page = async (path: string, body: object = {}) => (await client.call<Page>('POST', path, body)).data

/** A form filled in by the names of its fields. */
async function fill(table: string, entries: Record<string, string>) {
  const { defineFormList } = await get<{ defineFormList: Field[] }>(`/crm/${table}/form`)
  return defineFormList
    .filter(({ systemField }) => systemField in entries)
    .map(({ id, systemField }) => ({
      defineFormId: id,
      systemField,
      defineFormContent: entries[systemField],
    }))
}

const addCustomer = async (entries: Record<string, string>) =>
  client.call<Row>('POST', '/crm/customer', { customerDetailList: await fill('customer', entries) })

it('puts a new customer on top of the list, and tells its life in the journey', async () => {
  const { data, success } = await addCustomer({ name: '宁波测试机械有限公司', phone: '0574-88001234' })
  expect(success).toBe(0)
  expect((await page('/crm/customer/page?current=1&size=20')).records[0]).toMatchObject({
    id: data.id,
    userName: '林晓彤',
  })

  // the form sends all its fields, those that hold nothing too
  const customerDetailList = await fill('customer', { phone: '0574-88005678', needs: '[]', files: '[]' })
  await client.call('PUT', '/crm/customer', { id: data.id, customerDetailList })
  const whole = await get<{ customerDetailVoList: { systemField: string; defineFormContent: string }[] }>(
    `/crm/customer/${data.id}`,
  )
  const values = Object.fromEntries(
    whole.customerDetailVoList.map(value => [value.systemField, value.defineFormContent]),
  )
  expect(values).toMatchObject({ name: '宁波测试机械有限公司', phone: '0574-88005678' })

  const follow = { content: '<p>已联系</p>', followTypeId: '' }
  await client.call('POST', '/crm/customer/follow', { objectId: data.id, follow })
  const journey = (types: string[]) =>
    page('/crm/customer/eventPage?current=1&size=20', { objectId: data.id, type: types })
  expect((await journey([])).records.map(event => event.type)).toEqual(['follow', 'modify', 'create'])
  const changes = JSON.parse(String((await journey(['modify'])).records[0]!.content))
  expect(changes).toMatchObject([
    { systemFieldName: '公司电话', content: '0574-88001234', updateContent: '0574-88005678' },
  ])
})

it('refuses a name that another customer has', async () => {
  const { records } = await page('/crm/customer/page')
  const reply = await addCustomer({ name: records[0]!.name })
  expect(reply).toMatchObject({ code: 10702, success: 1 })
  expect(reply.msg).toContain(records[0]!.name)
})

it('shows each person the records of the own scope', async () => {
  const all = await page('/crm/customer/page')
  const own = await page('/crm/customer/page?dataPermission=self')
  await client.become(samplePeople.salesperson)
  const theirs = await page('/crm/customer/page?dataPermission=all')
  expect(own.total).toBeLessThan(all.total)
  const looksAfter = theirs.records.filter(row => row.shareStatus !== 2)
  expect(new Set(looksAfter.map(row => row.userName))).toEqual(new Set(['陈志远']))
  await client.become(samplePeople.manager, '禾舟包装')
  const ids = new Set(all.records.map(row => row.id))
  expect((await page('/crm/customer/page')).records.some(row => ids.has(row.id))).toBe(false)
})

it('narrows a list by word, field, column and time, and sorts it', async () => {
  const { defineFormList } = await get<{ defineFormList: Field[] }>('/crm/customer/form')
  const grade = defineFormList.find(field => field.systemField === 'grade')!
  const best = grade.formOptionVoList[0]!.identification
  const condition = { defineFormId: grade.id, formType: 'radio', defineFormContent: [best] }
  const graded = await page('/crm/customer/page', { size: 100, customerDetailList: [condition] })
  expect(new Set(graded.records.map(row => row.detailMap[grade.id]))).toEqual(new Set([best]))

  const named = await page('/crm/customer/page', { q: '杭州', isMake: ['1'], size: 100 })
  expect(named.total).toBeGreaterThan(0)
  expect(named.records.every(row => row.name.includes('杭州') && row.isMake === 1)).toBe(true)

  const sorted = await page('/crm/customer/page', { sortField: 'revenue', orderType: 'asc', size: 100 })
  const revenue = defineFormList.find(field => field.systemField === 'revenue')!.id
  const amounts = sorted.records.map(row => Number(row.detailMap[revenue]))
  expect(amounts).toEqual([...amounts].sort((a, b) => a - b))

  expect((await page('/crm/customer/page', { beginTime: '2999-01-01 00:00:00' })).total).toBe(0)
})

it('leaves a converted clue converted when it is saved', async () => {
  const converted = async () =>
    (await page('/crm/clue/page', { size: 100 })).records.filter(({ status }) => status === 3)
  const before = await converted()
  for (const { id } of before) await client.call('PUT', '/crm/clue', { id, clueDetailList: [] })
  expect(before.length).toBeGreaterThan(0)
  expect(await converted()).toHaveLength(before.length)
})

it('answers the lines of a quotation as they were entered, and the newest first in their own list', async () => {
  const { records } = await page('/crm/product/page')
  const products = records.slice(0, 3).map(({ id }) => id)
  const quotationParticularList = products.map(productId => ({ productId }))
  const { data } = await client.call<Row>('POST', '/crm/quotation', { quotationParticularList })
  const lines = await get<Row[]>(`/crm/quotationParticular/list?quotationId=${data.id}`)
  expect(lines.map(({ productId }) => productId)).toEqual(products)
  const listed = await page('/crm/quotationParticular/page', { size: 3 })
  expect(listed.records.map(({ productId }) => productId)).toEqual(products.reverse())
})

it('takes for the amount of a quotation what its lines come to, until somebody names one', async () => {
  const linesOf = (...amounts: string[]) =>
    Promise.all(
      amounts.map(async money => ({
        quotationParticularDetailList: await fill('quotationParticular', { money }),
      })),
    )
  const [amount] = await fill('quotation', { quote_amount: '' })
  const stored = async () => (await page('/crm/quotation/page')).records[0]!.detailMap[amount!.defineFormId]
  const quotationParticularList = await linesOf('500', '700')
  const { data } = await client.call<Row>('POST', '/crm/quotation', { quotationParticularList })
  expect(await stored()).toBe('1200')

  const path = '/crm/quotationParticular'
  const [line] = await get<Row[]>(`${path}/list?quotationId=${data.id}`)
  const alone = async (money: string) => ({ quotationId: data.id, ...(await linesOf(money))[0] })
  await client.call('PUT', path, { id: line!.id, ...(await alone('600')) })
  expect(await stored()).toBe('1300')
  await client.call('DELETE', `${path}/${line!.id}`)
  expect(await stored()).toBe('700')
  await client.call('POST', path, await alone('500'))
  expect(await stored()).toBe('1200')

  for (const [given, lines, expected] of [
    ['1200', ['900'], '900'],
    ['850', ['900'], '850'],
    ['850', ['900', '100'], '850'],
  ] as const) {
    await client.call('PUT', '/crm/quotation', {
      id: data.id,
      quotationDetailList: await fill('quotation', { quote_amount: given }),
      quotationParticularList: await linesOf(...lines),
    })
    expect(await stored()).toBe(expected)
  }
})

it('leaves a partner to its owner when the form names none', async () => {
  const [deputy] = (await page('/crm/deputy/page')).records
  await client.call('PUT', '/crm/deputy', { id: deputy!.id, userId: '' })
  expect((await page('/crm/deputy/page')).records).toContainEqual(expect.objectContaining({ id: deputy!.id }))
})

it('follows and unfollows by turns', async () => {
  const { id } = (await page('/crm/contacts/page')).records[0]!
  const star = async () => {
    await client.call('POST', '/crm/contacts/attention', { id })
    return (await get<Row>(`/crm/contacts/${id}`)).attentionStatus
  }
  expect([await star(), await star()]).toEqual([1, 0])
})

it('moves a customer to the pool and out again', async () => {
  const { id } = (await page('/crm/customer/page')).records[0]!
  const isPooled = async () =>
    (await page('/crm/customer/poolPage', { size: 100 })).records.some(row => row.id === id)
  await client.call('PUT', '/crm/customer/abandon', { id, reason: '联系不上' })
  expect(await isPooled()).toBe(true)
  await client.call('PUT', '/crm/customer/draw', { id })
  expect(await isPooled()).toBe(false)
})

it('masks a number, tells it to whoever calls, and keeps it when it comes back masked', async () => {
  const clue = (await page('/crm/clue/page')).records[0]!
  const { defineFormList } = await get<{ defineFormList: Field[] }>('/crm/clue/form')
  const mobile = defineFormList.find(field => field.systemField === 'mobile')!.id
  const masked = clue.detailMap[mobile]!
  expect(masked).toMatch(/^\d{3}\*{4}\d{4}$/)

  const whole = () =>
    get<string>(`/system/common/getPhoneByMasked?phone=${masked}&objectId=${clue.id}&systemField=mobile`)
  const number = await whole()
  expect(number).toMatch(/^1\d{10}$/)
  await client.call('PUT', '/crm/clue', {
    id: clue.id,
    clueDetailList: [{ defineFormId: mobile, defineFormContent: masked }],
  })
  expect(await whole()).toBe(number)
})

it('works out formulas that read each other, in thousandths', async () => {
  const { data } = await client.call('POST', '/system/common/formula/batchCalculate', {
    editObject: 'quotation_particular',
    formCalculateField: {
      quotation_particular: ['price', 'money', 'taxMoney'].map(field => ({ field, order: 0 })),
    },
    masterDataMap: { selling_price: '12500', discount: '80', quantity: '3' },
  })
  expect(data).toEqual({ quotation_particular: { price: '10000', money: '30000', taxMoney: '33.9' } })
})

it('has forms of kinds that the app knows', async () => {
  const types = Object.keys(formSeeds)
  const lists = await Promise.all(types.map(type => get<Field[]>(`/system/defineForm/formList?type=${type}`)))
  const kinds = new Set(lists.flat().map(({ formType }) => formType))
  expect(kinds.size).toBeGreaterThan(20)
  expect([...kinds].filter(kind => !(kind in fieldKinds))).toEqual([])
})

it('has a customer to whom everything happened', async () => {
  const { records } = await page('/crm/customer/page', { size: 100 })
  const journeys = await Promise.all(
    records.map(({ id }) => page('/crm/customer/eventPage', { objectId: id, size: 100 })),
  )
  const types = journeys.map(journey => new Set(journey.records.map(event => event.type)).size)
  expect(Math.max(...types)).toBeGreaterThan(20)
})

it('offers no record as the parent of one above it, on any page, and refuses a circle', async () => {
  const agents = (await page('/crm/agent/page?size=100')).records
  const child = agents.find(({ parentId }) => agents.some(({ id }) => id === parentId))!
  const top = agents.find(({ id }) => id === child.parentId)!
  const offered = (size: number) =>
    page(`/crm/common/modular/dataList?current=1&size=${size}`, { modular: 'agent', removeSonId: top.id })
  const { records, total } = await offered(100)
  expect(records.map(({ id }) => id)).not.toContain(child.id)
  expect([records.length, (await offered(1)).total]).toEqual([total, total])

  const columns = { id: top.id, parentId: child.id, agentDetailList: [] }
  expect((await client.call('PUT', '/crm/agent', columns)).code).toBe(500)
})

it('tells why a record was given up, and of a claim nothing more', async () => {
  const [customer] = (await page('/crm/customer/page')).records
  await client.call('PUT', '/crm/customer/abandon', { id: customer!.id, reason: '长期无法联系' })
  await client.call('PUT', '/crm/customer/draw', { id: customer!.id })
  const { records } = await page('/crm/customer/eventPage', { objectId: customer!.id })
  const told = Object.fromEntries(records.map(({ type, content }) => [type, content]))
  expect(told).toMatchObject({ abandon: '{"reason":"长期无法联系"}', draw: '' })
})
