/** The nodes of a flow whose handlers the user names. */

/** One user, several users, or several departments. */
export type AssigneeKind = 'ASSIGNEE' | 'USERS' | 'DEPT'

export interface AssignNode {
  taskKey: string
  name?: string
  /** The label of the field, where it differs from the name. */
  taskName?: string | null
  selectValue: AssigneeKind | (string & {})
  /** JSON text: the ids of the users, departments and roles that may be chosen. */
  dataSource?: string | null
}

/** What a form holds for a node, under its `taskKey`. */
export interface NodeValue {
  id?: string | string[]
  /** The names that the field shows. */
  name?: string
  /** Where the chosen user was found. */
  branchId?: string
}

export type NodeValues = Record<string, NodeValue | undefined>

const wanted: Record<AssigneeKind, string> = { ASSIGNEE: '用户', USERS: '用户组', DEPT: '部门' }

/** What is to be chosen for a node; nothing for a kind that is not known. */
export const wantedFor = ({ selectValue }: AssignNode): string | undefined =>
  Object.hasOwn(wanted, selectValue) ? wanted[selectValue as AssigneeKind] : undefined

export const isNodeEmpty = (value: NodeValue | undefined): boolean => !value?.id?.length

/** Complains about the first node without a handler; an empty text when every node has one. */
export function nodeComplaint(nodes: AssignNode[], values: NodeValues): string {
  const node = nodes.find(node => wantedFor(node) && isNodeEmpty(values[node.taskKey]))
  return node ? `【${node.name ?? ''}】请选择处理${wantedFor(node)}` : ''
}

/** What is sent: the ids, by node. */
export const nodeIds = (nodes: AssignNode[], values: NodeValues): Record<string, NodeValue['id']> =>
  Object.fromEntries(nodes.map(({ taskKey }) => [taskKey, values[taskKey]?.id]))
