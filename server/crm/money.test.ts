// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { openClient } from '../testClient.ts'

interface Plan {
  id: string
  periodNum: number
  isArrival: number
}

let client: ReturnType<typeof openClient>
/** One that is in force. */
let contract: { id: string; customerId: string; contractMoney: number; createTime: string }

const get = async <T>(path: string) => (await client.call<T>('GET', path)).data
const plans = async () =>
  (await get<Plan[]>(`/crm/contract/arrivalPlanList?contractId=${contract.id}`)).sort(
    (a, b) => a.periodNum - b.periodNum,
  )
const kept = async () => (await plans()).map(({ isArrival }) => isArrival)

beforeEach(async () => {
  client = openClient()
  await client.become()
  const { data } = await client.call<{ records: (typeof contract)[] }>('POST', '/crm/contract/page', {
    status: [2],
  })
  contract = data.records[0]!
})

it('keeps a plan for as long as a collection settles it', async () => {
  expect(await kept()).toEqual([1, 0, 0])
  const plan = (await plans())[1]!
  const { id: contractId, customerId } = contract
  const settle = { contractId, customerId, arrivalPlanId: plan.id, money: 400_000 }
  const { data: collection } = await client.call<{ id: string }>('POST', '/crm/arrival', settle)
  expect(await kept()).toEqual([1, 1, 0])
  expect(await get(`/crm/arrival/${collection.id}`)).toMatchObject({ arrivalPlanPeriodNum: 2, isBound: 1 })

  await client.call('PUT', '/crm/arrival/isNotBound', { id: collection.id })
  expect(await kept()).toEqual([1, 0, 0])
  await client.call('PUT', '/crm/arrival', { id: collection.id, ...settle })
  expect(await kept()).toEqual([1, 1, 0])
  await client.call('DELETE', `/crm/arrival/${collection.id}`)
  expect(await kept()).toEqual([1, 0, 0])
})

it('binds money that came in to a customer, and to no other after that', async () => {
  const { data } = await client.call<{ records: { id: string }[] }>('POST', '/crm/arrival/isNotBoundPage')
  const { id } = data.records[0]!
  const bind = (customerId: string) => client.call('PUT', '/crm/arrival/isBound', { id, customerId })
  expect(await bind('')).toMatchObject({ code: 500, msg: '请选择客户' })
  expect(await get(`/crm/arrival/${id}`)).toMatchObject({ isBound: 0 })
  expect((await bind(contract.customerId)).code).toBe(200)
  expect(await bind(contract.customerId)).toMatchObject({ code: 500, msg: '该到账信息已绑定' })
})

it('numbers new plans after those that the contract has', async () => {
  const { id: contractId, customerId } = contract
  const row = { contractId, customerId, money: 1000 }
  await client.call('POST', '/crm/arrivalPlan/saveBatch', [row, row])
  expect((await plans()).map(({ periodNum }) => periodNum)).toEqual([1, 2, 3, 4, 5])
})

it('tells what is left to invoice, and that an invoice is written', async () => {
  const left = () => get<number>(`/crm/makeInvoice/canMakeMoney?contractId=${contract.id}`)
  const before = await left()
  expect(before).toBeCloseTo(contract.contractMoney * 0.7)
  const { data } = await client.call<{ id: string }>('POST', '/crm/makeInvoice', {
    contractId: contract.id,
    customerId: contract.customerId,
    money: 500,
  })
  expect(await left()).toBe(before - 500)
  await client.call('PUT', '/crm/makeInvoice/make', { id: data.id, makeNum: '0411' })
  expect((await client.call('PUT', '/crm/makeInvoice/make', { id: data.id, makeNum: '0412' })).code).toBe(500)
  expect(await get(`/crm/makeInvoice/${data.id}`)).toMatchObject({ makeStatus: 2, makeNum: '0411' })
  await client.call('DELETE', `/crm/makeInvoice/${data.id}`)
  expect(await left()).toBe(before)
})

it.each([
  ['makes a customer', {}, 1],
  ['that says so leaves the customer as it is', { customerIsMake: 0 }, 0],
])('a first order %s', async (_case, answer, isMake) => {
  const { data } = await client.call<{ id: string }>('POST', '/crm/customer', {})
  await client.call('POST', '/crm/contract', { customerId: data.id, ...answer })
  expect(await get(`/crm/customer/${data.id}`)).toMatchObject({ isMake })
})

it('an invoice has a number of its own, and tells that of its order in its form', async () => {
  const { generateNum, customerId } = await get<{ generateNum: string; customerId: string }>(
    `/crm/contract/${contract.id}`,
  )
  const sent = { contractId: contract.id, customerId, money: 500, generateNum }
  const { data } = await client.call<{ id: string }>('POST', '/crm/makeInvoice', sent)
  const { makeInvoice } = await get<{ makeInvoice: object }>(`/crm/makeInvoice/form?makeInvoiceId=${data.id}`)
  expect(makeInvoice).toMatchObject({ generateNum })
  await client.call('PUT', '/crm/makeInvoice', makeInvoice)
  expect(await get(`/crm/makeInvoice/${data.id}`)).toMatchObject({
    generateNum: expect.stringMatching(/^FP/),
  })
})

it('plans are narrowed by a way of payment that some of them lack', async () => {
  const found = async (arrivalWay: string[]) => {
    const path = '/crm/arrivalPlan/page?current=1&size=100'
    const { data } = await client.call<{ records: { arrivalWay?: string }[] }>('POST', path, { arrivalWay })
    return data.records
  }
  const ways = (await found([])).map(({ arrivalWay }) => arrivalWay)
  expect(ways).toContain(undefined)
  expect(await found(['wire'])).toHaveLength(ways.filter(way => way === 'wire').length)
  expect(await found(['alipay'])).toEqual([])
})

it('the orders of a month and what they are of the target agree', async () => {
  // a new year begins without orders
  const year = contract.createTime.slice(0, 4)
  const sum = { beginTime: `${year}-01-01 00:00:00`, endTime: `${year}-12-31 23:59:59` }
  const { contractSumMoney } = await get<{ contractSumMoney: number }>(
    `/crm/count/saleCount?${String(new URLSearchParams(sum))}`,
  )
  const monthList = Array.from({ length: 12 }, (_, month) => month + 1)
  const target = await client.call('POST', '/crm/crmTarget/countIndicatorsMenoy', { year, monthList })
  expect(contractSumMoney).toBeGreaterThan(0)
  expect(target.data).toMatchObject({ countIndicatorsMenoy: contractSumMoney })
})

it('of a contract that is deleted keeps what was paid, and nothing that was planned', async () => {
  await client.call('DELETE', `/crm/contract/${contract.id}`)
  const left = (list: string) =>
    get<{ contractId?: string }[]>(`/crm/customer/${list}?customerId=${contract.customerId}`)
  expect(await left('arrivalPlanList')).toEqual([])
  expect(await left('makeInvoiceList')).toEqual([])
  expect((await left('arrivalList')).map(({ contractId }) => contractId)).toEqual([''])
})
