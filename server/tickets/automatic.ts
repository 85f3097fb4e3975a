/** Tickets that the server drafts when a word is said in a chat, until somebody files them. */
import { textOf, type Routes, type StaffCall } from '../call.ts'
import type { Company } from '../company.ts'
import { updateRecord } from '../crm/records.ts'
import { valuesFrom } from '../crm/seeds/books.ts'
import type { Row } from '../crm/store.ts'
import { tables } from '../crm/tables.ts'
import type { Handlers } from '../flow/engine.ts'
import { remember } from '../memory.ts'
import { Refusal, Said } from '../reply.ts'
import { friendsOf } from '../wecom/seeds/friends.ts'
import { form } from './forms.ts'
import { moveModules, saveModules } from './modules.ts'
import { CHAT_LENGTH, HIT, hits, writeChat } from './seeds/chats.ts'
import { ticketTemplates } from './seeds/templates.ts'
import { columnsFrom, startFlow } from './tickets.ts'
import { shownTicket } from './view.ts'

/** How many friends have said something. */
const FRIENDS = 3

interface Desk {
  /** Tickets that no list has yet. */
  drafts: Map<string, Row>
  /** By what was said in them; they outlive their drafts. */
  chats: Map<string, ReturnType<typeof writeChat>>
  /** The messages that belong to a draft, or to the ticket that it became. */
  messages: Map<string, string[]>
}

const deskOf = remember((company: Company): Desk => {
  const { store, newId } = company
  const desk: Desk = { drafts: new Map(), chats: new Map(), messages: new Map() }
  for (const friend of friendsOf(company).slice(0, FRIENDS))
    for (const { word, text, template, title } of hits) {
      const { id } = ticketTemplates.find(({ name }) => name === template)!
      const sensitiveTriggerId = newId()
      const contact = store.rows.get(friend.friends.crmContacts?.id ?? '')
      const columns = {
        ...columnsFrom(id),
        creator: friend.userIdList[0],
        customerId: contact?.columns.customerId,
        priority: '2',
        objectType: 'friends',
        objectId: friend.friends.id,
        sensitiveTrigger: word,
        sensitiveTriggerId,
      }
      const values = valuesFrom(store.forms[id], { title, content: text })
      const row = { id: newId(), table: tables.ticket!, columns, values }
      desk.drafts.set(row.id, row)
      desk.chats.set(sensitiveTriggerId, writeChat(company, friend, text))
    }
  return desk
})

function draftIn({ company, query, fields }: StaffCall): Row {
  const draft = deskOf(company).drafts.get(textOf(query.id ?? query.ticketId ?? fields.id))
  if (!draft) throw new Refusal(500, '工单已生成或已被删除')
  return draft
}

const isOfChat =
  ({ query }: StaffCall) =>
  ({ columns }: Row) =>
    columns.objectId === query.objectId && columns.objectType === query.objectType

const shownList = (call: StaffCall, rows: Row[]) =>
  rows.filter(isOfChat(call)).map(row => shownTicket(call, row))

function edit(call: StaffCall): Row {
  const row = draftIn(call)
  updateRecord(call, row)
  saveModules(call, row)
  return row
}

/** Files a draft as it stands. */
function generate(call: StaffCall, row: Row) {
  const { company, me, fields } = call
  const { store } = company
  const ticket = store.add('ticket', row.columns, row.values, me)
  moveModules(store, row, ticket)
  const { drafts, messages } = deskOf(company)
  messages.set(ticket.id, messages.get(row.id) ?? [])
  startFlow(store, ticket, me, fields.flowTaskIn as Handlers | undefined)
  drafts.delete(row.id)
  return new Said('生成成功', ticket.id)
}

function chatIn(call: StaffCall) {
  const chat = deskOf(call.company).chats.get(call.query.sensitiveTriggerId ?? '')
  if (!chat) throw new Refusal(500, '消息不存在或已过期')
  return chat
}

/** Pages are counted by so many messages, unless the app asks for more. */
const PAGE = 10

function messagePage(call: StaffCall) {
  const size = Number(call.query.size) || PAGE
  const current = Number(call.query.current) || 1
  return {
    records: chatIn(call).slice((current - 1) * size, current * size),
    total: CHAT_LENGTH,
    pages: Math.ceil(CHAT_LENGTH / size),
    current,
    size,
  }
}

const messageIds = ({ company, query }: StaffCall) => deskOf(company).messages.get(query.ticketId ?? '') ?? []

export const automaticRoutes: Routes = {
  'GET /ticket/ticketAutomatic/list': call => shownList(call, [...deskOf(call.company).drafts.values()]),
  'GET /ticket/ticket/listAutomatic': call => shownList(call, call.company.store.all('ticket')),
  'GET /ticket/ticketAutomatic/form': call => form(call, draftIn(call)),
  'PUT /ticket/ticketAutomatic': call => {
    edit(call)
    return new Said('保存成功')
  },
  'PUT /ticket/ticketAutomatic/updateGeneratedTicket': call => generate(call, edit(call)),
  'GET /ticket/ticketAutomatic/generatedTicket': call => generate(call, draftIn(call)),
  'GET /ticket/ticketCorpMessage/listCorpMessageId': messageIds,
  'PUT /ticket/ticketCorpMessage': ({ company, query, body }) => {
    deskOf(company).messages.set(query.ticketId ?? '', body as string[])
    return new Said('保存成功')
  },
  'GET /ticket/ticket/corpMessageList': call =>
    [...deskOf(call.company).chats.values()].flat().filter(({ id }) => messageIds(call).includes(id)),
  'POST /corp/corpMessageDetail/pageIndexBySensitiveTriggerId': call => ({
    messageDetailId: chatIn(call)[HIT]!.id,
    indexPage: Math.floor(HIT / PAGE) + 1,
  }),
  'POST /corp/corpMessageDetail/pageBySensitiveTriggerId': messagePage,
}
