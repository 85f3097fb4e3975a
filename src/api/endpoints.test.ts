import { beforeEach, expect, it, vi } from 'vitest'
import { storage } from '@/shell/storage'
import { crmApi } from './crm'
import { memberApi } from './member'
import { scheduleApi } from './schedule'
import { systemApi } from './system'
import { ticketApi } from './ticket'
import { wecomApi } from './wecom'
import { signIn } from '@/util/signIns'

vi.mock('@/shell/stack', () => ({ isInSight: () => false, reLaunch: vi.fn() }))

const fetch = vi.fn<(url: string, init: RequestInit) => Promise<Response>>()

beforeEach(() => {
  signIn('staff', 'token')
  vi.stubGlobal('fetch', fetch)
  fetch.mockReset().mockImplementation(async () => new Response('{"code":200,"success":0}'))
})

/** The one request that was sent: `POST /crm/clue?current=1`, and its body. */
function sent(): [string, unknown] {
  expect(fetch).toHaveBeenCalledOnce()
  const [url, { method, body }] = fetch.mock.calls[0]!
  return [`${method} ${url.split('/api')[1]}`, typeof body === 'string' ? JSON.parse(body) : body]
}

const scope = { dataPermission: 'self', dataPermissions: '7,8' }
const listQuery = () => ({ current: 2, size: 20, permission: scope, q: 'abc' })
const listBody = { current: 2, size: 20, q: 'abc' }

it.each<[string, () => Promise<unknown>, unknown?]>([
  // lists: the data scope stands in the address only, an absent part of it empty
  [
    'POST /crm/customer/page?current=2&size=20&typeDataPermission=&dataPermission=self&dataPermissions=7,8',
    () => crmApi.getCustomerList(listQuery()),
    listBody,
  ],
  [
    'POST /crm/clue/page?current=1&size=20&typeDataPermission=&dataPermission=&dataPermissions=',
    () => crmApi.getClueList({ current: 1, size: 20, dataPermission: 'flat copy' }),
    { current: 1, size: 20, dataPermission: 'flat copy' },
  ],
  [
    'POST /phone/call/page?current=2&size=20&dataPermission=self&dataPermissions=7,8',
    () => crmApi.getCallPageList(listQuery()),
    listBody,
  ],
  [
    'POST /ticket/ticket/page?current=2&size=20&dataPermission=self&dataPermissions=7,8',
    () => ticketApi.allTicketList(listQuery()),
    listBody,
  ],
  ['POST /ticket/ticket/isArchivePage', () => ticketApi.archivedTicketList(listQuery()), listBody],
  [
    'POST /corp/corpFriendsUser/page?current=1&size=20&dataPermission=self&dataPermissions=7,8',
    () => wecomApi.corpFriendsPage({ current: 1, size: 20, permissionFilter: scope, dataObj: { q: 'abc' } }),
    { q: 'abc' },
  ],
  [
    'POST /crm/arrival/page?current=1&size=20&dataPermission=all',
    () => crmApi.arrivalPage({ permission: scope }, { current: 1, size: 20, dataPermission: 'all' }),
    { permission: scope },
  ],
  [
    'POST /system/consoleMessage/page?current=1&size=20',
    () => systemApi.getMessageList({ type: 1 }, { params: { current: 1, size: 20 } }),
    { type: 1 },
  ],
  ['GET /crm/app/customer/nameInitialList?q=abc', () => crmApi.getInitialList({ q: 'abc' })],
  [
    'POST /crm/contract/countTop10?dataPermission=self',
    () => crmApi.getContractCountTop({ dataPermission: 'self', beginTime: '2026-12-01 00:00:00' }),
    { dataPermission: 'self', beginTime: '2026-12-01 00:00:00' },
  ],

  // ids in the path, and what travels beside them
  ['GET /crm/customer/12', () => crmApi.getCustomerDetail({ id: '12' })],
  ['GET /crm/customerTurnover/copy/12', () => crmApi.copyTurnover('12')],
  ['DELETE /crm/customer/12,13', () => crmApi.deletCustomer(['12', '13']), ['12', '13']],
  [
    'DELETE /crm/agent/12',
    () => crmApi.deletAgent({ id: '12', customerToAgentId: '', toAgentId: '' }),
    { id: '12', customerToAgentId: '', toAgentId: '' },
  ],
  ['DELETE /crm/processBoost/7', () => crmApi.delProcessBoost(7)],
  [
    'DELETE /ticket/ticket/batch/1,2',
    () => ticketApi.autoDelTicket({ ids: ['1', '2'] }),
    { ids: ['1', '2'] },
  ],
  ['POST /system/schedule/like/41', () => scheduleApi.scheduleLink('41')],
  ['DELETE /system/consoleMessage', () => systemApi.delMessage('12'), '12'],

  // bodies and queries of their own kind
  [
    'PUT /ticket/ticketCorpMessage?ticketId=5',
    () => ticketApi.updateAutoTicketMessage({ ticketId: '5', corpMessageIdList: ['1'] }),
    ['1'],
  ],
  ['DELETE /ticket/ticket/unfollow?ticketId=5', () => ticketApi.unfollowTicket({ ticketId: '5' }), {}],
  [
    'DELETE /phone/wxFriendsUserTag/delete/?friendsUserId=12&tagId=3',
    () => wecomApi.wxFriendsUserTagDelete('?friendsUserId=12&tagId=3'),
  ],
  [
    'GET /corp/corpFriendsUserTag/batchSave?friendsUserId=1&tagIds=3,4',
    () => wecomApi.corpFriendsUserTagSave({ friendsUserId: '1', tagIds: '3,4' }),
  ],
  ['POST /app/knowledge/read/list', () => wecomApi.knowledgeReadList()],
  ['GET /system/defineForm/formList?type=customer', () => systemApi.getDefineFormList()],
  ['GET /system/formDepend/list', () => memberApi.formDepend({ templateId: undefined })],

  // what people type stays one value, and an id one step of the path
  [
    'GET /corp/corpFriends/findByExternalUserId?externalUserId=A%26B=1%23x?%2541%2B',
    () => wecomApi.findByExternalUserId('A&B=1#x?%41+'),
  ],
  ['GET /ticket/module/..%2F..%2Fauth%2Flogout%3F', () => systemApi.getModuleDetails('../../auth/logout?')],
])('%s', async (request, call, body) => {
  await call()
  expect(sent()).toEqual([request, body])
})

it('a query keeps its scope for the next page', async () => {
  const query = listQuery()
  await crmApi.getCustomerList(query)
  expect(query).toEqual(listQuery())
})

it('a password code is asked for on behalf of the agent, if one is known', async () => {
  storage.set('agTag', 'north')
  await systemApi.sendMyPasswordCode()
  expect(sent()).toEqual(['POST /system/user/sendMyPasswordCode?tag=north', undefined])
})

it('functions whose names are put together can be called', async () => {
  for (const queue of ['all', 'archived'] as const) await ticketApi[`${queue}TicketList`]({ current: 1 })
  for (const object of ['Clue', 'Customer'] as const) await crmApi[`get${object}EventList`]({ current: 1 })
  expect(fetch).toHaveBeenCalledTimes(4)
})
