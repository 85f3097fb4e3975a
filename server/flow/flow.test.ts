// @vitest-environment node
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import type { Field } from '../crm/forms.ts'
import { samplePeople } from '../people.ts'
import { openClient } from '../testClient.ts'

interface Task {
  taskId: string
  procInsId: string
  taskName: string
  processInstanceName: string
  deployForm: { type: string }
  /**
   * Present only because the lists below are asked for with isOperation=1. taskInList comes with
   * the operation of type assign alone.
   */
  operationList: { id: string; type: string; taskInList?: { taskKey: string; selectValue: string }[] }[]
  /**
   * Missing as long as the step is open, so an undefined type in a history means that somebody
   * still has to act.
   */
  comment?: { type: number; comment: string }
}

/**
 * The helpers read this variable at the moment they are called, so a test may put another client
 * in its place halfway through, as the last one does.
 */
let client: ReturnType<typeof openClient>

beforeEach(() => {
  client = openClient()
})

/**
 * Gives the bare data, whereas post hands back the whole reply, so that a test can also look at
 * the code and success of a refusal.
 */
const get = async <T>(path: string) => (await client.call<T>('GET', path)).data
const post = <T>(path: string, body: object = {}) => client.call<T>('POST', path, body)
const waiting = (category = 1) => get<number>(`/flowable/task/toDoNum?taskCategory=${category}`)
const tasks = async (list = 'toDoList', taskCategory = 1) => {
  const path = `/flowable/task/${list}?current=1&size=100&isOperation=1`
  return (await post<{ records: Task[] }>(path, { q: '', taskCategory })).data.records
}
/**
 * Takes the ids from a task fetched earlier, which may be finished by now; the tests on refusals
 * depend on that. As more is spread last, it can replace the standard comment.
 */
const act = (operation: string, { taskId, procInsId }: Task, more: object = {}) =>
  post(`/flowable/task/${operation}`, { taskId, procInsId, comment: '看过了', ...more })
/**
 * One entry per step in the order of the history, with undefined for a step that is still open.
 */
const outcomes = async ({ procInsId }: Task) =>
  (await get<Task[]>(`/flowable/task/processTaskList?procInsId=${procInsId}`)).map(step => step.comment?.type)

/** As the salesperson: a customer that waits for the manager. */
async function submitCustomer(name: string) {
  // Without an argument the client acts as the manager, whose id is needed to name the approver.
  // The function ends as the salesperson, so a test that goes on as the manager has to call
  // become() again.
  await client.become()
  const { id: manager } = await get<{ id: string }>('/system/user/getMyInfo')
  await client.become(samplePeople.salesperson)
  const { defineFormList } = await get<{ defineFormList: Field[] }>('/crm/customer/form')
  // Contents are sent by the id of a form field, so the id of the name field is looked up through
  // its systemField.
  const field = defineFormList.find(({ systemField }) => systemField === 'name')!
  const customerDetailList = [{ defineFormId: field.id, defineFormContent: name }]
  // The key is that of the node in the plan, the value the one who is to handle it.
  const customer = { customerDetailList, flowTaskIn: { customer_approve: manager } }
  return (await post<{ id: string }>('/crm/customer', customer)).data.id
}

const statusOf = async (id: string) => (await get<{ status: number }>(`/crm/customer/${id}`)).status
/**
 * Searches only the list of whoever the client is at the moment. The exclamation mark is for the
 * type checker alone: without a match the result is undefined, which the test on mending checks
 * for.
 */
const taskOf = async (name: string, category = 1) =>
  (await tasks('toDoList', category)).find(task => task.processInstanceName === name)!

it('brings a new customer to its approver, whose decision the record, its journey and the counts follow', async () => {
  await client.become()
  // The manager already has sample tasks waiting, so the counts are compared with this number and
  // not with a fixed one.
  const before = await waiting()
  const id = await submitCustomer('宁波审批机械有限公司')
  expect(await statusOf(id)).toBe(1)
  // The submitter is no candidate of the approval step, so it must not turn up in their own list.
  expect(await tasks()).not.toContainEqual(
    expect.objectContaining({ processInstanceName: '宁波审批机械有限公司' }),
  )

  await client.become()
  expect(await waiting()).toBe(before + 1)
  const task = await taskOf('宁波审批机械有限公司')
  const review = await get<{ operationType: string; data: { id: string } }>(
    `/crm/reviewHistory/customerDetail?processInstanceId=${task.procInsId}`,
  )
  expect(review).toMatchObject({ operationType: 'create', data: { id } })
  // An accepted call has code 200 with success 0, a refused one code 500 with success 1.
  expect(await act('complete', task)).toMatchObject({ code: 200, success: 0 })

  expect(await waiting()).toBe(before)
  // The finished list is sorted by finish time, newest first, so the task just completed has to be
  // at the top. Its candidates are empty because a step that somebody has decided no longer waits
  // for anyone.
  expect((await tasks('finishedList'))[0]).toMatchObject({
    taskId: task.taskId,
    assigneeName: '林晓彤',
    candidate: [],
    comment: { comment: '看过了' },
  })
  expect(await statusOf(id)).toBe(2)
  const journey = await post<{ records: object[] }>('/crm/customer/eventPage', { objectId: id })
  expect(journey.data.records[0]).toMatchObject({
    type: 'update_status',
    updateStatus: 2,
    creatorName: '林晓彤',
  })
})

it('lists a task under the name that its record was given on the way', async () => {
  await submitCustomer('湖州审批机械有限公司')
  await client.become()
  // The taskId is kept from before the renaming, to show afterwards that it is still the same task
  // and not a new one.
  const { procInsId: processInstanceId, taskId } = await taskOf('湖州审批机械有限公司')
  const { defineFormList } = await get<{ defineFormList: Field[] }>('/crm/customer/form')
  const field = defineFormList.find(({ systemField }) => systemField === 'name')!
  await client.call('PUT', '/crm/reviewHistory/updateCustomer', {
    processInstanceId,
    customerDetailList: [{ defineFormId: field.id, defineFormContent: '湖州审批装备有限公司' }],
  })
  // The list asks the process for its subject name each time it is built, so the new name shows up
  // without any change to the task.
  expect((await taskOf('湖州审批装备有限公司')).taskId).toBe(taskId)
})

it('lets nobody act on what is not theirs, is done, or is suspended', async () => {
  await submitCustomer('嘉兴审批机械有限公司')
  await client.become()
  const task = await taskOf('嘉兴审批机械有限公司')
  await client.become(samplePeople.salesperson)
  // The salesperson sends valid ids but is not among the candidates of the step.
  expect(await act('complete', task)).toMatchObject({ code: 500, success: 1 })

  await client.become()
  // While the flow is suspended, even its rightful handler cannot complete the task, and up is the
  // only operation that the list still offers.
  await act('up', task)
  expect((await act('complete', task)).code).toBe(500)
  expect((await taskOf('嘉兴审批机械有限公司')).operationList.map(({ type }) => type)).toEqual(['up'])
  await act('cancelUp', task)
  expect((await act('reject', task)).code).toBe(200)
  // The same call as the line before, now refused because the first one has closed the step.
  expect((await act('reject', task)).code).toBe(500)
  // The history is compared as a whole, so a refused call that left a step behind would make this
  // fail.
  expect(await outcomes(task)).toEqual([0, 8, 9, 3, -1])
})

it('sends a record back to be mended, and takes it up again where it was', async () => {
  const id = await submitCustomer('绍兴审批机械有限公司')
  await client.become()
  const task = await taskOf('绍兴审批机械有限公司')
  // The flag has to be the boolean true, since the server compares it strictly. It makes the flow
  // return to this node after the mending instead of taking another way.
  await act('rebut', task, { rejectSubmitGoBackThisTask: true, comment: '缺少地址' })
  expect(await statusOf(id)).toBe(3)

  await client.become(samplePeople.salesperson)
  const notices = await post<{ records: object[] }>('/system/consoleMessage/page', { isRead: 0 })
  expect(notices.data.records[0]).toMatchObject({
    content: '林晓彤驳回了您提交的 <b>绍兴审批机械有限公司</b>：缺少地址',
  })
  // The mending is a task of category 2 in the submitter's list, apart from the approvals in
  // category 1.
  expect(await taskOf('绍兴审批机械有限公司', 2)).toMatchObject({ taskName: '发起人修改' })
  // Saving the customer, even with no changed fields, is what ends the mending; no call to
  // complete is made.
  await client.call('PUT', '/crm/customer', { id, customerDetailList: [] })
  expect(await taskOf('绍兴审批机械有限公司', 2)).toBeUndefined()
  await client.become()
  expect(await taskOf('绍兴审批机械有限公司')).toMatchObject({ taskName: '客户审核' })
  // The last entry is undefined because the approval is open again as a new step, while the
  // earlier steps stay in the history.
  expect(await outcomes(task)).toEqual([0, 12, 13, undefined])
})

it('a refused order is filled in by nobody, and sent in again only by whoever has done so before', async () => {
  await client.become()
  // Any sample contract will do whose task offers more than one operation, so the test depends on
  // the seeds having one in the manager's list.
  const order = (await tasks()).find(
    ({ deployForm, operationList }) => deployForm.type === 'contract' && operationList.length > 1,
  )!
  const { data } = await get<{ data: { id: string; creatorUser: { name: string } } }>(
    `/crm/reviewHistory/contractDetail?processInstanceId=${order.procInsId}`,
  )
  // Sends no contents, only the process, because the test is about whether filling in is allowed
  // at all.
  const fillIn = () =>
    client.call('PUT', '/crm/reviewHistory/updateContract', { processInstanceId: order.procInsId })
  const status = async () => (await get<{ status: number }>(`/crm/contract/${data.id}`)).status
  const sold = async () => (await get<{ contractNum: number }>('/crm/count/saleCount')).contractNum
  const before = await sold()
  expect(await fillIn()).toMatchObject({ code: 200 })
  await act('reject', order, { comment: '毛利 <8%' })
  // A refused contract drops out of the sales count, by exactly one.
  expect(await sold()).toBe(before - 1)
  expect(await fillIn()).toMatchObject({ code: 500, msg: '该任务已被处理，请刷新后查看' })
  // The manager did not submit this order, so saving it must leave the status at 3. The same call
  // by its creator further down brings it to 1.
  await client.call('PUT', '/crm/contract', { id: data.id })
  expect(await status()).toBe(3)

  const users = await get<{ name: string; phone: string }[]>('/system/user/formList')
  // Clients sign in by phone number, but the contract gives only the name of its creator, hence
  // the detour through the user list.
  await client.become(users.find(({ name }) => name === data.creatorUser.name)!.phone)
  const notices = await post<{ records: object[] }>('/system/consoleMessage/page', { isRead: 0 })
  // Notices are shown as markup, so a "<" typed into a comment has to arrive escaped.
  expect(notices.data.records[0]).toMatchObject({ content: expect.stringContaining('：毛利 &lt;8%') })
  await client.call('PUT', '/crm/contract', { id: data.id })
  expect(await status()).toBe(1)
  const journey = await post<{ records: object[] }>('/crm/contract/eventPage', { objectId: data.id })
  expect(journey.data.records[0]).toMatchObject({ type: 'update_status', updateStatus: 1 })
})

it('goes on to the handlers who were named, and back to a node that it has passed', async () => {
  await client.become()
  const order = (await tasks()).find(
    ({ deployForm, operationList }) => deployForm.type === 'contract' && operationList.length > 1,
  )!
  const users = await get<{ id: string; phone: string }[]>('/system/user/formList')
  const seller = users.find(({ phone }) => phone === samplePeople.salesperson)!
  const nodes = order.operationList.find(({ type }) => type === 'assign')!.taskInList!
  // The selectValue decides the shape of the answer: ASSIGNEE takes a single id, USERS a list of
  // ids, as the values sent to complete show.
  expect(nodes.map(({ selectValue }) => selectValue)).toEqual(['ASSIGNEE', 'USERS'])
  const [terms, delivery] = nodes.map(({ taskKey }) => taskKey)
  await act('complete', order, { values: { [terms!]: seller.id, [delivery!]: [seller.id] } })

  await client.become(samplePeople.salesperson)
  const next = await taskOf(order.processInstanceName)
  expect(next.taskName).toBe('条款复核')
  // The task is sent whole as the body, since the server finds the process by its procInsId. Each
  // node comes back with its key as id, which return then expects as targetKey.
  const [target] = (await post<{ id: string; name: string }[]>('/flowable/task/returnList', next)).data
  await act('return', next, { targetKey: target!.id })
  await client.become()
  expect((await taskOf(order.processInstanceName)).taskName).toBe(target!.name)
})

it('tells whoever has to act, and again when somebody urges', async () => {
  await client.become()
  const unread = () => get<number>('/system/consoleMessage/unReadCount')
  const before = await unread()
  await submitCustomer('湖州 A<B 机械有限公司')
  await client.become()
  const task = await taskOf('湖州 A<B 机械有限公司')
  await client.become(samplePeople.salesperson)
  await act('reminder', task, { comment: '第一次' })
  await act('reminder', task, { comment: '第二次' })
  const steps = await get<{ comment?: { comment: string } }[]>(
    `/flowable/task/processTaskList?procInsId=${task.procInsId}`,
  )
  // Urges stand after all other steps, newest first, so the second one comes before the first.
  expect(steps.slice(-2).map(({ comment }) => comment?.comment)).toEqual(['第二次', '第一次'])

  await client.become()
  // One notice for the new task and one for each of the two urges.
  expect(await unread()).toBe(before + 3)
  const notices = await post<{ records: object[] }>('/system/consoleMessage/page', { isRead: 0 })
  const { procInsId, taskId } = task
  // Record 0 is the second urge. Records 1 and 2 are the first urge and the notice of the new
  // task, whose name must be escaped.
  expect(notices.data.records.slice(1, 3)).toMatchObject([
    { title: '催办提醒', jsonStr: { procInsId, taskId } },
    { content: expect.stringContaining('A&lt;B'), jsonStr: { procInsId, taskId } },
  ])
})

it('tells whoever has submitted something of the decision, and of a comment', async () => {
  const id = await submitCustomer('湖州消息机械有限公司')
  const follow = await post<string>('/crm/customer/follow', { objectId: id, follow: { content: '已联系' } })
  await client.become()
  await act('complete', await taskOf('湖州消息机械有限公司'))
  await post('/crm/eventComment', { eventId: follow.data, content: '带上样件' })

  await client.become(samplePeople.salesperson)
  const { data } = await post<{ records: object[] }>('/system/consoleMessage/page', { isRead: 0 })
  // Newest first: the comment was made after the decision. Both notices lead to the follow-up by
  // its id.
  expect(data.records.slice(0, 2)).toMatchObject([
    { scene: 'eventCommentReply', jsonStr: { id: follow.data } },
    { scene: 'complete', jsonStr: { id: follow.data, type: 'follow' } },
  ])
})

it('has the same tasks in the same order at any hour', async () => {
  // Registered before the clock is touched, so that the real one comes back even when an
  // expectation fails.
  onTestFinished(() => void vi.useRealTimers())
  const told: string[][] = []
  for (const hour of [0, 7, 12, 15, 23]) {
    // Only Date is replaced; timers keep running, so nothing that waits on them gets stuck. The
    // client is opened after this, so that its data is made at the pretended hour.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 23, hour, 40) })
    client = openClient()
    await client.become()
    told.push((await tasks()).map(({ taskId, processInstanceName }) => taskId + processInstanceName))
  }
  // Without this, five empty lists would count as equal and the test would prove nothing.
  expect(told[0]!.length).toBeGreaterThan(10)
  expect(told).toEqual(told.map(() => told[0]))
})
