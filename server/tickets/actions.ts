/** What is done to a ticket in one request. Each deed is told in its journey. */
import { textOf, type PersonCall, type Routes, type StaffCall } from '../call.ts'
import { now, type Row } from '../crm/store.ts'
import type { Process, Step } from '../flow/engine.ts'
import { Refusal, Said } from '../reply.ts'
import { closeTicket, rightsOn, standingOf, ticketIn } from './tickets.ts'

const done = () => new Said('操作成功')

/** The flow of a ticket that is still open, at the node where it stands. */
function openFlow({ company: { store } }: PersonCall, ticket: Row): { process: Process; step: Step } {
  const process = store.flow.processes.get(textOf(ticket.columns.processInstanceId))
  const { step } = standingOf(store, ticket)
  if (!process || !step) throw new Refusal(500, '工单已结束')
  return { process, step }
}

export const requireRight = (call: PersonCall, ticket: Row, right: string) => {
  if (!rightsOn(call, ticket)[right]) throw new Refusal(500, '您没有权限执行此操作')
}

function claim(call: StaffCall) {
  const ticket = ticketIn(call)
  requireRight(call, ticket, 'isGetTicket')
  const { process, step } = openFlow(call, ticket)
  call.company.store.flow.claim(process, { taskId: step.taskId, by: call.me })
  ticket.columns.updateTime = now()
  call.company.store.record(ticket, 'draw', call.me)
  return done()
}

function suspend(call: StaffCall, isSuspended: boolean) {
  const { store } = call.company
  const ticket = ticketIn(call)
  requireRight(call, ticket, isSuspended ? 'isSuspendTicket' : 'isUnSuspendTicket')
  const reason = textOf(call.fields.cause)
  store.flow.suspend(openFlow(call, ticket).process, call.me, isSuspended, reason)
  store.record(ticket, isSuspended ? 'suspend' : 'un_suspend', call.me, { content: { reason } })
  return done()
}

export function close(call: PersonCall) {
  const ticket = ticketIn(call)
  requireRight(call, ticket, 'isCloseTicket')
  closeTicket(call.company.store, ticket, call.me, textOf(call.fields.cause))
  return done()
}

/** Gives the node at which a ticket stands to somebody else. */
export function transfer(call: StaffCall, ticket = ticketIn(call)) {
  const { store, users } = call.company
  const { process, step } = openFlow(call, ticket)
  const nameOf = (id: unknown) => users.find(user => user.id === id)?.name ?? ''
  const [from, to] = [standingOf(store, ticket).processorId, textOf(call.fields.processorId)]
  const decision = { taskId: step.taskId, by: call.me, comment: textOf(call.fields.cause) }
  store.flow.handOver(process, decision, to, true)
  store.record(ticket, 'transfer', call.me, {
    content: [
      { systemField: 'userId', systemFieldName: '处理人', content: nameOf(from), updateContent: nameOf(to) },
    ],
  })
  return done()
}

function changePriority(call: StaffCall) {
  const ticket = ticketIn(call)
  requireRight(call, ticket, 'isModifyPriority')
  Object.assign(ticket.columns, { priority: call.fields.priority, updateTime: now() })
  call.company.store.record(ticket, 'modify_priority', call.me, { content: textOf(call.fields.priority) })
  return done()
}

function follow(call: StaffCall, isFollowed: boolean) {
  const { followers } = call.company.store
  const { id } = ticketIn(call, call.fields.ticketId ?? call.query.ticketId)
  const users = followers.get(id) ?? new Set()
  followers.set(id, users)
  if (isFollowed) users.add(call.me.id)
  else users.delete(call.me.id)
  return done()
}

function remove(call: StaffCall) {
  const { store } = call.company
  for (const id of call.path.ids!.split(',')) {
    requireRight(call, ticketIn(call, id), 'isDeleteTicket')
    for (const row of store.rows.values())
      if ([row.columns.ticketId, row.columns.parentTicketId].includes(id)) store.remove(row.id)
    store.remove(id)
  }
  return new Said('删除成功')
}

export const actionRoutes: Routes = {
  'PUT /ticket/ticket/draw': claim,
  'PUT /ticket/ticket/suspend': call => suspend(call, true),
  'PUT /ticket/ticket/unSuspend': call => suspend(call, false),
  'PUT /ticket/ticket/isClosed': close,
  'PUT /ticket/ticket/isArchive': call => {
    Object.assign(ticketIn(call).columns, { isArchive: 1, updateTime: now() })
    return done()
  },
  'PUT /ticket/ticket/transition': call => transfer(call),
  'PUT /ticket/ticket/assign': call => transfer(call),
  'PUT /ticket/ticket/updatePriority': changePriority,
  'POST /ticket/ticket/follow': call => follow(call, true),
  'DELETE /ticket/ticket/unfollow': call => follow(call, false),
  'DELETE /ticket/ticket/batch/:ids{[\\d,]+}': remove,
}
