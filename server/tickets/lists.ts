/** The lists of tickets, and how many stand in each. */
import dayjs from 'dayjs'
import { textOf, type PersonCall, type StaffCall } from '../call.ts'
import { meets, type Condition } from '../crm/lists.ts'
import type { Row } from '../crm/store.ts'
import { isDecidedBy } from '../flow/engine.ts'
import { passes, toPage, wantedValues } from '../paging.ts'
import { UnknownPath } from '../reply.ts'
import { chosenUsers, usersOf } from '../staff/index.ts'
import { ticketTemplates } from './seeds/templates.ts'
import { standingOf, states, type Standing } from './tickets.ts'
import { shownTicket } from './view.ts'

/** A ticket with where it stands. */
interface Ticket {
  row: Row
  columns: Standing
}

type Test = (ticket: Ticket, call: PersonCall) => boolean

const isMine = ({ columns }: Ticket, { me }: PersonCall) => columns.creator === me.id
const helps: Test = ({ columns }, { me }) => [columns.assistUserId].flat().includes(me.id)
const openStates: number[] = [states.review, states.work, states.unclaimed]
const isOpen: Test = ({ columns }) => openStates.includes(columns.reviewStatus)

const handles: Test = ({ row, columns }, { company: { store }, me }) =>
  columns.processorId === me.id ||
  Boolean(
    store.flow.processes
      .get(textOf(row.columns.processInstanceId))
      ?.steps.some(step => isDecidedBy(step, me.id)),
  )

const isOfBranch: Test = ({ columns }, { company: { users }, me }) => {
  const branchOf = (id: unknown) => users.find(user => user.id === id)?.branchId
  return [columns.creator, columns.processorId].some(id => branchOf(id) === branchOf(me.id))
}

/** By the last part of their paths. */
const lists: Record<string, Test> = {
  page: () => true,
  poolPage: ({ columns }) => columns.reviewStatus === states.unclaimed,
  myCreatePage: isMine,
  myProcessorPage: handles,
  myAssistPage: helps,
  myBranchPage: isOfBranch,
  myAttentionPage: ({ row }, { company: { store }, me }) => Boolean(store.followers.get(row.id)?.has(me.id)),
  myPartakePage: (ticket, call) => [isMine, handles, helps].some(test => test(ticket, call)),
  reviewStatusPage: ({ columns }) => columns.reviewStatus === states.review,
  isCompletePage: ({ columns }) => columns.isComplete === 1,
  isSuspendPage: ({ columns }) => columns.isSuspend === 1,
  isClosedPage: ({ columns }) => Boolean(columns.isClosed),
  isArchivePage: ({ columns }) => Boolean(columns.isArchive),
  timeoutPage: (ticket, call) =>
    isOpen(ticket, call) &&
    Boolean(ticket.columns.deadlinesTime) &&
    textOf(ticket.columns.deadlinesTime) < dayjs().format('YYYY-MM-DD HH:mm:ss'),
  'pending-reply': (ticket, call) =>
    isOpen(ticket, call) && call.company.members.some(({ id }) => id === ticket.columns.repliedBy),
  'pending-visit': ({ columns }) => columns.isComplete === 1 && !columns.isArchive,
  /** Of a customer: what is still being worked on. */
  reviewPage: isOpen,
}

const all = ({ company: { store } }: PersonCall): Ticket[] =>
  store.all('ticket').map(row => {
    const { step: _step, ...standing } = standingOf(store, row)
    return { row, columns: { ...row.columns, ...standing } }
  })

/** Whose tickets the user wants to see: those that they filed or have in hand. */
function isInScope(call: StaffCall): (ticket: Ticket) => boolean {
  const { dataPermission } = call.query
  const chosen = chosenUsers(call)
  if (chosen.length === 0 && (!dataPermission || dataPermission === 'all')) return () => true
  const users = chosen.length ? new Set(chosen) : usersOf(call, dataPermission)
  return ({ columns }) => [columns.creator, columns.processorId].some(id => users.has(textOf(id)))
}

/** Numbers stand in their own order. */
const { compare: inOrder } = new Intl.Collator('zh-CN', { numeric: true })

export function find(call: PersonCall, test: Test): Row[] {
  const { fields } = call
  const { store } = call.company
  const q = textOf(fields.q).trim()
  const { isComplete, ...filters } = fields
  const conditions = [fields.ticketDetailList ?? []].flat(2) as Condition[]
  const sortField = textOf(fields.sortField) || 'createTime'
  const sortedBy = ({ row, columns }: Ticket) => textOf(row.values[sortField] ?? columns[sortField])
  const direction = fields.orderType === 'asc' ? 1 : -1
  const left = wantedValues(fields.notInId)
  const wordsOf = (row: Row) =>
    [row, store.rows.get(textOf(row.columns.customerId))]
      .map(one => one && store.nameOf(one) + textOf(one.columns.generateNum))
      .join('\n')
  return all(call)
    .filter(
      ticket =>
        test(ticket, call) &&
        !left.includes(ticket.row.id) &&
        !(textOf(isComplete) === '0' && ticket.columns.isComplete) &&
        passes(ticket.columns, filters) &&
        (!q || wordsOf(ticket.row).includes(q)) &&
        conditions.every(condition => meets(ticket.row, condition)),
    )
    .sort((a, b) => direction * inOrder(sortedBy(a), sortedBy(b)))
    .map(({ row }) => row)
}

export function page(call: PersonCall, test: Test) {
  const page = toPage(find(call, test), call)
  return { ...page, records: page.records.map(row => shownTicket(call, row)) }
}

export function listPage(call: StaffCall) {
  const test = lists[call.path.list ?? '']
  if (!test) throw new UnknownPath()
  const inScope = isInScope(call)
  return page(call, (ticket, call) => inScope(ticket) && test(ticket, call))
}

/** Customers see what they filed. */
export function memberPage(call: PersonCall) {
  const test = lists[call.path.list ?? '']
  if (!test) throw new UnknownPath()
  return page(call, (ticket, call) => isMine(ticket, call) && test(ticket, call))
}

export const count = (call: PersonCall, list: string): number =>
  all(call).filter(ticket => lists[list]!(ticket, call)).length

/** At which nodes of each template how many tickets wait. */
export function countWaiting(call: StaffCall) {
  const wanted = textOf(call.fields.ticketTemplateId)
  const waiting = all(call)
  return ticketTemplates
    .filter(({ id }) => !wanted || id === wanted)
    .map(({ id, name, nodes }) => ({
      id,
      name,
      flowTaskRuCountVoList: nodes.map(({ key: taskKey, name: taskName }) => ({
        taskKey,
        taskName,
        taskNumber: waiting.filter(
          ({ columns }) => columns.ticketTemplateId === id && columns.taskKey === taskKey,
        ).length,
      })),
    }))
    .filter(
      ({ flowTaskRuCountVoList }) => wanted || flowTaskRuCountVoList.some(({ taskNumber }) => taskNumber),
    )
}
