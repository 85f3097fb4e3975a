/** What waits for somebody's consent, and some of what was decided lately. */
import type { User } from '../../company.ts'
import { PASSED, submitFollow, submitRecord, superiorOf, WAITING } from '../review.ts'
import type { JourneyEvent, Row } from '../store.ts'
import { approvalColumns } from '../approvals.ts'
import { sampleFiles } from '../../files/seeds.ts'
import { approvalRequests, approvalTemplates } from './approvals.ts'
import { customerAt, valuesFrom, type Books } from './books.ts'

/** A day's work and more: the list goes on for three pages. */
const WAITING_FOR_MANAGER = 45
const DECIDED = 6
const APPROVALS = 14
/** Asks for a discount on an order, which comes with it. */
const APPROVAL_OF_CONTRACT = 3
const specialTerms = {
  terms: '<p>质保期 <b>24 个月</b>，自验收之日起算。</p>',
  files: JSON.stringify([{ ...sampleFiles[1]!, fileSize: 48_230 }]),
}

/** Requests from all departments to one manager, every fourth of them decided. */
function writeApprovals({ store, sellers, write, past, day }: Books, manager: User) {
  const askers = sellers.filter(user => user !== manager)
  const customers = store.all('customer').filter(({ columns }) => columns.userId)
  const contract = store
    .all('contract')
    .find(
      ({ columns }) =>
        columns.status === PASSED && String(columns.createTime) < day(APPROVAL_OF_CONTRACT * 2),
    )
  if (contract) Object.assign(contract.values, valuesFrom(store.forms.contract, specialTerms))
  for (let number = APPROVALS; number > 0; number--) {
    const index = number % approvalRequests.length
    const { content, entries } = approvalRequests[index]!
    const by = askers[number % askers.length]!
    const at = past(number * 2)
    const ofContract = number === APPROVAL_OF_CONTRACT && contract
    const period = [day(number - 3), day(number - 8)]
    const columns = approvalColumns(store, by, {
      createTime: at,
      content: `<p>${content}</p>`,
      customerId: ofContract ? contract.columns.customerId : customerAt(customers, number * 5, at).id,
      approvalTemplateId: approvalTemplates[index]!.id,
      ...(ofContract ? { flowType: 'contract', askedForId: contract.id } : { flowType: 'other' }),
      reviewUserId: [manager.id],
      assistUserId: [sellers.at(-1)!.id],
      uploadFileList: number % 2 ? [{ ...sampleFiles[1]!, fileSize: 48_230, type: '' }] : [],
    })
    const process = submitRecord(store, write('approval', by, columns, { period, ...entries }), { by, at })
    const step = process && store.flow.openStep(process)
    if (!step || number % 4) continue
    const decision = { taskId: step.taskId, by: manager, at: past(number * 2 - 1) }
    if (number % 8) store.flow.agree(process, { ...decision, comment: '同意，尽快签约' })
    else store.flow.refuse(process, { ...decision, comment: '毛利过低，请重新核价' })
  }
}

export function writeReviews(books: Books) {
  const { store } = books
  const { flow } = store
  const { users } = store.company
  const userOf = (id: unknown): User => users.find(user => user.id === id)!
  const superior = (user: User) =>
    superiorOf(store, user) ?? users.find(({ scope, id }) => scope === 'all' && id !== user.id)
  const manager = users.map(user => superiorOf(store, user)).find(Boolean)
  if (!manager) return
  const reports = users.filter(user => superiorOf(store, user) === manager)

  const submit = (row: Row, node: string, at = String(row.columns.createTime)) => {
    const by = userOf(row.columns.creator)
    return submitRecord(store, row, { by, chosen: { [node]: superior(by)?.id }, at })
  }
  const isByReport = ({ columns }: Row) => reports.some(({ id }) => id === columns.creator)

  writeApprovals(books, manager)

  const contracts = store.all('contract')
  for (const { columns } of contracts.filter(isByReport).slice(-3, -1)) columns.status = WAITING
  for (const row of contracts) {
    if (row.columns.status !== WAITING) continue
    submit(row, 'contract_approve')
    // nobody pays before it is agreed on
    for (const { id, columns } of store.rows.values())
      if (columns.contractId === row.id) store.rows.delete(id)
  }

  const buyers = new Set(store.all('opportunity').map(({ columns }) => columns.customerId))
  const [refused, , waits] = store
    .all('customer')
    .filter(row => isByReport(row) && row.columns.isAssign && !buyers.has(row.id))
  if (waits) submit(waits, 'customer_approve')
  if (refused) {
    const process = submit(refused, 'customer_approve', `${books.day(4)} 09:30:00`)!
    const { taskId, candidates } = flow.openStep(process)!
    refused.columns.flowTaskIn = process.handlers
    flow.refuse(process, {
      taskId,
      by: userOf(candidates[0]),
      comment: '请补充开票资料',
      at: `${books.day(4)} 14:00:00`,
    })
  }
  const contact = store
    .all('contacts')
    .filter(row => isByReport(row) && buyers.has(row.columns.customerId))
    .at(-6)
  if (contact) submit(contact, 'contacts_approve')
  const invoices = store.all('makeInvoice')
  // the form has asked for them
  for (const { columns } of invoices)
    columns.flowTaskIn = { invoice_approve: (superior(userOf(columns.creator)) ?? manager).id }
  for (const invoice of invoices.filter(isByReport).slice(-2)) {
    Object.assign(invoice.columns, { makeStatus: 1, makeNum: undefined, realityMakeTime: undefined })
    submit(invoice, 'invoice_approve')
  }

  const waiting = [...flow.processes.values()].filter(process =>
    flow.openStep(process)?.candidates.includes(manager.id),
  )
  const suspended = waiting.find(({ plan }) => plan.objectType === 'contract')
  if (suspended) flow.suspend(suspended, manager, true)

  const follows = store.events
    .filter(
      ({ type, objectType, creator }) =>
        type === 'follow' && objectType === 'customer' && reports.some(({ id }) => id === creator),
    )
    .sort((a, b) => (a.createTime < b.createTime ? 1 : -1))
  const read = (event: JourneyEvent) =>
    submitFollow(store, event, { by: userOf(event.creator), at: event.createTime })
  const missing = WAITING_FOR_MANAGER - waiting.length
  follows.slice(0, missing).forEach(read)
  for (const event of follows.slice(missing, missing + DECIDED)) {
    const process = read(event)!
    const { taskId } = flow.openStep(process)!
    flow.agree(process, { taskId, by: manager, comment: '已阅', at: event.createTime })
  }
}
