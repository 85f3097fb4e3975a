/** Tickets of customers and colleagues, at the desk and in the customers' portal. */
import type { Area } from '../admission.ts'
import { textOf, type PersonCall, type StaffCall } from '../call.ts'
import { attributesOf } from '../crm/forms.ts'
import { detailList } from '../crm/values.ts'
import { formSet } from '../crm/definitions.ts'
import { forTask, processTasks, urge } from '../flow/index.ts'
import { actionRoutes, close } from './actions.ts'
import { automaticRoutes } from './automatic.ts'
import { eventRoutes, memberEvents, write } from './events.ts'
import { edit, file, formOfTicket, save, templateTypes } from './forms.ts'
import { count, countWaiting, find, listPage, memberPage } from './lists.ts'
import { moduleRoutes, shownModule } from './modules.ts'
import { subTicketRoutes } from './subTickets.ts'
import { ticketIn } from './tickets.ts'
import { shownTicket, wholeTicket } from './view.ts'

/** Under a customer, or a contract. */
const listUnder = (call: StaffCall, column: string) =>
  find({ ...call, fields: {} }, ({ columns }) => columns[column] === call.query[column]).map(row =>
    shownTicket(call, row),
  )

const subjectOf = ({ company: { store }, query, fields }: PersonCall) => {
  const { plan, subjectId } = store.flow.find(query.processInstanceId ?? fields.processInstanceId)
  return { objectType: plan.objectType, row: store.find(subjectId) }
}

/** What a task of the desk is about: a ticket, or one row of its modules. */
function review(call: StaffCall) {
  const { objectType, row } = subjectOf(call)
  const data = objectType === 'ticket' ? wholeTicket(call, row) : shownModule(call, row)
  return { objectType, operationType: 'create', objectName: call.company.store.nameOf(row), data }
}

/** What was filled in since the ticket was filed. */
function reviewFields(call: StaffCall) {
  const { store } = call.company
  const ticket = ticketIn(call, call.query.ticketId)
  const later = store.formOf(ticket)!.fields.filter(field => !attributesOf(field).isCreate)
  const ids = later.map(({ id }) => id)
  return {
    ticketDetail: detailList(store, ticket, false).filter(
      ({ defineFormId, defineFormContent }) => defineFormContent && ids.includes(defineFormId),
    ),
    defineForm: later,
  }
}

const moduleCount = (call: StaffCall) => ({
  reviewStatusCount: count(call, 'reviewStatusPage'),
  suspendCount: count(call, 'isSuspendPage'),
  completeCount: count(call, 'isCompletePage'),
  closedCount: count(call, 'isClosedPage'),
  archiveCount: count(call, 'isArchivePage'),
})

const ticketStatuses = [
  {
    id: '17000000000000013100',
    name: '处理状态',
    ticketStatusList: [
      { id: '17000000000000013101', name: '待处理' },
      { id: '17000000000000013102', name: '处理中' },
      { id: '17000000000000013103', name: '已解决' },
    ],
  },
]

export const tickets: Area = {
  everybody: {
    'GET /ticket/member/ticketTemplateType/formList': templateTypes,
    'GET /ticket/member/ticketTemplateType/isCustomerFormList': templateTypes,
  },
  staff: {
    ...actionRoutes,
    ...eventRoutes,
    ...moduleRoutes,
    ...subTicketRoutes,
    ...automaticRoutes,
    'GET /ticket/ticketTemplateType/formList': templateTypes,
    'GET /ticket/ticketStatus/list': () => ticketStatuses,
    'GET /ticket/ticket/form': call => formOfTicket(call),
    'GET /ticket/ticket/allFieldForm': call => formOfTicket(call, false),
    'GET /ticket/reviewHistory/ticketForm': call => formOfTicket(call, false),
    'POST /ticket/ticket': file,
    'PUT /ticket/ticket': save,
    'PUT /ticket/ticket/allField': call => edit(call),
    'PUT /ticket/reviewHistory/updateTicket': forTask(call => edit(call)),
    'GET /ticket/reviewHistory/ticketDetail': review,
    'GET /ticket/reviewHistory/ticketFormDetailList': reviewFields,
    'GET /ticket/ticket/indexCount': call => ({
      allCount: count(call, 'page'),
      myCount: count(call, 'myCreatePage'),
      processorCount: count(call, 'myProcessorPage'),
    }),
    'GET /ticket/ticket/moduleCount': moduleCount,
    'POST /ticket/count/countWaitingTask': countWaiting,
    'GET /ticket/ticket/listInCustomer': call => listUnder(call, 'customerId'),
    'GET /ticket/ticket/listInContract': call => listUnder(call, 'contractId'),
    'POST /ticket/ticket/:list{\\w*[Pp]age}': listPage,
    'POST /user/ticket/:list{pending-\\w+}': listPage,
    'GET /ticket/ticket/:id{\\d+}': call => wholeTicket(call, ticketIn(call)),
  },
  members: {
    'GET /system/member/formSet/findNew': formSet,
    'GET /ticket/member/ticket/form': call => formOfTicket(call),
    'POST /ticket/member/ticket': file,
    'GET /ticket/member/ticket/eventList': memberEvents,
    'POST /ticket/member/ticket/reply': call => write(call, ticketIn(call, call.fields.ticketId), 'reply'),
    'PUT /ticket/member/ticket/isClosed': close,
    'POST /ticket/member/ticket/:list{\\w*[Pp]age}': memberPage,
    'GET /ticket/member/ticket/:id{\\d+}': call => wholeTicket(call, ticketIn(call)),
    'GET /system/member/task/processTaskList': call => processTasks(ofOwnTicket(call)),
    'GET /system/member/task/processRecord': call => processTasks(ofOwnTicket(call)),
    'POST /system/member/task/reminder': call => urge(ofOwnTicket(call)),
  },
}

/** Customers see the flows of their own tickets. */
function ofOwnTicket(call: PersonCall): PersonCall {
  const id = textOf(call.query.procInsId ?? call.fields.procInsId)
  ticketIn(call, call.company.store.flow.find(id).subjectId)
  return call
}
