/** Records as they stand under review, each found by its flow. */
import { textOf, type Fields, type Routes, type StaffCall } from '../call.ts'
import { fileInfo } from '../files/index.ts'
import { forTask } from '../flow/index.ts'
import { Said } from '../reply.ts'
import { shownEvent } from './journey.ts'
import { recordForm, updateRecord } from './records.ts'
import { now, type Row } from './store.ts'
import { shown, shownWhole } from './view.ts'

/**
 * The id in the query wins over the one in the fields, so one lookup serves the GET routes and the
 * PUT ones. The fallback applies when the query has no such key at all.
 */
const processOf = ({ company, query, fields }: StaffCall) =>
  company.store.flow.find(query.processInstanceId ?? fields.processInstanceId)

/**
 * Two steps lead to the record: the flow gives the process, and the subjectId of the process gives
 * the row. This suits processes about a record; for a follow the subjectId is the id of an event,
 * so followDetail looks it up by itself.
 */
const rowOf = (call: StaffCall): Row => call.company.store.find(processOf(call).subjectId)

/**
 * Builds the envelope that the detail answers share. Ids and status are read from the stored
 * columns, while the two names come from the shown form of the row. A row without an operationType
 * counts as a creation.
 */
function review(call: StaffCall, row: Row, data: object) {
  const { operationType = 'create', status, customerId, contractId } = row.columns
  const { customerName, contractName } = shown(call, row) as Record<string, unknown>
  return { operationType, status, customerId, customerName, contractId, contractName, data }
}

/** The records of a kind that stand under another. */
const under = ({ company: { store } }: StaffCall, { id, table }: Row, name: string): Row[] =>
  store.all(name).filter(({ columns }) => columns[`${table.name}Id`] === id)

const customerDetail = (call: StaffCall) => {
  const row = rowOf(call)
  // With a customer row the column compared is customerId, since under builds it from the name of
  // the row's table.
  const contractsVoList = under(call, row, 'contacts').map(contact => shownWhole(call, contact))
  return review(call, row, { ...shownWhole(call, row), contractsVoList })
}

const contactsDetail = (call: StaffCall) => {
  const row = rowOf(call)
  const contact = shownWhole(call, row)
  return { ...review(call, row, contact), dataList: [contact] }
}

function followDetail(call: StaffCall) {
  const { store, users } = call.company
  const event = store.events.find(({ id }) => id === processOf(call).subjectId)
  if (!event) return null
  const row = store.find(event.objectId)
  // A follow may be written on a customer or on something that belongs to one. An opportunity
  // leads to its customer through customerId; a row whose customerId matches no stored row stands
  // for the customer itself.
  const customer = store.rows.get(textOf(row.columns.customerId)) ?? row
  // One id and a list of ids both become a flat list. Without partners it holds just undefined,
  // which matches no user.
  const companions = [event.more.eventPartnerUserId].flat()
  return {
    operationType: 'create',
    status: event.more.status,
    customerId: customer.id,
    customerName: store.nameOf(customer),
    data: {
      ...shownEvent(call, event),
      eventPartnerUser: users
        .filter(({ id }) => companions.includes(id))
        .map(({ id, name }) => ({ id, name })),
    },
  }
}

const contractDetail = (call: StaffCall) => {
  const row = rowOf(call)
  const contract = shownWhole(call, row)
  return review(call, row, { ...contract, formStyleList: [contract.formStyleVo] })
}

/** The form of the record, which is mended where it stands. */
const form = (call: StaffCall) => {
  // Serves customers and contracts alike, because the table of the row decides which form is
  // built.
  const row = rowOf(call)
  return { ...recordForm(call, row.table, row), reviewHistory: review(call, row, shownWhole(call, row)) }
}

/**
 * The row to change comes from the process, not from a record id in the request.
 */
const fillIn = (call: StaffCall) => updateRecord(call, rowOf(call))

/** Files that are put to a record by and by: reports on a customer, letters about an invoice. */
function attach(call: StaffCall) {
  for (const { id, objectId, type } of call.body as Fields[]) {
    const { columns } = call.company.store.find(objectId)
    const file = {
      ...fileInfo(call.world, textOf(id)),
      objectId,
      type,
      createTime: now(),
      creatorName: call.me.name,
    }
    // Has to be assigned, not pushed: for a record without attachments attachmentsOf returns a
    // fresh array that the columns don't hold, so a pushed file would be lost.
    columns.attachments = [...attachmentsOf(columns), file]
  }
  return new Said('上传成功')
}

const attachmentsOf = ({ attachments = [] }: Row['columns']) => attachments as object[]

export const reviewRoutes: Routes = {
  'GET /crm/reviewHistory/customerDetail': customerDetail,
  'GET /crm/reviewHistory/contactsDetail': contactsDetail,
  'GET /crm/reviewHistory/followDetail': followDetail,
  'GET /crm/reviewHistory/contractDetail': contractDetail,
  'GET /crm/reviewHistory/customerForm': form,
  'GET /crm/reviewHistory/contractForm': form,
  'PUT /crm/reviewHistory/updateCustomer': forTask(fillIn),
  'PUT /crm/reviewHistory/updateContract': forTask(fillIn),
  'POST /crm/:table/uploadField': attach,
  'GET /crm/:table/uploadFieldList': ({ company, query }) =>
    attachmentsOf(company.store.find(query.id ?? query.customerId).columns),
  'GET /crm/reviewHistory/approvalDetail': call => review(call, rowOf(call), shownWhole(call, rowOf(call))),
  'GET /crm/reviewHistory/makeInvoiceDetail': call =>
    review(call, rowOf(call), shownWhole(call, rowOf(call))),
}
