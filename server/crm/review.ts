/** What needs somebody's consent, who gives it, and what becomes of a record once it is given or refused. */
import type { User } from '../company.ts'
import {
  askedNode,
  type FlowNode,
  type FlowPlan,
  type Handlers,
  type NodeOperation,
  type Process,
  type Turn,
} from '../flow/engine.ts'
import type { Columns, JourneyEvent, Row, Store } from './store.ts'

export const WAITING = 1
export const PASSED = 2
export const REJECTED = 3

const agree: NodeOperation = { type: 'agree', label: '同意' }
const refuse: NodeOperation = { type: 'refuse', label: '拒绝' }
const rebut: NodeOperation = { type: 'rebut', label: '驳回' }
const giveBack: NodeOperation = { type: 'reject', label: '退回' }
const transfer: NodeOperation = { type: 'transfer', label: '转办' }
const edit: NodeOperation = { type: 'edit', label: '填写' }
const suspend: NodeOperation = { type: 'up', label: '挂起' }

const node = (
  key: string,
  name: string,
  operations: NodeOperation[],
  more: Partial<FlowNode> = {},
): FlowNode => ({
  key,
  name,
  selectValue: 'ASSIGNEE',
  category: 1,
  operations,
  ...more,
})

const plan = (objectType: string, name: string, nodes: FlowNode[]): FlowPlan => ({
  name,
  systemType: 'crm',
  objectType,
  nodes,
})

/** Nodes with a `taskName` are given to whom the form names, others to the superior. */
export const reviewPlans: Record<string, FlowPlan> = {
  customer: plan('customer', '客户审批', [
    node('customer_approve', '客户审核', [agree, refuse, rebut, transfer, edit, suspend], {
      taskName: '审核人',
    }),
  ]),
  contacts: plan('contacts', '联系人审批', [
    node('contacts_approve', '联系人审核', [agree, refuse, transfer]),
  ]),
  follow: plan('follow', '跟进记录审批', [node('follow_approve', '跟进批阅', [agree, refuse])]),
  contract: plan('contract', '订单审批', [
    node('contract_approve', '销售经理审批', [
      { type: 'assign', label: '同意并分配' },
      refuse,
      rebut,
      transfer,
      edit,
      suspend,
    ]),
    node('contract_terms', '条款复核', [agree, giveBack, rebut, transfer]),
    node('contract_delivery', '交付准备', [{ type: 'agree', label: '已安排' }, giveBack], {
      selectValue: 'USERS',
    }),
  ]),
  make_invoice: plan('make_invoice', '开票审批', [
    node(
      'invoice_approve',
      '开票审核',
      [agree, refuse, { type: 'edit', label: '上传催款函', mark: 'addPressMoney' }, transfer],
      { taskName: '开票审核人' },
    ),
  ]),
}

/** Approval forms go to those whom they name, one after another. */
function approvalPlan({ approvalTemplateName, reviewUserId }: Columns) {
  const reviewers = [reviewUserId ?? []].flat().map(String)
  const nodes = reviewers.map((_, index) =>
    node(`approval_${index + 1}`, index ? `第 ${index + 1} 步审批` : '审批', [
      agree,
      refuse,
      rebut,
      transfer,
    ]),
  )
  return {
    plan: plan('approval', String(approvalTemplateName), nodes),
    chosen: Object.fromEntries(nodes.map(({ key }, index) => [key, reviewers[index]])),
  }
}

/** What a form asks for: the nodes whose handlers are chosen in it. */
export const askedNodes = (type: string) =>
  reviewPlans[type]?.nodes.filter(({ taskName }) => taskName).map(askedNode)

/** Whoever sees everybody's records answers for them alone; others have a superior in or above their branch. */
export function superiorOf({ company: { users, branches } }: Store, user: User): User | undefined {
  const isManager = ({ scope, rights }: User) => scope === 'all' && rights.includes('review/pending')
  if (isManager(user)) return undefined
  const managers = users.filter(isManager)
  let branch = branches.find(({ id }) => id === user.branchId)
  while (branch) {
    const { id, parentId } = branch
    const superior = managers.find(({ branchId }) => branchId === id)
    if (superior) return superior
    branch = branches.find(({ id }) => id === parentId)
  }
  return managers[0]
}

interface Submission {
  by: User
  plan?: FlowPlan
  /** From the form, by the keys of the nodes. */
  chosen?: Handlers
  at?: string
}

/** Starts the flow of something new, unless nobody has to agree to it. */
function begin(
  store: Store,
  subject: Pick<Process, 'subjectId' | 'subjectName'>,
  { by, plan, chosen = {}, at }: Submission,
  settle: Process['settle'],
): Process | undefined {
  const first = plan?.nodes[0]
  if (!plan || !first) return undefined
  const handlers = { ...chosen, [first.key]: chosen[first.key] ?? superiorOf(store, by)?.id }
  if (!handlers[first.key]?.length) return undefined
  return store.flow.start({
    plan,
    ...subject,
    starter: by,
    handlers,
    at,
    settle,
  })
}

const statusAfter: Record<Turn, number> = {
  agreed: PASSED,
  refused: REJECTED,
  sentBack: REJECTED,
  submittedAgain: WAITING,
}

const wayOf = ({ table, columns }: Row): Pick<Submission, 'plan' | 'chosen'> =>
  table.name === 'approval' ? approvalPlan(columns) : { plan: reviewPlans[table.type] }

export function submitRecord(store: Store, row: Row, submission: Submission): Process | undefined {
  const subject = { subjectId: row.id, subjectName: () => store.nameOf(row) }
  const process = begin(store, subject, { ...submission, ...wayOf(row) }, (turn, { by, finishTime: at }) => {
    const status = statusAfter[turn]
    Object.assign(row.columns, { status, updateTime: at })
    if (status === PASSED) row.columns.operationType = undefined
    store.record(row, 'update_status', by!, { updateStatus: status, at })
  })
  if (process)
    Object.assign(row.columns, { status: WAITING, operationType: 'create', processInstanceId: process.id })
  return process
}

export function submitFollow(store: Store, event: JourneyEvent, submission: Submission) {
  const process = begin(
    store,
    { subjectId: event.id, subjectName: () => event.objectName },
    { ...submission, plan: reviewPlans.follow },
    turn => {
      event.more.status = statusAfter[turn]
    },
  )
  if (process) event.more.status = WAITING
  return process
}

/**
 * A rejected record goes on its way again once whoever submitted it has mended it: where it waits for that, else
 * from the start.
 */
export function submitAgain(store: Store, row: Row, { by, chosen }: Submission): void {
  // what nobody reviews has a status of another kind
  if (!wayOf(row).plan || row.columns.status !== REJECTED) return
  const process = store.flow.processes.get(String(row.columns.processInstanceId))
  if (by.id !== (process?.starter.id ?? row.columns.creator)) return
  const step = process && store.flow.openStep(process)
  if (!step) {
    submitRecord(store, row, { by, chosen })
    if (row.columns.status === REJECTED) row.columns.status = PASSED
    store.record(row, 'update_status', by, { updateStatus: row.columns.status })
  } else if (step.candidates.includes(by.id)) store.flow.agree(process, { taskId: step.taskId, by }, chosen)
}
