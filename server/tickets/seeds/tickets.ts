/** Tickets at every point of their way: the latest are being worked on, most of the older ones are done. */
import dayjs from 'dayjs'
import { textOf } from '../../call.ts'
import type { Person } from '../../company.ts'
import { customerAt, valuesFrom, type Books } from '../../crm/seeds/books.ts'
import type { Row, Store } from '../../crm/store.ts'
import { addModule } from '../modules.ts'
import { splitOff } from '../subTickets.ts'
import { closeTicket, columnsFrom, startFlow } from '../tickets.ts'
import { requests, type Request } from './requests.ts'
import { ticketTemplates } from './templates.ts'

type Fate = 'waits' | 'claimed' | 'goesOn' | 'suspended' | 'done' | 'archived' | 'closed' | 'refused'

const fates: Record<'recent' | 'old', Fate[]> = {
  recent: ['claimed', 'waits', 'goesOn', 'claimed', 'suspended', 'waits', 'goesOn'],
  old: ['done', 'archived', 'done', 'closed', 'claimed', 'done', 'refused'],
}

/** Tickets, by their numbers, that are still on their way. */
const RECENT = 15

function fileTicket({ store, write, phone }: Books, request: Request, by: Person, customer: Row, at: string) {
  const template = ticketTemplates.find(({ name }) => name === request.template)!
  const contract = store
    .all('contract')
    .find(({ columns }) => columns.customerId === customer.id && textOf(columns.createTime) < at)
  const ticket = write(
    'ticket',
    by,
    {
      createTime: at,
      ...columnsFrom(template.id),
      priority: String(request.priority ?? 1),
      customerId: customer.id,
      contractId: template.component.isContract ? contract?.id : undefined,
      deadlinesTime: dayjs(at).add(10, 'day').format('YYYY-MM-DD 18:00:00'),
      assistUserId: [],
      uploadFileList: request.files?.map(file => ({ ...file, fileSize: 48_230, type: '' })) ?? [],
    },
    {
      title: request.title,
      content: request.content,
      phone: phone(),
      plannedOn: request.plannedIn && dayjs(at).add(request.plannedIn, 'day').format('YYYY-MM-DD'),
      ...request.entries,
    },
  )
  for (const entries of request.rows ?? []) {
    const type = template.modules[0]!
    addModule(store, ticket, type, valuesFrom(store.forms[type], entries), by, at)
  }
  return ticket
}

function consent({ flow, company: { users } }: Store, { columns }: Row) {
  const process = flow.processes.get(String(columns.processInstanceId))
  const step = process && flow.openStep(process)
  if (!step) return
  const by = users.find(({ id }) => id === step.candidates[0])!
  flow.agree(process, { taskId: step.taskId, by, comment: '同意', at: step.createTime })
}

/** What became of it: each step some hours after the one before. */
function work({ store }: Books, ticket: Row, by: Person, fate: Fate, { done }: Request, number: number) {
  const { flow, company } = store
  const createTime = String(ticket.columns.createTime)
  let hours = 0
  const later = () => {
    const time = dayjs(createTime).add((hours += 2), 'hour')
    return (time.isAfter(dayjs()) ? dayjs() : time).format('YYYY-MM-DD HH:mm:ss')
  }
  const process = startFlow(store, ticket, by, {}, createTime)
  const next = () => {
    const step = flow.openStep(process)!
    const id = step.candidates[number % step.candidates.length]
    return { taskId: step.taskId, by: company.users.find(user => user.id === id)! }
  }
  const agree = () => {
    const task = next()
    const unhandled = process.plan.nodes.filter(({ key }) => !process.handlers[key])
    const handlers = Object.fromEntries(unhandled.map(({ key }) => [key, task.by.id]))
    flow.agree(process, { ...task, comment: done, at: later() }, handlers)
  }
  const claim = () => {
    const task = next()
    if (flow.openStep(process)!.candidates.length > 1) {
      flow.claim(process, task)
      store.record(ticket, 'draw', task.by, { at: later() })
    }
    return task.by
  }

  if (fate === 'waits') return
  const handler = claim()
  const say = (type: 'reply' | 'cooperate', by: Person, text: string, quoteReplyId = '') => {
    const reply = { id: company.newId(), content: `<p>${text}</p>`, quoteReplyId }
    store.record(ticket, type, by, { at: later(), reply, files: [] })
    return reply.id
  }
  const greeting = say('reply', handler, '您好，已收到您的工单，我们马上安排处理。')
  if (company.members.includes(by) && number % 2 === 0) {
    say('reply', by, '好的，请问大概什么时候能处理？', greeting)
    ticket.columns.repliedBy = by.id
  }
  if (ticket.columns.priority === '2') say('cooperate', handler, '客户比较着急，请优先安排。')
  if (fate === 'goesOn') agree()
  if (fate === 'suspended') {
    const at = later()
    flow.suspend(process, handler, true, '等待备件到货', at)
    store.record(ticket, 'suspend', handler, { at, content: { reason: '等待备件到货' } })
  }
  if (fate === 'closed') closeTicket(store, ticket, handler, '客户已自行解决', later())
  if (fate === 'refused') flow.refuse(process, { ...next(), comment: '不在保修范围内', at: later() })
  if (fate !== 'done' && fate !== 'archived') return
  while (flow.openStep(process)) agree()
  for (const row of store.all('module')) if (row.columns.ticketId === ticket.id) consent(store, row)
  ticket.columns.isArchive = fate === 'archived' ? 1 : 0
}

/** Filed by customers in their portal, by the desk for those who call, and by salespeople for their customers. */
export function writeTickets(books: Books, count: number): void {
  const { store, past } = books
  const { users, members } = store.company
  const desk = users.filter(({ rights, scope }) => rights.includes('ticket') && scope === 'branch')
  const customers = store.all('customer').filter(({ columns }) => columns.userId)
  const contactOf = (member: Person) =>
    store.all('contacts').find(({ values }) => Object.values(values).includes(member.phone))
  // others have only just registered
  const known = members.filter(contactOf)
  const tickets: Row[] = []

  for (let number = count; number > 0; number--) {
    const member = number % 3 === 0 ? known[(number / 3) % known.length] : undefined
    const at = past(Math.round(number ** 1.2) - 1)
    const customer = member
      ? store.find(contactOf(member)!.columns.customerId)
      : customerAt(customers, number * 7, at)
    const owner = users.find(({ id }) => id === customer.columns.userId)!
    const by = member ?? (number % 3 === 1 ? desk[((number - 1) / 3) % desk.length]! : owner)
    const request = requests[number % requests.length]!
    const ticket = fileTicket(books, request, by, customer, at)
    const recent = number <= RECENT
    const list = fates[recent ? 'recent' : 'old']
    work(books, ticket, by, list[number % list.length]!, request, number)
    if (number % 4 === 0) ticket.columns.assistUserId = [desk[(number / 4) % desk.length]!.id, owner.id]
    if (number % 3 === 0)
      ticket.columns.associateTicketId = tickets.findLast(
        ({ columns }) => columns.customerId === customer.id && textOf(columns.createTime) < at,
      )?.id
    if (number % 6 === 1) store.followers.set(ticket.id, new Set([users[0]!.id, desk[0]!.id]))
    if (number % 9 === 2)
      splitOff(
        store,
        ticket,
        by,
        {
          title: '核对备件库存',
          content: '确认仓库是否有现货，没有的话请告知交期。',
          processorId: desk[0]!.id,
          priority: '1',
        },
        textOf(ticket.columns.createTime),
      )
    tickets.push(ticket)
  }
}
