/** The words in which the app and the server speak of a flow: what can be done with a task, and what came of it. */
import { contractText } from './businessTypes'
import type { GlyphName } from './glyphs'
import { frozen, lookup, vocabulary, type Code } from './vocabulary'

/**
 * The ids are the server's, and not what they say in English: "reject" sends a task back to an earlier node,
 * "refuse" rejects it.
 */
export const OPERATION_TYPE = frozen([
  { id: 'agree', name: '同意', color: '#10C6B3' },
  { id: 'refuse', name: '拒绝', color: '#FF3D3A' },
  { id: 'rebut', name: '驳回', color: '#FF3D3A' },
  { id: 'reject', name: '退回', color: '#FF9A2B' },
  { id: 'transfer', name: '转办', color: '#a11f85' },
  { id: 'up', name: '挂起', color: '#90a1b9' },
  { id: 'assign', name: '分配', color: '#46a4c9' },
  { id: 'edit', name: '填写', color: '#2c6ee5' },
  { id: 'signIn', name: '签到', color: '#2c6ee5' },
  { id: 'signOut', name: '签退', color: '#AFB2BA' },
])

export type OperationId = (typeof OPERATION_TYPE)[number]['id']

type OperationLook = Partial<(typeof OPERATION_TYPE)[number]>

/** The name and the colour of an operation; neither for one that the app does not know. */
export const findOperateData = (id: string): OperationLook => OPERATION_TYPE.find(row => row.id === id) ?? {}

export interface CommentKind {
  label: string
  color: string
  icon: GlyphName
}

const comment = (label: string, color: string, icon: GlyphName): CommentKind => ({ label, color, icon })

/** What came of a node of a flow. */
export const commentType = vocabulary<CommentKind>({
  '-1': comment('已结束', '#2c6ee5', 'flag'),
  0: comment('已创建', '#2c6ee5', 'plus'),
  1: comment('已通过', '#10C6B3', 'tick'),
  2: comment('已退回', '#FF9A2B', 'back'),
  3: comment('已拒绝', '#FF3D3A', 'cross'),
  4: comment('委派于', '#2c6ee5', 'hand-over'),
  5: comment('转交于', '#2c6ee5', 'hand-over'),
  6: comment('已拒绝', '#FF3D3A', 'cross'),
  7: comment('已跳过', '#10C6B3', 'tick'),
  8: comment('已挂起', '#90A1B9', 'pause-bars'),
  9: comment('取消挂起', '#2c6ee5', 'pause-bars'),
  10: comment('驳回到开始', '#FF3D3A', 'to-start'),
  11: comment('流程重启', '#2c6ee5', 'plus'),
  12: comment('驳回到发起人', '#FF3D3A', 'cross'),
  13: comment('重新提交', '#2c6ee5', 'plus'),
})

/** Of a node that is still open. */
export const waiting: CommentKind = comment('待审核', '#ffb71d', 'time-fill')

/** An urge stands in the history as an entry of its own, and names the node that it urged. */
export const isUrge = (type: Code): boolean => String(type) === '16'

interface Reviewed {
  /** On the badge of a task. */
  label: string
  /** Of the screen. */
  title: string
}

/** The kinds of records that are reviewed. */
const reviewed = vocabulary<Reviewed>({
  customer: { label: '客户', title: '客户审核' },
  contacts: { label: '联系人', title: '联系人审核' },
  follow: { label: '跟进记录', title: '跟进记录审核' },
  contract: { label: contractText, title: `${contractText}审核` },
  approval: { label: '业务审批单', title: '审批单审核' },
  make_invoice: { label: '发票记录', title: '开票记录审核' },
  ticket: { label: '工单', title: '工单审核' },
})

interface ReviewedKind {
  /** "crm", or anything else for the ticket desk. */
  systemType?: string
  type?: string
}

export const checkProcessType = ({ systemType, type }: ReviewedKind): string =>
  lookup(reviewed, systemType === 'crm' ? type : 'ticket')?.label ?? ''

export const reviewTitle = (type?: string): string => lookup(reviewed, type)?.title ?? '审核详情'
