/** The user's notices, and what each is about. */
import type { NoticeData, NoticePayload } from '@/mixins/screens/notifyJump'
import { JSONparse } from '@/util/data'

export interface Notice {
  id: string
  title?: string
  /** Rich text. */
  content?: string
  createTime?: string
  isRead: 0 | 1
  /** What raised it. */
  scene?: string | null
  associateType?: string
  /** The record, or its JSON text. */
  jsonStr?: NoticeData | string | null
}

/** Sent as `associateType`; an empty text asks for all. */
export const listType = [
  { id: '', name: '全部' },
  { id: 'crm', name: 'CRM系统' },
  { id: 'corp', name: '企微助手' },
  { id: 'flowable', name: '待办事项' },
  { id: 'ticket', name: '工单系统' },
  { id: 'system', name: '系统通知' },
]

/** The kind of what a notice is about; the first that applies. */
const kinds: { kind: string; applies: (scene: string, associateType?: string) => boolean }[] = [
  { kind: 'ticket', applies: scene => ['ticketAssign', 'ticketReply', 'ticketStop'].includes(scene) },
  { kind: 'pending', applies: (scene, type) => scene === 'pendingApproval' || type === 'flowable' },
  {
    kind: 'customer',
    applies: scene => ['customerTransfer', 'customerRetrieve', 'commonNotice'].includes(scene),
  },
  { kind: 'invoice', applies: scene => scene === 'approvalFollowPrompt' },
  { kind: 'schedule', applies: scene => scene.includes('schedule') },
  {
    kind: 'follow',
    applies: scene => (scene.includes('Follow') && !scene.includes('NextFollow')) || scene.includes('task'),
  },
]

export function toPayload({ scene, associateType, jsonStr }: Notice): NoticePayload {
  const raisedBy = scene ?? ''
  const data = JSONparse<NoticeData>(jsonStr) || {}
  const isTask = raisedBy === 'taskReminder'
  return {
    type: kinds.find(({ applies }) => applies(raisedBy, associateType))?.kind ?? raisedBy,
    scene: isTask ? (Number(data.taskCategory) === 2 ? 'processor' : '') : raisedBy,
    data,
    allotUserId: data.allotUserId,
  }
}
