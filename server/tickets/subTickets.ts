/** Smaller tasks split off a ticket. They have no flow: whoever handles one moves it on by hand. */
import { textOf, type Fields, type Routes, type StaffCall } from '../call.ts'
import type { Person } from '../company.ts'
import { now, type Row, type Store } from '../crm/store.ts'
import { shown } from '../crm/view.ts'
import { toPage } from '../paging.ts'
import { Refusal, Said } from '../reply.ts'
import { ticketIn } from './tickets.ts'

const WAITING = 1
const DONE = 3

export function splitOff(store: Store, ticket: Row, by: Person, fields: Fields, createTime = now()): Row {
  const { title, content, processorId, priority } = fields
  const { ticketTemplateTypeName } = ticket.columns
  return store.add(
    'ticketSon',
    {
      createTime,
      name: title,
      title,
      content,
      processorId,
      priority,
      ticketTemplateTypeName,
      parentTicketId: ticket.id,
      status: WAITING,
      isDraw: 0,
    },
    {},
    by,
  )
}

function subTicketIn({ company: { store }, path, fields }: StaffCall): Row {
  const row = store.find(path.id ?? fields.id)
  if (row.table.name !== 'ticketSon') throw new Refusal(500, '子工单不存在或已被删除')
  return row
}

function rightsOn({ me }: StaffCall, { columns }: Row) {
  const isHandler = columns.processorId === me.id
  const flag = (isAllowed: boolean) => (isAllowed ? 1 : 0)
  const isInCharge = isHandler || columns.creator === me.id || me.scope === 'all'
  return {
    isGetTicket: flag(isHandler && !columns.isDraw),
    isReplyTicket: 1,
    isModifyTicket: flag(isInCharge),
    isDeleteTicket: flag(columns.creator === me.id || me.scope === 'all'),
    isModifyStatus: flag(isHandler),
    isModifyPriority: flag(isInCharge),
    isAssignTicket: flag(isInCharge && columns.status !== DONE),
  }
}

/** The one that is named, if the caller has that right on it. */
function subTicketFor(call: StaffCall, right: keyof ReturnType<typeof rightsOn>): Row {
  const row = subTicketIn(call)
  if (!rightsOn(call, row)[right]) throw new Refusal(500, '您没有权限执行此操作')
  return row
}

function shownSubTicket(call: StaffCall, row: Row) {
  const { columns } = row
  return {
    ...shown(call, row),
    ticketNum: columns.generateNum,
    processorName: call.company.users.find(({ id }) => id === columns.processorId)?.name ?? '',
    ticketAuthVo: rightsOn(call, row),
  }
}

function changePriority(call: StaffCall) {
  const row = subTicketFor(call, 'isModifyPriority')
  Object.assign(row.columns, { priority: call.fields.priority, updateTime: now() })
  call.company.store.record(row, 'modify_priority', call.me, { content: textOf(call.fields.priority) })
  return new Said('优先级已修改')
}

/** Only forwards. */
function moveOn(call: StaffCall) {
  const row = subTicketFor(call, 'isModifyStatus')
  const status = Number(call.fields.status)
  if (status <= Number(row.columns.status)) throw new Refusal(500, '状态已被更新，请刷新后查看')
  Object.assign(row.columns, { status, updateTime: now() })
  call.company.store.record(row, 'modify_status', call.me, { content: String(status) })
  return new Said('状态已修改')
}

/** Whoever gets it has to claim it. */
function handOver(call: StaffCall) {
  const { store, users } = call.company
  const row = subTicketFor(call, 'isAssignTicket')
  const nameOf = (id: unknown) => users.find(user => user.id === id)?.name ?? ''
  const [before, after] = [nameOf(row.columns.processorId), nameOf(call.fields.processorId)]
  if (!after) throw new Refusal(500, '请选择处理人')
  Object.assign(row.columns, { processorId: call.fields.processorId, isDraw: 0, updateTime: now() })
  const content = [{ systemFieldName: '处理人', content: before, updateContent: after }]
  store.record(row, 'transfer', call.me, { content })
  return new Said('处理人已修改')
}

function edit(call: StaffCall) {
  const row = subTicketFor(call, 'isModifyTicket')
  const { title, content } = call.fields
  const changed = [
    { systemFieldName: '工单标题', formType: 'text', content: row.columns.title, updateContent: title },
    {
      systemFieldName: '工单内容',
      formType: 'rich_text',
      content: row.columns.content,
      updateContent: content,
    },
  ].filter(({ content, updateContent }) => content !== updateContent)
  Object.assign(row.columns, { name: title, title, content, updateTime: now() })
  if (changed.length) call.company.store.record(row, 'modify', call.me, { content: changed })
  return new Said('修改成功')
}

function claim(call: StaffCall) {
  const row = subTicketIn(call)
  if (!rightsOn(call, row).isGetTicket) throw new Refusal(500, '该子工单由他人处理，您无法领取')
  Object.assign(row.columns, { isDraw: 1, updateTime: now() })
  call.company.store.record(row, 'draw', call.me)
  return new Said('领取成功')
}

const under = ({ company: { store } }: StaffCall, ticketId: unknown) =>
  store.all('ticketSon').filter(({ columns }) => columns.parentTicketId === ticketId)

const page =
  (column?: string) =>
  (call: StaffCall): object => {
    const q = textOf(call.fields.q)
    const rows = call.company.store
      .all('ticketSon')
      .filter(
        ({ columns }) => textOf(columns.title).includes(q) && (!column || columns[column] === call.me.id),
      )
      .reverse()
    const page = toPage(rows, call)
    return { ...page, records: page.records.map(row => shownSubTicket(call, row)) }
  }

export const subTicketRoutes: Routes = {
  'GET /ticket/ticketSon/listByTopTicketId': call =>
    under(call, ticketIn(call, call.query.ticketId).id).map(row => shownSubTicket(call, row)),
  'POST /ticket/ticketSon/page': page(),
  'POST /ticket/ticketSon/myCreatePage': page('creator'),
  'POST /ticket/ticketSon/myProcessorPage': page('processorId'),
  'GET /ticket/ticketSon/:id{\\d+}': call => shownSubTicket(call, subTicketIn(call)),
  'POST /ticket/ticketSon': call => {
    const ticket = ticketIn(call, call.fields.parentTicketId)
    return new Said('添加成功', splitOff(call.company.store, ticket, call.me, call.fields).id)
  },
  'PUT /ticket/ticketSon': edit,
  'PUT /ticket/ticketSon/updatePriority': changePriority,
  'PUT /ticket/ticketSon/updateStatus': moveOn,
  'PUT /ticket/ticketSon/updateProcessorId': handOver,
  'PUT /ticket/ticketSon/draw': claim,
  'DELETE /ticket/ticketSon': call => {
    call.company.store.remove(subTicketFor(call, 'isDeleteTicket').id)
    return new Said('删除成功')
  },
}
