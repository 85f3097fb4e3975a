/** Tickets: how they are filed, where they stand in their flow, and who may do what with them. */
import { textOf, type PersonCall } from '../call.ts'
import type { Company, Person } from '../company.ts'
import { now, type Columns, type Row, type Store } from '../crm/store.ts'
import { superiorOf } from '../crm/review.ts'
import { askedNode, isUrge, type FlowPlan, type Handlers, type Process, type Step } from '../flow/engine.ts'
import { Refusal } from '../reply.ts'
import { ticketTemplates, type TicketNode, type TicketTemplate } from './seeds/templates.ts'

/** The values of `reviewStatus`. */
export const states = {
  review: 1,
  passed: 2,
  rejected: 3,
  noReview: 4,
  work: 5,
  unclaimed: 6,
  done: 7,
  closed: 8,
} as const

export function templateOf(id: unknown): TicketTemplate {
  const template = ticketTemplates.find(template => template.id === id)
  if (!template) throw new Refusal(500, '工单模板不存在或已停用')
  return template
}

/** The branch of those who answer customers. */
function serviceBranch({ users }: Company): string {
  const member =
    users.find(({ rights, scope }) => rights.includes('ticket') && scope === 'branch') ?? users[0]!
  return member.branchId
}

/** Whom a node goes to, unless somebody is to name them. */
function handlersOf({ company }: Store, { by, selectValue }: TicketNode): string | string[] {
  const branch = serviceBranch(company)
  if (selectValue === 'DEPT') return [branch]
  const service = company.users.filter(({ branchId }) => branchId === branch).map(({ id }) => id)
  const manager = company.users.find(({ scope }) => scope === 'all')!.id
  if (by === 'manager' || selectValue === 'ASSIGNEE') return manager
  return service
}

/** The nodes whose handlers are named when a ticket is filed. */
export const askedOf = ({ nodes }: TicketTemplate) =>
  nodes.filter(({ by }) => by === 'starter').map(askedNode)

/** Sends a ticket on its way through the company. */
export function startFlow(
  store: Store,
  ticket: Row,
  by: Person,
  chosen: Handlers = {},
  at?: string,
): Process {
  const { name, nodes } = templateOf(ticket.columns.ticketTemplateId)
  const plan: FlowPlan = { name, systemType: 'ticket', objectType: 'ticket', nodes }
  const handlers = Object.fromEntries(
    nodes
      .filter(({ by }) => by !== 'before')
      .map(node => [node.key, chosen[node.key]?.length ? chosen[node.key] : handlersOf(store, node)]),
  )
  const process = store.flow.start({
    plan,
    subjectId: ticket.id,
    subjectName: () => store.nameOf(ticket),
    starter: by,
    handlers,
    at,
    settle(turn, { by, finishTime }) {
      const status = { agreed: states.done, refused: states.rejected, sentBack: 0, submittedAgain: 0 }[turn]
      if (!status) return
      Object.assign(ticket.columns, { finalStatus: status, completeTime: finishTime })
      store.record(ticket, 'modify_status', by!, { content: String(status), at: finishTime })
    },
  })
  Object.assign(ticket.columns, {
    processInstanceId: process.id,
    finalStatus: undefined,
    isClosed: 0,
    isArchive: 0,
  })
  return process
}

/** A ticket's columns when it is filed from a template. */
export function columnsFrom(templateId: unknown): Columns {
  const { id, name, templateTypeId, typeName } = templateOf(templateId)
  return {
    ticketTemplateId: id,
    ticketTemplateName: name,
    ticketTemplateTypeId: templateTypeId,
    ticketTemplateTypeName: typeName,
    templateId: id,
  }
}

export interface Standing extends Columns {
  reviewStatus: number
  isSuspend: 0 | 1
  isDraw: 0 | 1
  isComplete: 0 | 1
  processorId: string
  updateTime: string
}

/** Whatever is done in its flow changes a ticket, too. */
function lastChange({ updateTime }: Columns, { steps }: Pick<Process, 'steps'>): string {
  const times = steps.filter(step => !isUrge(step)).map(step => step.finishTime ?? step.createTime)
  return [textOf(updateTime), ...times].sort().at(-1)!
}

/** Where a ticket stands, as its flow tells. */
export function standingOf({ flow }: Store, { columns }: Row): Standing & { step?: Step } {
  const process = flow.processes.get(textOf(columns.processInstanceId))
  const step = process && flow.openStep(process)
  const final = Number(columns.finalStatus) || 0
  const common = {
    isComplete: final === states.done ? 1 : 0,
    isSuspend: process?.suspendedBy ? 1 : 0,
    updateTime: lastChange(columns, process ?? { steps: [] }),
  } as const
  if (!step)
    return {
      ...common,
      isSuspend: 0,
      reviewStatus: final || states.closed,
      isDraw: 1,
      processorId: '',
      taskKey: '',
    }
  const { node, candidates, taskId } = step
  const isDraw = candidates.length === 1 ? 1 : 0
  const waiting = isDraw || node.selectValue !== 'DEPT' ? states.work : states.unclaimed
  return {
    ...common,
    reviewStatus: node.category === 1 ? states.review : waiting,
    isDraw,
    processorId: isDraw ? candidates[0]! : '',
    taskId,
    taskKey: node.key,
    taskName: node.name,
    step,
  }
}

export function closeTicket(store: Store, ticket: Row, by: Person, reason: string, at = now()): void {
  store.flow.close(store.flow.find(ticket.columns.processInstanceId), at)
  Object.assign(ticket.columns, { isClosed: 1, completeTime: at })
  store.record(ticket, 'close', by, { content: { reason }, at })
}

/** A ticket that the caller may see: customers see their own, and those of their company. */
export function ticketIn(
  call: PersonCall,
  id: unknown = call.path.id ?? call.fields.id ?? call.query.id,
): Row {
  const row = call.company.store.find(id)
  if (row.table.name !== 'ticket' || !mayCallerSee(call, row)) throw new Refusal(500, '工单不存在或已被删除')
  return row
}

export const isCustomer = ({ company, me }: PersonCall): boolean => company.members.includes(me)

/** The customer whose contact has the number with which the member has registered. */
export function customerOf({ company: { store }, me }: PersonCall): string {
  const contact =
    store.rows.get(textOf(me.contactId)) ??
    store.all('contacts').find(({ values }) => Object.values(values).includes(me.provenPhone!))
  me.contactId = contact?.id
  return textOf(contact?.columns.customerId)
}

function mayCallerSee(call: PersonCall, { columns }: Row): boolean {
  if (!isCustomer(call)) return true
  const customerId = customerOf(call)
  return columns.creator === call.me.id || (customerId !== '' && columns.customerId === customerId)
}

/** What the caller may do with a ticket; 1 when allowed. */
export function rightsOn(call: PersonCall, ticket: Row): Record<string, 0 | 1> {
  const { isSuspend, isComplete, step } = standingOf(call.company.store, ticket)
  const isMine = ticket.columns.creator === call.me.id
  const isOpen = Boolean(step)
  const flag = (isAllowed: boolean) => (isAllowed ? 1 : 0)
  const mayReply = flag(!ticket.columns.isClosed)
  if (isCustomer(call)) return { isCloseTicket: flag(isOpen), isReplyTicket: flag(isOpen && !isComplete) }
  const user = call.company.users.find(({ id }) => id === call.me.id)!
  const isHandler = Boolean(step?.candidates.includes(user.id))
  const isInCharge = isHandler || !superiorOf(call.company.store, user)
  return {
    isReplyTicket: mayReply,
    isReplyCooperate: mayReply,
    isGetTicket: flag(isHandler && step!.candidates.length > 1),
    isSuspendTicket: flag(isOpen && isInCharge && !isSuspend),
    isUnSuspendTicket: flag(isOpen && isInCharge && Boolean(isSuspend)),
    isCloseTicket: flag(isOpen && (isInCharge || isMine)),
    isModifyTicket: flag(isInCharge || isMine),
    isDeleteTicket: flag(isMine || !superiorOf(call.company.store, user)),
    isModifyPriority: flag(isOpen && isInCharge),
    isCreateSonTicket: flag(isOpen),
    isMerge: flag(isOpen && isInCharge),
  }
}
