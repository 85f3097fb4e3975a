/** The sentence that tells an entry: who, did what, to what. */
import { contractText } from '@/config/businessTypes'
import { statusData } from '@/config/statuses'
import { lookup, vocabulary } from '@/config/vocabulary'
import type { CrmEvent } from './event'

/** Where the journey is shown. */
export interface JourneyPlace {
  /** "approval": of an approval form; "ticket": of a ticket; "module": of a ticket's module record. */
  modifyObject?: '' | 'approval' | 'contract' | 'opportunity' | 'ticket' | 'module'
  /** What the entries of a module record are about. */
  objectTypeName?: string
  /** Customers read it. */
  isPortal?: boolean
}

type Wording = string | ((event: CrmEvent) => string)
type Wordings = Readonly<Record<string, Wording>>

const say = (wording: Wording | undefined, event: CrmEvent): string =>
  typeof wording === 'function' ? wording(event) : (wording ?? '')

const isClue = ({ objectType }: CrmEvent) => objectType === 'clue'

/** Whose status has changed, by the kind of record. */
const statusOwners = vocabulary({
  clue: '线索',
  customer: '客户状态',
  contacts: '联系人状态',
  contract: `${contractText}状态`,
  approval: '审批单状态',
  follow: '跟进记录状态',
  make_invoice: '发票状态',
  agent: '代理商',
  ticket: '工单',
})

const finerVerbs = vocabulary({
  complete: '完成了',
  red: '已读了',
  reply: '评论了',
  like: '点赞了',
  un_like: '取消了点赞',
  collect: '收藏了',
  un_collect: '取消了收藏',
  review_reject: '审核驳回了',
  update_process: '修改了',
  restart: '重启了',
  merge: '合并了',
  be_merge: '合并了',
})

/** Customers don't know who reviews what. */
const portalVerbs = vocabulary({ ...finerVerbs, review_reject: '驳回了' })

const verbs: Wordings = {
  create: '创建了',
  create_schedule: '创建了',
  close: '关闭了',
  modify: '编辑了',
  transfer: '转移了',
  update_status: '变更为',
  follow: ({ followVo }) => (followVo?.contactsId ? '联系了' : '添加了联系记录'),
  deleted: '删除了',
  imp: '导入了',
  abandon: '放弃了',
  draw: '领取了',
  transform: '将线索转为了',
  assign: '分配了',
  losed: event => (isClue(event) ? '修改了' : '将商机阶段修改为'),
  cancelled: '作废',
  bound_friends: '绑定企微好友',
  un_bound_friends: '解绑企微好友',
  bound_wx_friends: '绑定微信好友',
  un_bound_wx_friends: '解绑微信好友',
  corp_message: '企微聊天',
  wx_message: '微信聊天',
  cooperate: '（协作）',
  modify_priority: '修改了',
  modify_status: '修改了',
  attention: '关注了',
  un_attention: '取消关注了',
  suspend: '挂起了',
  un_suspend: '取消挂起了',
  trade: '成交了',
}

/** Some actions say themselves what they are about … */
const objectsByAction: Wordings = {
  transform: '客户',
  create_schedule: '计划',
  schedule: '计划',
  update_status: ({ updateStatus }) => lookup(statusData, updateStatus)?.title ?? '',
  follow: ({ followVo }) => (followVo?.contactsId && followVo.contactsName) || '',
  losed: event => (isClue(event) ? '线索阶段' : '输单'),
  corp_message: '消息记录',
  wx_message: '消息记录',
}

const ticketParts = vocabulary({ modify_priority: '优先级', modify_status: '状态' })

/** … the others are about the record. */
const objectsByKind: Wordings = {
  clue: '线索',
  customer: ({ type }) => (type === 'transfer' ? '客户' : '客户信息'),
  contacts: '联系人信息',
  contract: `${contractText}信息`,
  approval: '审批单',
  make_invoice: '发票',
  ticket: ({ type }) => lookup(ticketParts, type) ?? '工单',
  agent: '代理商',
  deputy: '合伙人',
  opportunity: '商机',
  quotation: '报价单',
  quotation_particular: '报价单明细',
}

/** Who did it; of a change of status, whose it was. */
export function eventData(event: CrmEvent): string {
  const { type, objectType, creatorUser, creatorName } = event
  if (type === 'update_status') return lookup(statusOwners, objectType) ?? ''
  return (creatorUser ? creatorUser.name : creatorName) ?? ''
}

export function eventType(event: CrmEvent, { isPortal }: JourneyPlace = {}): string {
  const finer = isPortal ? portalVerbs : finerVerbs
  return lookup(finer, event.eventType) ?? lookup(finer, event.type) ?? say(lookup(verbs, event.type), event)
}

export function eventObj(event: CrmEvent, { modifyObject, objectTypeName = '' }: JourneyPlace = {}): string {
  if (modifyObject === 'module') return objectTypeName
  if (event.eventType === 'un_like' || event.eventType === 'un_collect') return ''
  return say(lookup(objectsByAction, event.type) ?? lookup(objectsByKind, event.objectType), event)
}
