/** Forms of tickets: what is filled in to file one, to edit it, and while it is worked on. */
import { textOf, type PersonCall, type StaffCall } from '../call.ts'
import { columnsIn, updateRecord } from '../crm/records.ts'
import type { Row } from '../crm/store.ts'
import { tables } from '../crm/tables.ts'
import { readValues } from '../crm/values.ts'
import type { Handlers } from '../flow/engine.ts'
import { Said } from '../reply.ts'
import { requireRight, transfer } from './actions.ts'
import { moduleLists, saveModules, stylesOf } from './modules.ts'
import { ticketTemplateTypes } from './seeds/templates.ts'
import {
  askedOf,
  columnsFrom,
  customerOf,
  isCustomer,
  standingOf,
  startFlow,
  templateOf,
  ticketIn,
} from './tickets.ts'
import { wholeTicket } from './view.ts'

/** Without their fields, which come with the form. */
export const templateTypes = () =>
  ticketTemplateTypes.map(({ id, name, templates }) => ({
    id,
    name,
    ticketTemplateVoList: templates.map(({ id, name, color, templateTypeId }) => ({
      id,
      name,
      color,
      templateTypeId,
    })),
  }))

/** The form of a template, filled in with a ticket when there is one. Handlers are named only when a flow begins. */
export function form(call: PersonCall, ticket?: Row, beginsFlow = !call.query.taskId) {
  const { store } = call.company
  const template = templateOf(call.query.ticketTemplateId ?? ticket?.columns.ticketTemplateId)
  const { fields, style, set } = store.forms[template.id]!
  return {
    ticketTemplate: {
      id: template.id,
      name: template.name,
      defineFormList: fields,
      formStyleVo: style,
      formSetVo: set,
      ticketTemplateComponent: template.component,
    },
    ticket: ticket ? wholeTicket(call, ticket) : undefined,
    moduleFormStyleVo: stylesOf(store, template.id),
    moduleList: ticket ? moduleLists(call, ticket) : [],
    flowTaskIn: beginsFlow ? askedOf(template) : [],
  }
}

export const formOfTicket = (call: PersonCall, beginsFlow?: boolean) =>
  form(call, call.query.ticketId ? ticketIn(call, call.query.ticketId) : undefined, beginsFlow)

const chosenIn = ({ fields }: PersonCall) => fields.flowTaskIn as Handlers | undefined

/** Files a ticket, and answers its id. */
export function file(call: PersonCall) {
  const { company, fields, me } = call
  const ticket = company.store.add(
    'ticket',
    {
      ...columnsIn(call, tables.ticket!, fields),
      ...columnsFrom(fields.ticketTemplateId),
      customerId: isCustomer(call) ? customerOf(call) : fields.customerId,
    },
    readValues(fields.ticketDetailList),
    me,
  )
  saveModules(call, ticket)
  startFlow(company.store, ticket, me, chosenIn(call))
  return new Said('提交成功', ticket.id)
}

/** Edits a ticket where it stands; what the form does not show is as it was. */
export function edit(call: StaffCall, ticket = ticketIn(call, call.fields.id)) {
  const said = updateRecord(call, ticket)
  saveModules(call, ticket)
  return said
}

/** Sends a ticket on its way once more. */
function restart(call: StaffCall, ticket: Row) {
  const { store } = call.company
  requireRight(call, ticket, 'isModifyTicket')
  const said = edit(call, ticket)
  const process = store.flow.find(textOf(ticket.columns.processInstanceId))
  store.flow.restart(process, call.me, chosenIn(call) ?? {})
  Object.assign(ticket.columns, { finalStatus: undefined, isClosed: 0, isArchive: 0 })
  store.record(ticket, 'restart', call.me)
  return said
}

/** A form that names the handlers of nodes begins the way anew; one that does not may name another for this node. */
export function save(call: StaffCall) {
  const ticket = ticketIn(call, call.fields.id)
  if (call.fields.flowTaskIn) return restart(call, ticket)
  const { processorId } = standingOf(call.company.store, ticket)
  if (call.fields.processorId && call.fields.processorId !== processorId) transfer(call, ticket)
  return edit(call, ticket)
}
