// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import type { Field } from '../crm/forms.ts'
import { sampleMembers, samplePeople } from '../people.ts'
import { openClient } from '../testClient.ts'

interface Ticket {
  id: string
  title: string
  reviewStatus: number
  taskId: string
  taskKey: string
  processInstanceId: string
  processorId: string
  customerName: string
  isClosed: 0 | 1
  sensitiveTriggerId: string
  ticketAuthVo: Record<string, 0 | 1>
}
interface TemplateForm {
  ticketTemplate: { defineFormList: Field[] }
  flowTaskIn: { taskKey: string }[]
}
interface Templates {
  ticketTemplateVoList: { id: string; name: string }[]
}

let client: ReturnType<typeof openClient>

beforeEach(() => {
  client = openClient()
})

const get = async <T>(path: string) => (await client.call<T>('GET', path)).data
const send = (method: string, path: string, body?: object) => client.call(method, path, body)
const list = async (kind: string, body: object = {}) => {
  const path = `/ticket/ticket/${kind}?current=1&size=100&dataPermission=all`
  return (await client.call<{ records: Ticket[]; total: number }>('POST', path, body)).data
}
const ticket = (id: string) => get<Ticket>(`/ticket/ticket/${id}`)

/** As whoever is signed in. */
async function fileTicket(side: '' | '/member', template: string, title: string, more: object = {}) {
  const types = await get<Templates[]>(`/ticket${side}/ticketTemplateType/formList`)
  const { id: ticketTemplateId } = types
    .flatMap(({ ticketTemplateVoList }) => ticketTemplateVoList)
    .find(({ name }) => name === template)!
  const form = await get<TemplateForm>(
    `/ticket${side}/ticket/form?ticketTemplateId=${ticketTemplateId}&ticketId=`,
  )
  const field = form.ticketTemplate.defineFormList.find(({ systemField }) => systemField === 'title')!
  const reply = await client.call<string>('POST', `/ticket${side}/ticket`, {
    ticketTemplateId,
    ticketDetailList: [{ defineFormId: field.id, defineFormContent: title }],
    ...more,
  })
  expect(reply.code).toBe(200)
  return { id: reply.data, form }
}

it('brings a customer’s ticket to the desk, whose answers reach the customer and whose notes do not', async () => {
  await client.become(sampleMembers.equipmentManager)
  const { id } = await fileTicket('/member', '工艺咨询', '能否检测透明膜')

  await client.become(samplePeople.service)
  const waiting = (await list('page')).records.find(ticket => ticket.id === id)!
  expect(waiting).toMatchObject({ title: '能否检测透明膜', reviewStatus: 5, isDraw: 0 })
  expect(waiting.customerName).not.toBe('')
  const handled = await list('myProcessorPage')
  expect((await send('PUT', '/ticket/ticket/draw', { id })).code).toBe(200)
  expect((await list('myProcessorPage')).total).toBe(handled.total + 1)
  await send('POST', '/ticket/ticketReply', { ticketId: id, content: '<p>可以，附上测试报告</p>' })
  await send('POST', '/ticket/ticketReply/cooperate', { ticketId: id, content: '<p>毛利偏低</p>' })

  await client.become(sampleMembers.equipmentManager)
  const events = JSON.stringify(await get(`/ticket/member/ticket/eventList?ticketId=${id}`))
  expect(events).toContain('附上测试报告')
  expect(events).not.toContain('毛利偏低')
  expect((await send('PUT', '/ticket/member/ticket/isClosed', { id, cause: '已解决' })).code).toBe(200)
  expect((await send('PUT', '/ticket/member/ticket/isClosed', { id, cause: '已解决' })).code).toBe(500)
  expect((await send('POST', '/ticket/member/ticket/reply', { ticketId: id, content: '谢谢' })).code).toBe(
    500,
  )

  await client.become(samplePeople.service)
  expect(await ticket(id)).toMatchObject({ isClosed: 1, reviewStatus: 8 })
  expect((await list('isClosedPage')).records.map(({ id }) => id)).toContain(id)
})

it('leads a ticket through its nodes to those who were named, until it is done', async () => {
  await client.become(samplePeople.service)
  const users = await get<{ id: string; phone: string; branchId: string }[]>('/system/user/formList')
  const idOf = (phone: string) => users.find(user => user.phone === phone)!.id
  const [manager, service] = [idOf(samplePeople.manager), idOf(samplePeople.service)]
  const { branchId } = users.find(({ id }) => id === service)!
  const { id, form } = await fileTicket('', '备件更换', '更换减速电机', {
    flowTaskIn: { approve: manager, send: [manager, service], deliver: [branchId] },
  })
  expect(form.flowTaskIn.map(({ taskKey }) => taskKey)).toEqual(['approve', 'send', 'deliver'])
  expect(await ticket(id)).toMatchObject({ reviewStatus: 1, processorId: manager })

  const counts = () => get<Record<string, number>>('/ticket/ticket/moduleCount')
  const before = await counts()
  const act = async (phone: string, operation: string, more: object = {}) => {
    await client.become(phone)
    const { taskId, processInstanceId: procInsId } = await ticket(id)
    return send('POST', `/flowable/task/${operation}`, { taskId, procInsId, comment: '好', ...more })
  }
  expect((await act(samplePeople.service, 'complete')).success).toBe(1)
  expect((await act(samplePeople.manager, 'complete')).success).toBe(0)
  expect(await ticket(id)).toMatchObject({ reviewStatus: 5, taskKey: 'send', processorId: '' })
  expect((await act(samplePeople.service, 'complete')).success).toBe(0)
  expect(await ticket(id)).toMatchObject({ reviewStatus: 6, taskKey: 'deliver' })
  expect((await list('poolPage')).records.map(({ id }) => id)).toContain(id)
  expect((await act(samplePeople.service, 'complete')).success).toBe(0)
  expect(await ticket(id)).toMatchObject({ reviewStatus: 7, isComplete: 1 })
  expect(await counts()).toEqual({
    ...before,
    reviewStatusCount: before.reviewStatusCount! - 1,
    completeCount: before.completeCount! + 1,
  })
})

it('a ticket that is saved as its form was read keeps the link of its rows', async () => {
  interface Module {
    id: string
    createTime: string
    objectType: string
    detailVoList: { defineFormId: string; formType: string; defineFormContent: string }[]
  }
  await client.become()
  const rowsOf = async ({ id }: Ticket) =>
    (await get<{ moduleVoListList: Module[][] }>(`/ticket/ticket/${id}`)).moduleVoListList
  const { records } = await list('page')
  const held = await Promise.all(records.map(async ticket => ({ ticket, rows: await rowsOf(ticket) })))
  const { ticket, rows } = held.find(({ rows }) => rows.length)!
  const values = (rows: Module[][]) => rows.flat().map(({ detailVoList }) => detailVoList)
  const link = values(rows)[0]!.find(({ formType }) => formType === 'master')
  expect(link?.defineFormContent).toContain(ticket.id)
  const ticketModuleListList = rows.map(list =>
    list.map(({ id, objectType, detailVoList }) => ({ id, objectType, moduleDetailList: detailVoList })),
  )
  await send('PUT', '/ticket/ticket/allField', { id: ticket.id, ticketModuleListList })
  expect(values(await rowsOf(ticket))).toEqual(values(rows))

  const { objectType, createTime } = rows.flat()[0]!
  const added = { objectType, moduleDetailList: [] }
  await send('PUT', '/ticket/ticket/allField', {
    id: ticket.id,
    ticketModuleListList: [...ticketModuleListList, [added]],
  })
  const later = (await rowsOf(ticket)).flat().filter(row => row.createTime > createTime)
  expect(later).toHaveLength(1)
})

it('keeps the tickets of one customer from another', async () => {
  await client.become(sampleMembers.equipmentManager)
  const { id } = await fileTicket('/member', '工艺咨询', '内部工艺')
  await client.become(sampleMembers.purchaser)
  expect((await send('GET', `/ticket/member/ticket/${id}`)).code).toBe(500)
  expect((await send('POST', '/ticket/member/ticket/reply', { ticketId: id, content: '看看' })).code).toBe(
    500,
  )
})

it('knows whose a customer is after a new number, which is nobody else’s', async () => {
  await client.become(sampleMembers.purchaser)
  const enter = (phone: string) => send('PUT', '/system/member/user/updateMyInfo', { phone })
  expect(await enter(sampleMembers.equipmentManager)).toMatchObject({ code: 500, msg: '该手机号已注册' })
  expect((await enter('13712345678')).code).toBe(200)
  const { id } = await fileTicket('/member', '工艺咨询', '换了号码')
  expect((await get<Ticket>(`/ticket/member/ticket/${id}`)).customerName).toBeTruthy()
})

it('leaves a sub-ticket alone to whoever has it in hand, and to whoever is in charge', async () => {
  await client.become()
  const users = await get<{ id: string; phone: string }[]>('/system/user/formList')
  const idOf = (phone: string) => users.find(user => user.phone === phone)!.id
  const [service, salesperson] = [idOf(samplePeople.service), idOf(samplePeople.salesperson)]
  const { id: parentTicketId } = await fileTicket('', '工艺咨询', '先问一下')
  const split = { parentTicketId, title: '查图纸', content: '', priority: '1', processorId: service }
  const { data: id } = await send('POST', '/ticket/ticketSon', split)

  await client.become(samplePeople.service)
  const path = '/ticket/ticketSon'
  expect((await send('PUT', `${path}/updateStatus`, { id, status: '2' })).code).toBe(200)
  expect((await send('PUT', `${path}/updateProcessorId`, { id, processorId: salesperson })).code).toBe(200)
  for (const [method, deed, body] of [
    ['PUT', '/updateStatus', { status: '3' }],
    ['PUT', '/updateProcessorId', { processorId: service }],
    ['PUT', '/updatePriority', { priority: '2' }],
    ['PUT', '', { title: '别的', content: '' }],
    ['DELETE', '', {}],
  ] as const)
    expect(await send(method, path + deed, { id, ...body }), deed).toMatchObject({
      code: 500,
      msg: '您没有权限执行此操作',
    })
  await client.become()
  expect((await send('DELETE', path, { id })).code).toBe(200)
})

it('begins the way anew for a form that names handlers, and leaves it alone for others', async () => {
  await client.become()
  const { id } = await fileTicket('', '工艺咨询', '先问一下')
  await send('PUT', '/ticket/ticket/isClosed', { id, cause: '重复' })
  await send('PUT', '/ticket/ticket/allField', { id, priority: '2' })
  expect(await ticket(id)).toMatchObject({ reviewStatus: 8, isClosed: 1, priority: '2', title: '先问一下' })
  await send('PUT', '/ticket/ticket', { id, flowTaskIn: {} })
  expect(await ticket(id)).toMatchObject({ reviewStatus: 5, isClosed: 0, priority: '2' })
})

it('files what was drafted from a chat, with the messages that belong to it', async () => {
  await client.become()
  const friend = await get<{ id: string }>(
    '/corp/corpFriends/findByExternalUserId?externalUserId=wmSample001',
  )
  const listOf = (path: string) => get<Ticket[]>(`${path}?objectId=${friend.id}&objectType=friends`)
  const drafts = await listOf('/ticket/ticketAutomatic/list')
  const { id, sensitiveTriggerId } = drafts[0]!
  const pages = `/corp/corpMessageDetail/pageBySensitiveTriggerId?current=3&size=10&sensitiveTriggerId=${sensitiveTriggerId}`
  const { records } = (await client.call<{ records: { id: string }[] }>('POST', pages, {})).data
  await client.call('PUT', `/ticket/ticketCorpMessage?ticketId=${id}`, [records[5]!.id])

  const filed = await get<string>(`/ticket/ticketAutomatic/generatedTicket?id=${id}`)
  expect(await listOf('/ticket/ticketAutomatic/list')).toHaveLength(drafts.length - 1)
  expect((await listOf('/ticket/ticket/listAutomatic')).map(({ id }) => id)).toEqual([filed])
  expect(await get(`/ticket/ticket/corpMessageList?ticketId=${filed}`)).toMatchObject([records[5]])
})
