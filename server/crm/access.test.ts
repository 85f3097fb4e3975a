// @vitest-environment node
import { beforeEach, describe, expect, it } from 'vitest'
import { records, type RecordKind } from '@/config/records'
import { samplePeople } from '../people.ts'
import { openClient } from '../testClient.ts'
import { tables } from './tables.ts'

interface Row {
  id: string
  userId: string
  userName: string
  [column: string]: unknown
}

const { manager, salesperson, service, consultant } = samplePeople

let client: ReturnType<typeof openClient>

beforeEach(() => {
  client = openClient()
})

const as = (phone: string) => client.become(phone, '青屿自动化')
const get = async <T = Row>(path: string) => (await client.call<T>('GET', path)).data
const page = async (path: string, body: object = {}) =>
  (await client.call<{ records: Row[]; total: number }>('POST', path, { size: 200, ...body })).data

/** One of each kind that the manager looks after. */
async function ofManager() {
  await as(manager)
  const one = async (table: string, body: object = {}) =>
    (await page(`/crm/${table}/page?dataPermission=self`, body)).records[0]!
  return {
    customer: await one('customer', { isMake: '0' }),
    contacts: await one('contacts'),
    clue: await one('clue', { status: '2' }),
    opportunity: await one('opportunity'),
    contract: await one('contract'),
    quotation: await one('quotation'),
  }
}

describe('a record of a colleague', () => {
  it('is changed by those alone who see the records of its owner', async () => {
    const { customer, contacts, clue, opportunity, contract, quotation } = await ofManager()
    const [stage] = await get<Row[]>('/crm/process/formList')
    const approvals = (await page('/crm/approval/page')).records
    const approval = approvals.find(({ userName }) => userName !== '陈志远')!
    await as(salesperson)
    const own = (await page('/crm/clue/page', { status: '2' })).records[0]!
    const to = { userId: own.userId }
    const writes: [method: string, path: string, body?: object][] = [
      ['PUT', '/crm/customer', { id: customer.id }],
      ['PUT', '/crm/customer/updateUserId', { id: customer.id, ...to }],
      ['PUT', '/crm/customer/abandon', { id: customer.id, reason: '无需求' }],
      ['PUT', '/crm/customer/make', { id: customer.id }],
      ['DELETE', `/crm/customer/${customer.id}`],
      ['PUT', '/crm/contacts', { id: contacts.id }],
      ['DELETE', `/crm/contacts/batch/${contacts.id}`],
      ['PUT', '/crm/clue/transfer', { id: clue.id, ...to }],
      ['PUT', '/crm/clue/merge', { id: own.id, mergeId: clue.id }],
      ['POST', '/crm/clue/transitionCustomer', { id: clue.id }],
      ['POST', '/crm/opportunity/bindContacts', { id: opportunity.id, contactsIdList: [] }],
      ['PUT', '/crm/opportunity/updateProcess', { id: opportunity.id, processId: stage!.id }],
      ['PUT', '/crm/contract', { id: contract.id }],
      ['PUT', '/crm/contract/cancelled', { id: contract.id }],
      ['PUT', '/crm/quotation', { id: quotation.id }],
      ['PUT', '/crm/approval', { id: approval.id }],
    ]
    for (const write of writes)
      expect(await client.call(...write), write.join(' ')).toMatchObject({
        code: 500,
        msg: expect.stringContaining('无权操作他人负责的'),
      })
    const path = `/crm/customer/${customer.id}`
    expect(await get(path)).toMatchObject({ isEdit: 0, userName: '林晓彤', isMake: 0 })

    const objectId = customer.id
    const follow = { content: '<p>顺路拜访</p>', followTypeId: '' }
    expect((await client.call('POST', '/crm/customer/follow', { objectId, follow })).success).toBe(0)
    expect((await client.call('POST', '/crm/contacts', { customerId: objectId })).success).toBe(0)

    await as(manager)
    expect(await get(`/crm/clue/${own.id}`)).toMatchObject({ isEdit: 1 })
    for (const [method, path, body] of writes.slice(0, 4))
      expect((await client.call(method, path, body)).success, path).toBe(0)
  })

  it('stands among those of whom it is shared with, until the last share goes', async () => {
    const { customer } = await ofManager()
    const users = await get<Row[]>('/system/user/formList')
    const idOf = (phone: string) => users.find(user => user.phone === phone)!.id
    const query = `customerId=${customer.id}`
    await client.call(
      'POST',
      `/crm/dataShare/saveBatch?${query}&objectType=customer`,
      ['customer', 'contacts'].map(objectType => ({
        dataShareId: idOf(salesperson),
        objectId: objectType === 'customer' ? customer.id : 'all',
        objectType,
      })),
    )
    const statusFor = async (phone: string) => {
      await as(phone)
      return (await get(`/crm/customer/${customer.id}`)).shareStatus
    }
    const shared = async (table = 'customer') =>
      (await page(`/crm/${table}/page?dataPermission=dataShare`)).records
    expect([await statusFor(manager), await statusFor(consultant)]).toEqual([1, 0])
    expect(await statusFor(salesperson)).toBe(2)
    expect(await shared()).toContainEqual(expect.objectContaining({ id: customer.id, shareStatus: 2 }))
    expect((await shared('contacts')).every(({ customerId }) => customerId === customer.id)).toBe(true)
    expect((await shared('contacts')).length).toBeGreaterThan(0)

    await as(manager)
    for (const objectType of ['customer', 'contacts']) {
      const objectId = objectType === 'customer' ? customer.id : 'all'
      const share = { customerId: customer.id, objectType, objectId }
      await client.call('POST', '/crm/dataShare/deleteBatchByObjectType', [share])
    }
    expect([await statusFor(manager), await statusFor(salesperson)]).toEqual([0, 0])
    expect((await shared()).map(({ id }) => id)).not.toContain(customer.id)
  })
})

it.each([
  ['/crm/customer/page'],
  ['/crm/customer/formPage'],
  ['/crm/common/modular/dataList', { modular: 'contract' }],
  ['/crm/event/followPage'],
  ['/phone/call/page'],
  ['/phone/sms/allPage'],
  ['/phone/loc/page'],
  ['/study/examPaper/examPageHistory'],
])(
  '%s shows a salesperson no more than the own records, whatever is asked for',
  async (path, body: object = {}) => {
    const namesIn = async (query: string) => {
      const { data } = await client.call<{ records: Row[]; page?: { records: Row[] } }>(
        'POST',
        `${path}?size=200&${query}`,
        body,
      )
      const rows = (data.page ?? data).records.filter(({ shareStatus }) => shareStatus !== 2)
      const nameOf = (row: Row) => row.userName ?? row.creatorName ?? (row.phoneInfo as Row).userName
      return [...new Set(rows.map(nameOf))]
    }
    await as(manager)
    const users = await get<Row[]>('/system/user/formList')
    const [name] = (await namesIn('')).filter(name => !['陈志远', '林晓彤'].includes(String(name)))
    const colleague = users.find(user => user.name === name)!
    expect(await namesIn(`dataPermissions=${colleague.id}`)).toEqual([name])
    await as(salesperson)
    const seen = await Promise.all(['', 'dataPermission=all', 'dataPermission=branch'].map(namesIn))
    expect(new Set(seen.flat())).toEqual(new Set(path.startsWith('/study') ? [] : ['陈志远']))
    expect(await namesIn(`dataPermissions=${colleague.id}`)).toEqual([])
  },
)

it('finds no kind of record to which somebody has no right', async () => {
  const kindsFor = async (phone: string) => {
    await as(phone)
    const found = await get<Record<string, unknown[]>>('/crm/common/searchAll?q=')
    return Object.keys(found).filter(kind => found[kind]!.length)
  }
  expect(await kindsFor(service)).toEqual(['customer'])
  expect(await kindsFor(manager)).toEqual(expect.arrayContaining(['clue', 'contract', 'cluePool', 'follow']))
  const known = new Set(Object.values<RecordKind>(records).map(({ right }) => right))
  expect(Object.values(tables).filter(({ right }) => !known.has(right))).toEqual([])
})

it('lists the contacts of a pooled customer with the customer alone, until somebody claims it', async () => {
  const { customer } = await ofManager()
  const listed = async () =>
    (await page('/crm/contacts/page')).records.filter(({ customerId }) => customerId === customer.id).length
  const before = await listed()
  await client.call('PUT', '/crm/customer/abandon', { id: customer.id, reason: '无需求' })
  expect([before > 0, await listed()]).toEqual([true, 0])
  expect(await get<Row[]>(`/crm/customer/contactsList?customerId=${customer.id}`)).toHaveLength(before)
  await as(salesperson)
  await client.call('PUT', '/crm/customer/draw', { id: customer.id })
  expect(await listed()).toBe(before)
})

it.each([
  ['customer', 'draw'],
  ['customer', 'assign'],
  ['clue', 'draw'],
  ['clue', 'updateUserId'],
])('%s/%s leaves to a colleague what they have claimed meanwhile', async (table, change) => {
  await as(manager)
  const { id } = (await page(`/crm/${table}/poolPage`)).records[0]!
  const [user] = await get<Row[]>('/system/user/formList')
  await as(salesperson)
  expect((await client.call('PUT', `/crm/${table}/draw`, { id })).code).toBe(200)
  await as(manager)
  expect(await client.call('PUT', `/crm/${table}/${change}`, { id, userId: user!.id })).toMatchObject({
    code: 500,
    msg: expect.stringContaining('已被领取'),
  })
  // from a form that was opened before
  await client.call('PUT', `/crm/${table}`, { id, userId: user!.id })
  expect(await get(`/crm/${table}/${id}`)).toMatchObject({ userName: '陈志远' })
})

it('leaves a contact with its customer, and a clue in its pool, when a form is saved that was opened before', async () => {
  await as(manager)
  const { id: userId } = await get('/system/user/getMyInfo')
  const { id: customerId } = (await page('/crm/customer/poolPage')).records[0]!
  const [contact] = await get<Row[]>(`/crm/customer/contactsList?customerId=${customerId}`)
  await as(salesperson)
  await client.call('PUT', '/crm/customer/draw', { id: customerId })
  const clue = (await page('/crm/clue/page', { status: '2' })).records[0]!
  const [pool] = await get<Row[]>('/crm/pool/list')
  const poolId = pool!.id
  await client.call('PUT', '/crm/clue/abandon', { id: clue.id, poolId })
  await as(manager)
  await client.call('PUT', '/crm/contacts', { id: contact!.id, customerId, userId })
  await client.call('PUT', '/crm/clue', { id: clue.id, poolId: '', userId: clue.userId })
  expect(await get(`/crm/contacts/${contact!.id}`)).toMatchObject({ userName: '陈志远' })
  const waiting = (await page('/crm/clue/poolPage', { poolId })).records
  expect(waiting).toContainEqual(expect.objectContaining({ id: clue.id }))
})
