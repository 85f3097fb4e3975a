/** From a notice to the screen of the record that it is about. */
import { records } from '@/config/records'
import { knownAddress, type Address } from '@/config/screens'
import { paramsOf, type Params } from '@/shell/address'
import { storage } from '@/shell/storage'
import { JSONparse } from '@/util/data'
import { navigateTo, redirectTo } from '@/util/navigate'

export interface NoticePayload {
  type?: string | null
  /** The event that raised the notice. */
  scene?: string | null
  /** The record, or its JSON text. */
  data?: NoticeData | string
  /** Set on notices of the WeCom assistant. */
  allotUserId?: string | null
  database?: string | null
  friendsId?: string
}

export interface NoticeData {
  id?: string
  objectId?: string
  businessId?: string
  callId?: string
  objectType?: string
  type?: string
  systemType?: string
  deSystemType?: string
  procInsId?: string
  taskId?: string
  taskDefKey?: string
  poolId?: string
  /** Who has given the user phone numbers to add as friends. */
  allotUserId?: string
  [field: string]: unknown
}

interface Notice {
  kind: string
  scene: string
  data: NoticeData
}

/** The kind as the targets know it. */
const kindRules: { applies: (kind: string) => boolean; kind: string | ((data: NoticeData) => unknown) }[] = [
  { applies: kind => kind === 'objectAttention', kind: data => data.objectType },
  { applies: kind => kind.includes('schedule'), kind: 'schedule' },
  { applies: kind => kind.includes('clue'), kind: 'clue' },
]

/** The kind of the record that a flow or a time limit is about. */
const ownerKind = (data: NoticeData, system: unknown) =>
  system === 'ticket' ? 'ticket' : data.type || data.objectType || system

interface SceneRule {
  scenes: string[]
  kind: string | ((data: NoticeData) => unknown)
  id?: (data: NoticeData) => string | undefined
}

/** Scenes that tell more than the kind does. */
const sceneRules: SceneRule[] = [
  {
    scenes: ['complete', 'stop', 'reject'],
    kind: data => ownerKind(data, data.systemType),
    id: data => data.id || data.businessId,
  },
  {
    scenes: ['CCTaskCreate', 'afterTimeout', 'beforeTimeout', 'timeout', 'commonNotice'],
    kind: data => ownerKind(data, data.deSystemType),
    id: data => data.id || data.businessId,
  },
  { scenes: ['eventCommentReply', 'eventCommentLike'], kind: 'follow' },
  { scenes: ['workTasksCreate'], kind: 'workTasks' },
  { scenes: ['aiQualityResult'], kind: 'phoneCall', id: data => data.callId || data.id },
  { scenes: ['contactsTransfer', 'contactsTransferd'], kind: 'contacts' },
]

/** A scene such as `customerNextFollow` names the kind itself. */
const NEXT_FOLLOW = 'NextFollow'

interface Target {
  /** Kinds; scenes, written `@scene`; or both at once, `kind@scene`. */
  on: string[]
  route: Address
  /** Members of the record that the screen is given. Without one of them nothing opens. */
  needs?: (keyof NoticeData & string)[]
  /** Members that may be missing. */
  takes?: (keyof NoticeData & string)[]
  /** What the screen is given besides. */
  also?: Record<string, string>
  /** Takes the place of the current screen. */
  replaces?: boolean
  /** Without an id the next targets are tried. */
  onlyWithId?: boolean
}

/** The first that fits is opened. */
const targets: Target[] = [
  { on: ['workTasks'], route: records.workTasks.detail, needs: ['id'], onlyWithId: true },
  { on: ['phoneCall'], route: records.call.detail, needs: ['id'], onlyWithId: true },
  { on: ['@receptionResourceFailNotice', '@wxSensitiveTrigger'], route: '/pages/jumpTips/jumpTips' },
  {
    on: ['flowable', 'taskReminder', 'pending', '@processor', '@taskReminder'],
    route: '/pages/review/reviewDetail',
    needs: ['procInsId', 'taskId'],
    takes: ['taskDefKey'],
  },
  { on: ['approval'], route: records.approval.detail, needs: ['id'] },
  { on: ['ticket'], route: records.ticket.detail, needs: ['id'] },
  { on: ['customer'], route: records.customer.detail, needs: ['id'] },
  { on: ['contacts'], route: records.contacts.detail, needs: ['id'] },
  {
    on: ['clue@cluePoolCreateBatch'],
    route: '/crm/pages/crmList/clue',
    needs: ['poolId'],
    also: { pageType: 'cluePool' },
  },
  {
    on: ['clue@cluePoolCreate'],
    route: records.clue.detail,
    needs: ['id'],
    takes: ['poolId'],
    also: { pageType: 'cluePool' },
  },
  { on: ['clue'], route: records.clue.detail, needs: ['id'] },
  { on: ['opportunity'], route: records.opportunity.detail, needs: ['id'] },
  { on: ['invoice', 'make_invoice'], route: records.invoice.detail, needs: ['id'] },
  { on: ['autoTicket', '/autoTicket'], route: '/tallwick/pages/autoTicket/ticketList', replaces: true },
  { on: ['schedule'], route: records.schedule.detail, needs: ['id'] },
  { on: ['follow'], route: records.follow.detail, needs: ['id'] },
  { on: ['sop', '/sop'], route: '/qwAssistant/pages/sop/sop', replaces: true },
  {
    on: ['@contractExpireWarn', 'contract'],
    route: records.contract.detail,
    needs: ['id'],
    also: { pageType: 'finally' },
  },
]

type AssistantScreen = (payload: NoticePayload) => [address: Address, query?: Params]

/** What the WeCom assistant's notices open, by their `database`. */
const assistantScreens = new Map<string, AssistantScreen>([
  ['database', () => ['/qwAssistant/pages/database/database', { sourceType: 1 }]],
  ['basicLibrary', () => ['/qwAssistant/pages/database/database', { sourceType: 2 }]],
  ['verbalTrick', () => ['/qwAssistant/pages/database/verbalTrick', { sourceType: 3 }]],
  [
    'friends',
    ({ friendsId }) => ['/qwAssistant/pages/goodFriend/friendDetails', { id: friendsId, typeId: 'friend' }],
  ],
  ['aiSidebar', () => ['/qwAssistant/pages/ai/index']],
])

function readData(data: NoticePayload['data']): NoticeData {
  const value = JSONparse(data)
  return typeof value === 'object' ? { ...value } : {}
}

function readNotice(payload: NoticePayload): Notice {
  const data = readData(payload.data)
  // a push message may hold anything
  const type = String(payload.type ?? '')
  const scene = String(payload.scene ?? '')
  const valueOf = (kind: string | ((data: NoticeData) => unknown)) =>
    typeof kind === 'string' ? kind : String(kind(data) || '')

  const kindRule = kindRules.find(({ applies }) => applies(type))
  const sceneRule = sceneRules.find(({ scenes }) => scenes.includes(scene))
  let kind = kindRule ? valueOf(kindRule.kind) : type
  if (sceneRule) kind = valueOf(sceneRule.kind)
  else if (scene.includes(NEXT_FOLLOW)) kind = scene.replace(NEXT_FOLLOW, '')

  const id = sceneRule?.id?.(data) || data.id || data.objectId
  return { kind, scene, data: id ? { ...data, id } : data }
}

function openRecord({ kind, scene, data }: Notice): void {
  const names = [kind, `@${scene}`, `${kind}@${scene}`]
  const target = targets.find(
    ({ on, onlyWithId }) => on.some(name => names.includes(name)) && (data.id || !onlyWithId),
  )
  if (!target) return kind === 'redirect' ? resume(data) : undefined
  const { route, needs = [], takes = [], also, replaces } = target
  if (needs.some(name => !data[name])) return
  const known = paramsOf(data)
  const query = {
    ...Object.fromEntries([...needs, ...takes].map(name => [name, known[name] ?? ''])),
    ...also,
  }
  if (replaces) redirectTo(route, query)
  else navigateTo(route, query)
}

/** Returns to the screen that a sign-in interrupted. */
function resume(data: NoticeData): void {
  const address = knownAddress(storage.text('curRoute'))
  if (address) navigateTo(address, paramsOf(data))
}

function openAssistant(payload: NoticePayload): void {
  const { allotUserId, database } = payload
  if (allotUserId) return redirectTo('/qwAssistant/pages/addCustomer/addCustomer', { allotUserId })
  const screen = assistantScreens.get(database?.replace(/^\//, '') ?? '')
  if (screen) redirectTo(...screen(payload))
}

/** Opens what a notice is about; without one, what the notice that waits from before the start is about. */
export function notifyJump(payload = storage.get<NoticePayload>('notifyData')): void {
  storage.remove('notifyData')
  if (!payload) return
  if (!payload.type || payload.allotUserId || payload.database) return openAssistant(payload)
  openRecord(readNotice(payload))
}

/** Opens the ticket of a notice, or of the one that is stored. False when there is none. */
export function pushCallBack(type?: string, data?: NoticePayload['data']): false | void {
  const notice = type ? { type, data } : storage.get<NoticePayload>('noticeData')
  if (!notice?.type) {
    storage.remove('noticeData')
    return false
  }
  const { id } = readData(notice.data)
  if (notice.type === 'ticket' && id) navigateTo(records.ticket.detail, { id })
}
