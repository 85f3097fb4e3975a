/** What lists can be narrowed by beside their defined fields: the sections of the filter panel. */
import { t } from '@/config/i18n'
import type { RecordName } from '@/config/records'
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
import { useRootStore } from '@/store/root'
import type { Chip, Chosen, FilterSection } from '@/util/filters'
import { setMoney } from '@/util/money'
import { accounts, stages } from './filterSources'

/** What a list holds; clues that nobody has been given yet are listed by themselves. */
export type ListType = RecordName | 'toClue'

/** What the list's screen knows of the choices. */
export interface ListChoices {
  /** The pools that clues can be taken from. */
  pools?: readonly Chip[]
  /**
   * The chips of the ticketTemplateTypeId section, which stands in the ticket list alone; left
   * out, that section is still there but has none.
   */
  ticketTypes?: readonly Chip[]
  /** Of the chosen type of ticket. */
  templates?: readonly Chip[]
  /** They are said by the view. */
  isTemplateFixed?: boolean
  /** The data scope of the view that is shown. */
  viewScope?: string
}

/**
 * Turns a table of names, or of entries with a title, into chips in the order of Object.entries,
 * so whole-number keys come first and ascending. Ids become strings whatever the key was, which is
 * why a hidden one is given as '3' and not 3. Entries with an empty name are dropped: { 0: '否', 1:
 * '是' } gives the ids '0' and '1'.
 */
const chipsOf = (table: Vocabulary<string | { title: string }>, hidden?: string): Chip[] =>
  Object.entries(table)
    .map(([id, entry]) => ({ id, name: typeof entry === 'string' ? entry : entry.title }))
    .filter(({ id, name }) => name && id !== hidden)

/**
 * Shared by both sections with the key isMake: the one of plans, which has its own send, and the
 * one of customers and clues.
 */
const noOrYes = chipsOf({ 0: '否', 1: '是' })
/** How far calls are written out. */
const voiceStates = { 0: '未转换', 2: '转换中', 3: '转换完成', 4: '转换失败' }

/** Follows of my own count by my name; those of everybody by the names that are chosen, if any. */
function sendAttention(values: string[], { followers = [] }: Chosen) {
  // A user without an id gives an empty string here, so that the list below holds nothing but
  // strings.
  const { id: userId = '' } = useRootStore().knownUser
  const isMine = values.includes('mine')
  const isAll = values.includes('all')
  // Followers picked while 'all' was on may still be among the chosen; they count for nothing once
  // it is off.
  const users = isAll ? followers : []
  // With the user id 'u': 'mine' alone gives 1 and ['u']; 'all' alone gives 1 and the picked
  // followers. Both together with '7' picked give ['7', 'u'], and with nobody picked an empty
  // list, because everybody's follows already include one's own. Neither gives 0 and an empty
  // list. The Set keeps a user who picked themselves from being sent twice.
  return {
    isAttention: Number(isMine || isAll),
    attentionUserId: isMine && (!isAll || users.length) ? [...new Set([...users, userId])] : users,
  }
}

/** As a number, but for a bound that was not typed. */
const thousandths = (typed: string) => typed && Number(setMoney(typed))

/**
 * These three share the tags, the creator and the stages of clues, and are part of the followed
 * lists below, so a name added here gains all of those sections.
 */
export const clues: ListType[] = ['clue', 'cluePool', 'toClue']
/**
 * Besides the two sections on follows, this decides who has the 放弃时间 range: all of these but
 * 'clue', which has 领取时间 under the same key.
 */
const followed: ListType[] = ['customer', 'contacts', 'opportunity', ...clues]
/**
 * They share the time, the account and the way of payment; the range of amounts they share with
 * invoices too.
 */
const collections: ListType[] = ['collection', 'plan']
/**
 * Lists that are not named here take the translated general title.
 */
const creationTitles: Partial<Record<ListType, string>> = { call: '通话日期', sms: '发送时间' }

/** Every section, from the top down, with the lists that have it: all of them unless told otherwise. */
const table = (
  list: ListType,
  { pools = [], ticketTypes = [], templates = [], isTemplateFixed, viewScope = '' }: ListChoices,
): (FilterSection & { lists?: ListType[] })[] => [
  { key: 'tagIdList', title: '标签', kind: 'tags', lists: clues },
  {
    key: 'attention',
    title: '关注',
    kind: 'several',
    chips: chipsOf({ mine: '我关注的', all: '全部' }),
    send: sendAttention,
    lists: followed,
  },
  {
    key: 'followers',
    kind: 'staff',
    placeholder: '请选择员工',
    scope: viewScope,
    // Must agree with sendAttention, which reads the followers under this same condition. Before
    // anything is chosen attention is undefined, and the section stays hidden.
    when: chosen => Boolean(chosen.attention?.includes('all')),
    members: [],
    lists: followed,
  },
  { key: 'status', title: '状态', kind: 'several', chips: chipsOf(clueStatus), lists: ['clue'] },
  { key: 'status', title: '状态', kind: 'several', chips: chipsOf(clueStatus, '3'), lists: ['cluePool'] },
  {
    key: 'creationTime',
    title: creationTitles[list] ?? t('crm.screeningConditions5'),
    kind: 'range',
    // the last week is offered, and counts once it is confirmed
    start: ['call', 'sms', 'follow'].includes(list) ? ['', '', '7'] : undefined,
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
    chips: noOrYes,
    // One choice goes out under two names: ['1'] is sent as isMake ['1'] and isArrival '1'. With
    // an empty choice isArrival is undefined.
    send: isMake => ({ isMake, isArrival: isMake[0] }),
    lists: ['plan'],
  },
  { key: 'companyInvoiceId', title: '公司收款账户', kind: 'several', chips: accounts, lists: collections },
  {
    key: 'arrivalWay',
    title: '回款方式',
    kind: 'several',
    chips: chipsOf(arrivalWayType),
    lists: collections,
  },
  { key: 'status', title: '状态', kind: 'several', chips: chipsOf(circleStatus), lists: ['invoice'] },
  {
    key: 'makeItem',
    title: '开票项目',
    kind: 'several',
    chips: chipsOf(invoicingProject),
    lists: ['invoice'],
  },
  { key: 'type', title: '开票类型', kind: 'several', chips: chipsOf(invoicingType), lists: ['invoice'] },
  {
    key: 'invoiceType',
    title: '发票类型',
    kind: 'several',
    chips: chipsOf(invoiceType),
    lists: ['invoice'],
  },
  {
    key: 'money',
    title: '开票金额',
    kind: 'inputs',
    placeholders: ['最小值', '最大值'],
    unit: '￥',
    isNumber: true,
    // A maximum below the minimum is emptied and the minimum stays: ['500', '100'] becomes ['500',
    // '']. Equal bounds are kept. They are compared as numbers, since as text '9' would come after
    // '10'.
    settle: ([min = '', max = '']) => [min, Number(min) > Number(max) ? '' : max],
    // An empty bound goes out as an empty string and not as 0, which would be a bound of its own.
    send: ([min = '', max = '']) => ({ moneyMin: thousandths(min), moneyMax: thousandths(max) }),
    lists: [...collections, 'invoice'],
  },
  {
    key: 'processId',
    title: '商机阶段',
    kind: 'several',
    chips: stages('opportunity'),
    lists: ['opportunity'],
  },
  {
    key: 'processTime',
    title: '阶段变更时间',
    kind: 'range',
    members: ['processSwitchTimeBeginTime', 'processSwitchTimeEndTime'],
    lists: ['opportunity'],
  },
  { key: 'filterStatus', title: '类型', kind: 'one', chips: chipsOf(callTypes), lists: ['call'] },
  { key: 'filterStatus', title: '类型', kind: 'one', chips: chipsOf(smsTypes), lists: ['sms'] },
  {
    key: 'filterStatus',
    title: '状态',
    kind: 'several',
    chips: chipsOf(ticketStatusData, '4'),
    asTapped: true,
    lists: ['ticket'],
  },
  {
    key: 'isTrans',
    title: '语音转文字',
    kind: 'one',
    chips: chipsOf(voiceStates),
    members: ['isTrans'],
    lists: ['call'],
  },
  {
    key: 'isConnect',
    title: '是否接通',
    kind: 'one',
    chips: chipsOf({ 0: '未接通', 1: '已接通' }),
    members: ['isConnect'],
    lists: ['call'],
  },
  {
    key: 'isAiQuality',
    title: '是否AI质检',
    kind: 'one',
    chips: chipsOf({ 0: '未质检', 1: '已质检' }),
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
  {
    key: 'source',
    title: '导入方式',
    kind: 'several',
    chips: chipsOf({ api: '接口导入', user: '手动导入' }),
    lists: ['arrival'],
  },
  { key: 'processorId', title: '处理人', kind: 'staff', placeholder: '请选择处理人', lists: ['ticket'] },
  {
    key: 'ticketTemplateTypeId',
    title: '工单类型',
    kind: 'one',
    chips: ticketTypes,
    disabled: isTemplateFixed,
    lists: ['ticket'],
  },
  {
    key: 'templateId',
    title: '工单模板',
    kind: 'one',
    chips: templates,
    disabled: isTemplateFixed,
    members: ['templateId'],
    lists: ['ticket'],
  },
  { key: 'isMake', title: '是否成交', kind: 'one', chips: noOrYes, lists: ['customer', 'clue', 'cluePool'] },
  { key: 'processId', title: '线索阶段', kind: 'several', chips: stages('clue'), lists: clues },
  { key: 'poolIdList', title: '公海池', kind: 'several', chips: pools, lists: ['clue'] },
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

/**
 * The table is built anew at each call with the choices as they are then, so a caller whose pools,
 * types or templates change has to call again. Building it asks the server for nothing: accounts
 * and stages are handed over as functions. A section without lists belongs to every list, which
 * holds for creationTime alone. Several keys occur more than once, but their lists do not overlap,
 * so a list gets at most one section for each key; keep it so when adding one. A plan, for
 * example, gets creationTime, arrivalTime, isMake, companyInvoiceId, arrivalWay and money.
 */
export const sectionsOf = (list: ListType, choices: ListChoices = {}): FilterSection[] =>
  table(list, choices).filter(({ lists }) => lists?.includes(list) ?? true)
