// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { samplePeople } from '../people.ts'
import { openClient } from '../testClient.ts'

/**
 * Tests plans and tasks through the same routes that the app calls, with a manager and a
 * salesperson taking turns on one client. Each test starts as the manager with a new client, and
 * as() changes who the later calls come from. So the order of the calls matters, and a test has to
 * switch back before it acts as the manager again.
 */
const { manager, salesperson } = samplePeople
let client: ReturnType<typeof openClient>
/**
 * Gives only the data of a reply; where a refusal is expected, the tests use client.call and look
 * at success.
 */
const send = async <T = unknown>(path: string, body?: object, method = 'POST') =>
  (await client.call<T>(method, path, body)).data
const as = (phone: string) => client.become(phone, '青屿自动化')

beforeEach(async () => {
  client = openClient()
  await as(manager)
})

interface Plan {
  id: string
  title: string
  isComplete: number
}

/**
 * Covers three calendar days, years away from the seeded plans, which lie around the current day.
 */
const times = { startTime: '2031-05-06 09:00:00', endTime: '2031-05-08 18:00:00' }

it('tells a colleague of a plan, of its visit and of what was said to it', async () => {
  const [colleague] = (
    await send<{ id: string; phone: string }[]>('/system/user/formList', undefined, 'GET')
  ).filter(({ phone }) => phone === salesperson)
  const customers = await send<{ records: { id: string }[] }>('/crm/customer/page', {})
  const customer = customers.records[0]!.id
  const scheduleId = await send<string>('/system/schedule', {
    ...times,
    title: '巡检',
    isOutWorker: 1,
    playersList: [colleague!.id],
    ccList: [],
    modularList: [{ modularType: 'customer', modularId: customer }],
  })

  await as(salesperson)
  const month = { startTime: '2031-05-01 00:00:00', endTime: '2031-05-31 23:59:59' }
  // A plan over several days marks each of them, not just its first.
  expect(await send('/system/schedule/myDay', month)).toEqual(['2031-05-06', '2031-05-07', '2031-05-08'])
  // The plan is an outside visit, so asking for the others must leave it out.
  expect(await send('/system/schedule/myList', { ...month, isOutWorker: '0' })).toEqual([])
  expect(await send<Plan[]>('/system/schedule/myList', month)).toMatchObject([{ title: '巡检' }])
  const visit = { id: scheduleId, scheduleResultBo: { content: '到了' } }
  await send('/system/schedule/signIn', { ...visit, lat: 30.2, lng: 120.2, signInLoc: '江陵路:青屿' })
  await send('/system/schedule/signOut', { ...visit, signOutLat: 30.2, signOutLng: 120.2 })
  await send('/system/schedule/reply', { scheduleId, content: '一切正常' })

  await as(manager)
  expect(await send(`/system/schedule/${scheduleId}`, undefined, 'GET')).toMatchObject({ isComplete: 1 })
  const talk = await send(`/system/schedule/replyList?id=${scheduleId}`, undefined, 'GET')
  // The latest comes first. The match also fixes the length, so neither signing in nor the manager
  // opening his own plan may leave an entry here.
  expect(talk).toMatchObject([{ content: '一切正常' }, { eventType: 'complete' }])
  const journey = await send('/crm/customer/eventPage', { objectId: customer, type: ['create_schedule'] })
  // The entry was recorded when the plan was made, yet it must show the results that were added
  // later.
  expect(journey).toMatchObject({
    records: [{ scheduleVo: { title: '巡检', resultVoList: [{ type: 2, content: '到了' }, { type: 3 }] } }],
  })
})

it('tells colleagues of a plan once they know of it, and once they take part in it', async () => {
  const users = await send<{ id: string; phone: string }[]>('/system/user/formList', undefined, 'GET')
  const colleague = users.find(({ phone }) => phone === salesperson)!.id
  // Reads as the salesperson and then returns to the manager, who goes on changing the plan. The
  // title filter keeps out notices about other things.
  const notices = async () => {
    await as(salesperson)
    const page = await send<{ records: { content: string }[] }>('/system/consoleMessage/page', { isRead: 0 })
    await as(manager)
    return page.records.map(({ content }) => content).filter(content => content.includes('巡检'))
  }
  const plan = { ...times, title: '巡检', playersList: [], ccList: [colleague], modularList: [] }
  const id = await send<string>('/system/schedule', plan)
  const copied = '林晓彤将计划 <b>巡检</b> 抄送给您。'
  expect(await notices()).toEqual([copied])
  const withColleague = { ...plan, id, playersList: [colleague] }
  await send('/system/schedule', withColleague, 'PUT')
  // Sent twice on purpose: the second change brings in nobody new and must not tell the colleague
  // again.
  await send('/system/schedule', withColleague, 'PUT')
  expect(await notices()).toEqual(['林晓彤给您安排了 <b>巡检</b>。', copied])
})

it('lets nobody but its handler tick off a task, and counts it for that person', async () => {
  const count = () => send<number>('/system/workTasks/myUnFinishCount', undefined, 'GET')
  // The manager has seeded tasks already, so the test compares with this count and not with fixed
  // numbers.
  const before = await count()
  const { id: userId } = await send<{ id: string }>('/system/user/getMyInfo', undefined, 'GET')
  const id = await send<string>('/system/workTasks', { title: '对账', userId, typeId: '1' })
  expect(await count()).toBe(before + 1)
  await as(salesperson)
  // 1 is a refusal and 0 a success.
  expect((await client.call('GET', `/system/workTasks/complete/${id}`)).success).toBe(1)
  await as(manager)
  expect((await client.call('GET', `/system/workTasks/complete/${id}`)).success).toBe(0)
  expect(await count()).toBe(before)
})
