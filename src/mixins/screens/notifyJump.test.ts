import { beforeEach, describe, expect, it, vi } from 'vitest'
import { signOutStaff } from '@/common/session'
import { listenToPush, openWaitingNotice } from '@/mixins/phone/push'
import { withQuery, type Params } from '@/shell/address'
import { phone, simulator } from '@/shell/phone'
import { storage } from '@/shell/storage'
import { useRootStore } from '@/store/root'
import { notifyJump, pushCallBack, type NoticeData, type NoticePayload } from './notifyJump'
import { personId, signIn as storeSignIn } from '@/util/signIns'

listenToPush()
const opened: string[] = []

vi.mock('@/shell/stack', async importOriginal => ({
  ...(await importOriginal<object>()),
  openScreen: (route: string, query: Params) => opened.push(withQuery(route, query)),
  redirectTo: (route: string, query: Params) => opened.push(`instead ${withQuery(route, query)}`),
}))

beforeEach(() => {
  opened.length = 0
  storage.set('notifyData', { type: 'ticket', data: { id: 'parked' } })
})

const DETAIL = '/crm/pages/customerDetail/customerDetail'

describe('notifyJump', () => {
  it.each<[type: string, scene: string, data: NoticeData, address: string | null]>([
    ['workTasks', '', { id: '1' }, '/pages/workTasks/detail?id=1'],
    ['workTasks', '', {}, null],
    ['x', 'workTasksCreate', { objectId: '2' }, '/pages/workTasks/detail?id=2'],
    ['phoneCall', '', { id: '1' }, '/crm/pages/callDetail/callDetail?id=1'],
    ['x', 'aiQualityResult', { callId: '3', id: '1' }, '/crm/pages/callDetail/callDetail?id=3'],
    ['x', 'receptionResourceFailNotice', {}, '/pages/jumpTips/jumpTips'],
    ['customer', 'wxSensitiveTrigger', { id: '1' }, '/pages/jumpTips/jumpTips'],
    [
      'pending',
      '',
      { procInsId: 'p', taskId: 't' },
      '/pages/review/reviewDetail?procInsId=p&taskId=t&taskDefKey=',
    ],
    ['pending', '', { procInsId: 'p' }, null],
    [
      'x',
      'processor',
      { procInsId: 'p', taskId: 't', taskDefKey: 'k' },
      '/pages/review/reviewDetail?procInsId=p&taskId=t&taskDefKey=k',
    ],
    ['approval', '', { id: '1' }, '/crm/pages/approvalFormDetail/approvalFormDetail?id=1'],
    ['ticket', '', { id: '1' }, '/tallwick/pages/ticketDetail/ticketDetail?id=1'],
    [
      'flowable',
      'complete',
      { systemType: 'ticket', type: 'customer', businessId: '9' },
      '/tallwick/pages/ticketDetail/ticketDetail?id=9',
    ],
    [
      'x',
      'commonNotice',
      { deSystemType: 'crm', type: 'customer', id: '1', businessId: '9' },
      `${DETAIL}?id=1`,
    ],
    ['x', 'timeout', { deSystemType: 'customer', businessId: '9' }, `${DETAIL}?id=9`],
    ['objectAttention', '', { objectType: 'customer', id: '5' }, `${DETAIL}?id=5`],
    ['x', 'customerNextFollow', { id: '1' }, `${DETAIL}?id=1`],
    ['customer', '', {}, null],
    ['x', 'contactsTransferd', { id: '1' }, '/crm/pages/contactsDetail/contactsDetail?id=1'],
    [
      'cluePool',
      'cluePoolCreateBatch',
      { poolId: '4' },
      '/crm/pages/crmList/clue?poolId=4&pageType=cluePool',
    ],
    ['cluePool', 'cluePoolCreateBatch', { id: '1' }, null],
    [
      'clue',
      'cluePoolCreate',
      { id: '1' },
      '/crm/pages/customerDetail/clueDetail?id=1&poolId=&pageType=cluePool',
    ],
    ['clueUnAllot', '', { id: '1' }, '/crm/pages/customerDetail/clueDetail?id=1'],
    ['opportunity', '', { id: '1' }, '/crm/pages/customerDetail/opportunityDetail?id=1'],
    ['make_invoice', '', { id: '1' }, '/crm/pages/invoiceDetail/invoiceDetail?id=1'],
    ['scheduleRemind', '', { id: '1' }, '/pages/schedule/detail?id=1'],
    ['x', 'eventCommentLike', { id: '1' }, '/crm/pages/followUpRecordDetails/followUpRecordDetails?id=1'],
    ['contract', '', { id: '1' }, '/crm/pages/contractDetail/contractDetail?id=1&pageType=finally'],
    [
      'x',
      'contractExpireWarn',
      { id: '1' },
      '/crm/pages/contractDetail/contractDetail?id=1&pageType=finally',
    ],
    ['/autoTicket', '', {}, 'instead /tallwick/pages/autoTicket/ticketList'],
    ['sop', '', {}, 'instead /qwAssistant/pages/sop/sop'],
    ['unheardOf', '', { id: '1' }, null],
  ])('takes %s %s %j to %s', (type, scene, data, address) => {
    notifyJump({ type, scene, data: JSON.stringify(data) })
    expect(opened.map(text => text.replace(/[?&]appId=$/, ''))).toEqual(address ? [address] : [])
    expect(storage.get('notifyData')).toBeUndefined()
  })

  it.each<[NoticePayload, string | null]>([
    [
      { type: 'ticket', data: { id: '1' }, allotUserId: '8' },
      '/qwAssistant/pages/addCustomer/addCustomer?allotUserId=8',
    ],
    [{ database: '/verbalTrick' }, '/qwAssistant/pages/database/verbalTrick?sourceType=3'],
    [{ database: 'basicLibrary' }, '/qwAssistant/pages/database/database?sourceType=2'],
    [
      { database: 'friends', friendsId: '6' },
      '/qwAssistant/pages/goodFriend/friendDetails?id=6&typeId=friend',
    ],
    [{ database: 'constructor' }, null],
    [{ scene: 'complete' }, null],
    [{ type: null, database: null }, null],
  ])('takes the assistant notice %j to %s', (payload, address) => {
    notifyJump(payload)
    expect(opened).toEqual(address ? [`instead ${address}`] : [])
  })

  it('opens a notice of which the server knows no scene', () => {
    notifyJump({ type: 'ticket', scene: null, data: { id: '1' } })
    expect(opened).toEqual(['/tallwick/pages/ticketDetail/ticketDetail?id=1&appId='])
  })

  it('returns to the interrupted screen with all that the notice holds', () => {
    const notice = { type: 'redirect', data: { id: '1', name: 'A&B' } }
    notifyJump(notice)
    storage.set('curRoute', 'pages/schedule/detail')
    notifyJump(notice)
    expect(opened).toEqual(['/pages/schedule/detail?id=1&name=A%26B&appId='])
  })

  it('opens a notice that waits, once', () => {
    notifyJump()
    notifyJump()
    expect(opened).toEqual(['/tallwick/pages/ticketDetail/ticketDetail?id=parked&appId='])
  })
})

it('opens the stored ticket notice', () => {
  expect(pushCallBack()).toBe(false)
  storage.set('noticeData', { type: 'ticket', data: '{"id":"7"}' })
  pushCallBack()
  pushCallBack('customer', { id: '7' })
  expect(opened).toEqual(['/tallwick/pages/ticketDetail/ticketDetail?id=7&appId='])
})

const signIn = (id?: string) => {
  const user = id && { id, companyId: '1' }
  storeSignIn('staff', `of ${id}`, user ? { person: personId('staff', user) } : {})
  storage.set('userInfo', user)
}
const tapNotice = () => simulator.push('click', { payload: { type: 'ticket', data: { id: 'tapped' } } })
const openByLink = () => storage.set('notifyData', { type: 'ticket', data: '{"id":"tapped"}' })

it.each<[who: string, came: (() => void)[], next: string | undefined, isOpened: boolean]>([
  ['who was signed in', [() => signIn('5'), tapNotice, signOutStaff], '5', true],
  ['who was last', [() => signIn('5'), signOutStaff, tapNotice], '5', true],
  ['nobody else', [() => signIn('5'), signOutStaff, tapNotice], '6', false],
  [
    'nobody else after another sign-in, either',
    [() => signIn('5'), tapNotice, () => signIn('6')],
    '6',
    false,
  ],
  ['nobody else, though the server never said who was last', [signIn, signOutStaff, tapNotice], '6', false],
  ['nobody yet whom the server has not named', [() => signIn('5'), tapNotice], undefined, false],
  ['whoever is next, when a link has brought it', [() => signIn('5'), signOutStaff, openByLink], '6', true],
])('opens a notice that waits to %s', async (_who, came, next, isOpened) => {
  for (const event of came) event()
  const root = useRootStore()
  root.initState = true
  root.setUserInfo(next ? { id: next, name: '林悦' } : {})
  vi.spyOn(root, 'getPersonal').mockRejectedValue(new Error('offline'))
  await openWaitingNotice()
  expect(opened).toEqual(isOpened ? ['/tallwick/pages/ticketDetail/ticketDetail?id=tapped&appId='] : [])
  expect(storage.get('notifyData') === undefined).toBe(next !== undefined)
})

describe('push messages', () => {
  const TICKET = '/tallwick/pages/ticketDetail/ticketDetail?id=7&appId='
  const notice = { type: 'ticket', data: { id: '7' } }

  beforeEach(() => {
    vi.useFakeTimers()
    return () => vi.useRealTimers()
  })

  it.each([
    ['a notice', notice],
    ['a notice as JSON', JSON.stringify(notice)],
    ['a notice of our own notification', JSON.stringify({ title: 'T', data: notice })],
  ])('opens %s after a tap, or lets it wait for the first tab', async (_case, payload) => {
    simulator.push('click', { payload })
    vi.runAllTimers()
    expect(opened).toEqual([])
    expect(storage.get('notifyData')).toEqual(notice)

    useRootStore().initState = true
    simulator.push('click', { payload })
    vi.advanceTimersByTime(199)
    expect(opened).toEqual([])
    vi.advanceTimersByTime(1)
    await vi.dynamicImportSettled()
    expect(opened).toEqual([TICKET])
  })

  it('shows what arrives while the app runs, as text, and opens it after a tap', async () => {
    const notify = vi.spyOn(phone, 'notify')
    simulator.push('receive', { type: 'other', payload: notice })
    expect(notify).not.toHaveBeenCalled()

    const message = { type: 'receive', title: '工单', content: '&lt;b&gt;新&lt;/b&gt;工单', payload: notice }
    simulator.push('receive', message)
    const shown = notify.mock.calls[0]![0]
    expect(shown).toMatchObject({ title: '工单', content: '新工单' })

    useRootStore().initState = true
    simulator.push('click', shown)
    vi.runAllTimers()
    await vi.dynamicImportSettled()
    expect(opened).toEqual([TICKET])
  })
})
