/** What lists can be narrowed by beside their defined fields: the sections of the filter panel. */
import { t } from '@/config/i18n'
import {
  arrivalWayType,
  callTypes,
  circleStatus,
  clueStatus,
  invoiceType,
  invoicingProject,
  invoicingType,
  smsTypes,
  ticketStatusData,
} from '@/config/statuses'
import type { Vocabulary } from '@/config/vocabulary'
import type { DefineFormVo } from '@/util/defineForm/model'
import { setMoney } from '@/util/money'

/** The kinds of lists; of clues there are three, since those in work, in the pool and unassigned differ. */
export type ListType =
  | 'customer'
  | 'contacts'
  | 'clue'
  | 'cluePool'
  | 'toClue'
  | 'opportunity'
  | 'agent'
  | 'deputy'
  | 'contract'
  | 'quotation'
  | 'quotation_particular'
  | 'collection'
  | 'plan'
  | 'invoice'
  | 'ticket'
  | 'call'
  | 'sms'
  | 'follow'
  | 'arrival'
  | 'approval'

export interface Chip {
  id: string
  name: string
}

/** Chips that the list's screen or the server provides. */
export type ChipSource =
  'pools' | 'voices' | 'ticketTypes' | 'templates' | 'accounts' | 'stages' | 'clueStages'

/** By section: ids, the ends of a range, or a single text. */
export type Chosen = Partial<Record<string, string[]>>

/** What a section asks with. */
export type FilterWidget =
  | { kind: 'one'; source: readonly Chip[] | ChipSource }
  | {
      kind: 'several'
      source: readonly Chip[] | ChipSource
      /** Sent in the order of the taps. */ asTapped?: true
    }
  | { kind: 'staff'; placeholder: string; /** Only those whom the view's scope takes in. */ inView?: true }
  | { kind: 'inputs'; placeholders?: string[]; unit?: string; isNumber?: true }
  | { kind: 'address'; /** The country, and the levels below it. */ levels: DefineFormVo[] }
  | { kind: 'range' | 'days' | 'region' | 'tags' }

export type FilterSection = FilterWidget & {
  /** Keeps the choice. */
  key: string
  /** Without one the section goes on with that above it. */
  title?: string
  /** The members of the record that take the texts one by one. Without them `key` takes them as a list. */
  members?: string[]
  send?: (values: string[], chosen: Chosen, userId: string) => object
  /** Shown only then. */
  when?: (chosen: Chosen) => boolean
}

const chipsOf = (table: Vocabulary<string | { title: string }>, hidden?: string): Chip[] =>
  Object.entries(table)
    .map(([id, entry]) => ({ id, name: typeof entry === 'string' ? entry : entry.title }))
    .filter(({ id, name }) => name && id !== hidden)

const noOrYes = chipsOf({ 0: '否', 1: '是' })

/** Follows of my own count by my name; those of everybody by the names that are chosen, if any. */
function sendAttention(values: string[], { followers = [] }: Chosen, userId: string) {
  const isMine = values.includes('mine')
  const isAll = values.includes('all')
  const users = isAll ? followers : []
  return {
    isAttention: Number(isMine || isAll),
    attentionUserId: isMine && (!isAll || users.length) ? [...new Set([...users, userId])] : users,
  }
}

const clues: ListType[] = ['clue', 'cluePool', 'toClue']
const followed: ListType[] = ['customer', 'contacts', 'opportunity', ...clues]
const collections: ListType[] = ['collection', 'plan']
const creationTitles: Partial<Record<ListType, string>> = { call: '通话日期', sms: '发送时间' }

/** Every section, from the top down, with the lists that have it: all of them unless told otherwise. */
const table = (list: ListType): (FilterSection & { lists?: ListType[] })[] => [
  { key: 'tagIdList', title: '标签', kind: 'tags', lists: clues },
  {
    key: 'attention',
    title: '关注',
    kind: 'several',
    source: chipsOf({ mine: '我关注的', all: '全部' }),
    send: sendAttention,
    lists: followed,
  },
  {
    key: 'followers',
    kind: 'staff',
    placeholder: '请选择员工',
    inView: true,
    when: chosen => Boolean(chosen.attention?.includes('all')),
    members: [],
    lists: followed,
  },
  { key: 'status', title: '状态', kind: 'several', source: chipsOf(clueStatus), lists: ['clue'] },
  { key: 'status', title: '状态', kind: 'several', source: chipsOf(clueStatus, '3'), lists: ['cluePool'] },
  {
    key: 'creationTime',
    title: creationTitles[list] ?? t('crm.screeningConditions5'),
    kind: 'range',
    members: ['beginTime', 'endTime'],
  },
  { key: 'creator', title: '创建人', kind: 'staff', placeholder: '请选择创建人', lists: clues },
  {
    key: 'clueTime',
    title: '领取时间',
    kind: 'range',
    members: ['drawBeginTime', 'drawEndTime'],
    lists: ['clue'],
  },
  {
    key: 'clueTime',
    title: '放弃时间',
    kind: 'range',
    members: ['abandonBeginTime', 'abandonEndTime'],
    lists: followed.filter(other => other !== 'clue'),
  },
  {
    key: 'arrivalTime',
    title: '回款时间',
    kind: 'range',
    members: ['arrivalBeginTime', 'arrivalEndTime'],
    lists: collections,
  },
  {
    key: 'isMake',
    title: '是否回款',
    kind: 'one',
    source: noOrYes,
    send: isMake => ({ isMake, isArrival: isMake[0] }),
    lists: ['plan'],
  },
  { key: 'companyInvoiceId', title: '公司收款账户', kind: 'several', source: 'accounts', lists: collections },
  {
    key: 'arrivalWay',
    title: '回款方式',
    kind: 'several',
    source: chipsOf(arrivalWayType),
    lists: collections,
  },
  { key: 'status', title: '状态', kind: 'several', source: chipsOf(circleStatus), lists: ['invoice'] },
  {
    key: 'makeItem',
    title: '开票项目',
    kind: 'several',
    source: chipsOf(invoicingProject),
    lists: ['invoice'],
  },
  { key: 'type', title: '开票类型', kind: 'several', source: chipsOf(invoicingType), lists: ['invoice'] },
  {
    key: 'invoiceType',
    title: '发票类型',
    kind: 'several',
    source: chipsOf(invoiceType),
    lists: ['invoice'],
  },
  {
    key: 'money',
    title: '开票金额',
    kind: 'inputs',
    placeholders: ['最小值', '最大值'],
    unit: '￥',
    isNumber: true,
    send: ([min = '', max = '']) => ({ moneyMin: setMoney(min), moneyMax: setMoney(max) }),
    lists: [...collections, 'invoice'],
  },
  { key: 'processId', title: '商机阶段', kind: 'several', source: 'stages', lists: ['opportunity'] },
  {
    key: 'processTime',
    title: '阶段变更时间',
    kind: 'range',
    members: ['processSwitchTimeBeginTime', 'processSwitchTimeEndTime'],
    lists: ['opportunity'],
  },
  { key: 'filterStatus', title: '类型', kind: 'one', source: chipsOf(callTypes), lists: ['call'] },
  { key: 'filterStatus', title: '类型', kind: 'one', source: chipsOf(smsTypes), lists: ['sms'] },
  {
    key: 'filterStatus',
    title: '状态',
    kind: 'several',
    source: chipsOf(ticketStatusData, '4'),
    asTapped: true,
    lists: ['ticket'],
  },
  {
    key: 'isTrans',
    title: '语音转文字',
    kind: 'one',
    source: 'voices',
    members: ['isTrans'],
    lists: ['call'],
  },
  {
    key: 'isConnect',
    title: '是否接通',
    kind: 'one',
    source: chipsOf({ 0: '未接通', 1: '已接通' }),
    members: ['isConnect'],
    lists: ['call'],
  },
  {
    key: 'isAiQuality',
    title: '是否AI质检',
    kind: 'one',
    source: chipsOf({ 0: '未质检', 1: '已质检' }),
    members: ['isAiQuality'],
    lists: ['call'],
  },
  {
    key: 'duration',
    title: '通话时长',
    kind: 'inputs',
    placeholders: ['最小通话时长/秒', '最大通话时长/秒'],
    isNumber: true,
    members: ['startDuration', 'endDuration'],
    lists: ['call'],
  },
  {
    key: 'phoneNumber',
    title: '联系号码',
    kind: 'inputs',
    placeholders: ['请输入联系号码'],
    isNumber: true,
    members: ['phoneNumber'],
    lists: ['call'],
  },
  { key: 'q', title: '报价单编号', kind: 'inputs', members: ['q'], lists: ['quotation'] },
  {
    key: 'q',
    title: '报价单明细编号',
    kind: 'inputs',
    members: ['q'],
    lists: ['quotation_particular'],
  },
  { key: 'processorId', title: '处理人', kind: 'staff', placeholder: '请选择处理人', lists: ['ticket'] },
  { key: 'ticketTemplateTypeId', title: '工单类型', kind: 'one', source: 'ticketTypes', lists: ['ticket'] },
  {
    key: 'templateId',
    title: '工单模板',
    kind: 'one',
    source: 'templates',
    members: ['templateId'],
    lists: ['ticket'],
  },
  { key: 'isMake', title: '是否成交', kind: 'one', source: noOrYes, lists: ['customer', 'clue', 'cluePool'] },
  { key: 'processId', title: '线索阶段', kind: 'several', source: 'clueStages', lists: clues },
  { key: 'poolIdList', title: '公海池', kind: 'several', source: 'pools', lists: ['clue'] },
]

/** What another view empties. */
export const keysOfView = [
  'tagIdList',
  'creationTime',
  'creator',
  'processTime',
  'filterStatus',
  'processorId',
]

/** Left out of the record until they are used. */
export const extras = ['isConnect', 'isAiQuality', 'duration', 'phoneNumber']

export const sectionsOf = (list: ListType): FilterSection[] =>
  table(list).filter(({ lists }) => lists?.includes(list) ?? true)
