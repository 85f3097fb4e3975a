/** What happened to a ticket, and what was written about it: to the customer, or among colleagues. */
import { textOf, type Fields, type PersonCall, type Routes } from '../call.ts'
import { now, type JourneyEvent, type Row } from '../crm/store.ts'
import { fileInfo } from '../files/index.ts'
import { tell } from '../notices/index.ts'
import { replyNotice } from '../notices/tasks.ts'
import { Refusal, Said } from '../reply.ts'
import { isCustomer, rightsOn, standingOf, ticketIn } from './tickets.ts'

interface Reply {
  id: string
  content: string
  quoteReplyId: string
}

interface Told {
  event: Pick<JourneyEvent, 'id' | 'type' | 'createTime' | 'content'>
  reply?: object
  files: object[]
}

function author({ company }: PersonCall, id: string) {
  const person = [...company.users, ...company.members].find(person => person.id === id)
  return {
    creator: id,
    creatorName: person?.name ?? '',
    creatorUser: person && { id, name: person.name, head: person.head },
  }
}

/** What colleagues write to each other: of these a customer hears only that they happened. */
const internal = ['cooperate', 'suspend', 'un_suspend']

/** The newest first. */
export function eventsOf(call: PersonCall, objectId: string): Told[] {
  const mayRead = (event: JourneyEvent) => !internal.includes(event.type) || !isCustomer(call)
  return call.company.store.events
    .filter(({ about }) => about.includes(objectId))
    .sort((a, b) => (a.createTime < b.createTime ? 1 : -1))
    .map(event => {
      const { id, type, createTime } = event
      const { content, more } = mayRead(event) ? event : { content: '', more: {} }
      const by = author(call, event.creator)
      const { reply, files = [] } = more as { reply?: Reply; files?: object[] }
      return {
        event: { id, type, createTime, content, objectType: 'ticket', ...by },
        reply: reply && { ...reply, ticketEventId: id, createTime, ...by },
        files: files.map(file => ({ ...file, objectId: id })),
      }
    })
}

export function history(call: PersonCall, objectId: string) {
  const told = eventsOf(call, objectId)
  return {
    ticketEventList: told.map(({ event }) => event),
    ticketReplyList: told.flatMap(({ reply }) => reply ?? []),
    uploadFileList: told.flatMap(({ files }) => files),
  }
}

/** Told as lists. */
const changes = ['modify', 'transfer', 'assign']

/** For the portal, each event brings its reply along. */
export const memberEvents = (call: PersonCall) =>
  eventsOf(call, ticketIn(call, call.query.ticketId).id).map(({ event, reply, files }) => ({
    ...event,
    content: changes.includes(event.type) ? JSON.parse(event.content || '[]') : event.content,
    ticketReplyVo: reply,
    uploadFileVoList: files,
  }))

export function write(call: PersonCall, row: Row, type: 'reply' | 'cooperate') {
  // the staff go on answering from their tasks
  if (isCustomer(call) && !rightsOn(call, row).isReplyTicket) throw new Refusal(500, '工单已结束')
  const { company, fields, me, world } = call
  const content = textOf(fields.content)
  if (!content) throw new Refusal(500, '回复内容不能为空！')
  const reply: Reply = { id: company.newId(), content, quoteReplyId: textOf(fields.quoteReplyId) }
  const files = ((fields.uploadFileList ?? []) as Fields[]).map(({ id }) => fileInfo(world, textOf(id)))
  company.store.record(row, type, me, { reply, files })
  const helpers = [row.columns.assistUserId ?? [], fields.assistUserId ?? []].flat()
  Object.assign(row.columns, {
    assistUserId: [...new Set(helpers)],
    ...(type === 'reply' && { repliedBy: me.id }),
    updateTime: now(),
  })
  if (row.table.name === 'ticket') {
    // the customer has a portal of their own
    const colleagues = [standingOf(company.store, row).processorId, ...helpers.map(textOf)]
    const others = [...new Set(colleagues)].filter(id => id && id !== me.id)
    tell(company, others, replyNotice(me, { id: row.id, name: company.store.nameOf(row) }))
  }
  return new Said('回复成功')
}

export const eventRoutes: Routes = {
  'GET /ticket/ticketEvent/list': call => history(call, ticketIn(call, call.query.ticketId).id),
  'GET /ticket/ticketEvent/listSon': call => history(call, call.company.store.find(call.query.ticketId).id),
  'POST /ticket/ticketReply': call => write(call, ticketIn(call, call.fields.ticketId), 'reply'),
  'POST /ticket/reviewHistory/ticketReply': call =>
    write(call, ticketIn(call, call.fields.ticketId), 'reply'),
  'POST /ticket/ticketReply/cooperate': call =>
    write(call, ticketIn(call, call.fields.ticketId), 'cooperate'),
  'POST /ticket/ticketReply/ticketSon': call =>
    write(call, call.company.store.find(call.fields.ticketId), 'reply'),
}
