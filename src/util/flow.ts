/** Flows as the server tells them: their tasks, what can be done with one, and what happened so far. */
import { commentType, isUrge, waiting, type CommentKind } from '@/config/flow'
import { lookup, type Code } from '@/config/vocabulary'
import type { AssignNode } from './assignNodes'
import { isSameId } from './list'
import type { TimeInput } from './time'

/** What names a task, in addresses and requests alike. */
export type FlowTaskRef = {
  procInsId: string
  taskId: string
  /** The node that it stands at. */
  taskDefKey?: string
}

/** Something that the server lets the user do with a task. */
export interface FlowOperation {
  id: string
  /** An `id` of `OPERATION_TYPE`, as a rule. */
  type: string
  /** On the button, and above what the operation asks for. */
  label?: string | null
  /** The next nodes, when their handlers are to be named. */
  taskInList?: AssignNode[] | null
}

export interface FlowTask extends FlowTaskRef {
  procDefName?: string
  /** The record that it is about. */
  processInstanceName?: string
  /** The current node. */
  taskName?: string
  createTime?: TimeInput
  finishTime?: TimeInput
  /** Where the flow was started, and by whom. */
  deptName?: string
  startUserName?: string
  deployForm?: DeployForm | null
  /** "up" while the task is suspended, and who did that. */
  eventInfo?: { type?: string; creatorName?: string } | null
  /** Of a task that was handled. */
  comment?: { type?: Code } | null
  operationList?: FlowOperation[] | null
}

/** The kind of record that a flow is about. */
export interface DeployForm {
  /** "crm" or "ticket". */
  systemType?: string
  type?: string
}

interface Candidate {
  id: string
  name?: string
  /** Path of the picture. */
  outHead?: string | null
}

export interface FlowHistoryEntry extends Partial<FlowTaskRef> {
  taskName?: string
  taskCategory?: Code
  /** Who handled the node. */
  assigneeName?: string | null
  /** Departments that may handle it. */
  branchName?: string[] | null
  /** Users who may. */
  candidate?: Candidate[] | null
  /** Missing while the node is open. */
  comment?: {
    /** A key of `commentType`. */
    type: Code
    comment?: string | null
    /** Of a task that changed hands. */
    originalAssignee?: string
    delegateAssignee?: string
  } | null
  finishTime?: TimeInput
  createTime?: TimeInput
}

/** A node of a flow, with the times that it was urged. */
export interface FlowNode extends FlowHistoryEntry {
  urges: FlowHistoryEntry[]
}

/** Puts each urge under the node that it urged. */
export function foldUrges(history: FlowHistoryEntry[]): FlowNode[] {
  const isOfNode = ({ comment }: FlowHistoryEntry) => !isUrge(comment?.type)
  return history.filter(isOfNode).map(node => ({
    ...node,
    urges: history.filter(entry => !isOfNode(entry) && entry.taskId === node.taskId),
  }))
}

export const isCandidate = ({ candidate }: FlowHistoryEntry, userId?: string): boolean =>
  Boolean(candidate?.some(({ id }) => isSameId(id, userId)))

/** What came of a node, in words, colour and picture. */
export const outcomeOf = ({ comment }: FlowHistoryEntry): CommentKind | undefined =>
  comment ? lookup(commentType, comment.type) : waiting

/** Of a task that changed hands, from whom to whom. */
export function outcomeText(entry: FlowHistoryEntry): string {
  const { type, originalAssignee, delegateAssignee } = entry.comment ?? {}
  const label = outcomeOf(entry)?.label ?? ''
  return String(type) === '5' ? [originalAssignee, label, delegateAssignee].filter(Boolean).join(' ') : label
}

/** Everything about a task. */
export interface FlowRecordReply {
  hisFlowList?: FlowHistoryEntry[] | null
  operationList?: FlowOperation[] | null
  deployForm?: DeployForm | null
  /** Set while the flow is suspended. */
  up?: unknown
  /** Of a task of the ticket desk: "ticket", or the module of which a row is reviewed. */
  objectType?: string
}
