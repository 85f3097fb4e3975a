/** A ticket as it is sent: in a list, and whole. */
import { textOf, type PersonCall } from '../call.ts'
import { fieldOf } from '../crm/forms.ts'
import type { Row } from '../crm/store.ts'
import { wholeDetailList } from '../crm/values.ts'
import { shown, shownWhole } from '../crm/view.ts'
import { moduleLists } from './modules.ts'
import { ticketModules } from './seeds/templates.ts'
import { askedOf, rightsOn, standingOf, templateOf } from './tickets.ts'

export function shownTicket(call: PersonCall, ticket: Row) {
  const { store, users } = call.company
  const { step: _step, ...standing } = standingOf(store, ticket)
  const processor = users.find(({ id }) => id === standing.processorId)
  const linked = store.rows.get(String(ticket.columns.associateTicketId))
  return {
    ...shown(call, ticket, false),
    ...standing,
    branchId: processor?.branchId ?? '',
    processorUser: processor && { id: processor.id, name: processor.name, head: processor.head },
    title: store.nameOf(ticket),
    ticketNum: ticket.columns.generateNum,
    associateTicketNum: linked?.columns.generateNum,
    isFollow: store.followers.get(ticket.id)?.has(call.me.id) ? 1 : 0,
  }
}

/** What the layout tells of the modules that the ticket holds. */
const moduleContent = (ticket: Row) => {
  const { modules } = templateOf(ticket.columns.ticketTemplateId)
  return modules.length
    ? { module: modules.map(apiName => ({ apiName, moduleName: ticketModules[apiName]!.name })) }
    : undefined
}

export function wholeTicket(call: PersonCall, ticket: Row) {
  const { store, users } = call.company
  const { formStyleVo, formSetVo } = shownWhole(call, ticket) as Record<string, unknown>
  const { assistUserId, productId, uploadFileList, processInstanceId } = ticket.columns
  const handlers = store.flow.processes.get(textOf(processInstanceId))?.handlers
  const products = [productId ?? []].flat().map(id => store.find(id))
  const productName = fieldOf(store.forms.product!, 'name')!.id
  return {
    ...shownTicket(call, ticket),
    ticketDetailVoList: wholeDetailList(store, ticket),
    formStyleVo: { ...(formStyleVo as object), moduleContent: moduleContent(ticket) },
    formStyleId: (formStyleVo as { id: string }).id,
    formSetVo,
    assistUserList: users
      .filter(({ id }) => [assistUserId].flat().includes(id))
      .map(({ id, name, head }) => ({ id, name, head })),
    productVoList: products.map(({ id, columns, values }) => ({
      id,
      typeName: columns.typeName,
      productName: values[productName],
    })),
    uploadFileVoList: uploadFileList ?? [],
    moduleVoListList: moduleLists(call, ticket),
    flowTaskIn: Object.fromEntries(
      askedOf(templateOf(ticket.columns.ticketTemplateId)).map(({ taskKey }) => [
        taskKey,
        handlers?.[taskKey],
      ]),
    ),
    ticketAuthVo: rightsOn(call, ticket),
  }
}
