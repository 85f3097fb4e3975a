/** What a clue turns into: a customer with a contact and, if it is wanted, an opportunity. */
import type { Fields, Routes, StaffCall } from '../call.ts'
import { Refusal, Said } from '../reply.ts'
import { findToChange } from './access.ts'
import { addRecord } from './records.ts'
import { askedNodes } from './review.ts'
import { enterStage, stagesOf } from './stages.ts'
import { now } from './store.ts'
import { tables } from './tables.ts'
import { readValues } from './values.ts'
import { shownWhole } from './view.ts'

const formTypes = ['customer', 'contacts', 'opportunity']

/** The forms of all that a clue can turn into, in one. */
function conversionForm(call: StaffCall) {
  const { store } = call.company
  const forms = formTypes.map(type => store.forms[type]!)
  return {
    clue: shownWhole(call, store.find(call.query.id)),
    defineFormList: forms.flatMap(({ fields }) => fields),
    formStyleList: forms.map(({ type, style }) => ({ ...style, type })),
    flowTaskIn: askedNodes('customer'),
  }
}

/** All or nothing: what would be refused is found before the first record is made. */
function convert(call: StaffCall) {
  const { store } = call.company
  const { id, toCustomerType, toContactsType, toOpportunityType, processFlowId } = call.fields
  const clue = findToChange(call, id)
  if (clue.columns.status === 3) throw new Refusal(500, '该线索已转换')
  const { contactsList = [], ...customer } = (call.fields.customer ?? {}) as Fields
  const contacts = contactsList as Fields[]
  if (toCustomerType === 'create')
    store.requireUnique(tables.customer!, readValues(customer.customerDetailList))
  for (const { contactsDetailList } of contacts)
    store.requireUnique(tables.contacts!, readValues(contactsDetailList))

  const add = (table: string, fields: Fields) =>
    (addRecord({ ...call, fields, path: { table } }).data as { id: string }).id
  const customerId =
    toCustomerType === 'create' ? add('customer', customer) : toCustomerType && call.fields.customerId
  const contactsId =
    toContactsType === 'create' ? add('contacts', { ...contacts[0], customerId }) : call.fields.contactsId
  if (toOpportunityType === 'create')
    add('opportunity', {
      ...(call.fields.opportunity as Fields),
      customerId,
      contactsIdList: [contactsId],
    })

  const converted = stagesOf(store, 'clue').find(({ columns }) => columns.isTrade === 1)
  if (processFlowId && converted) enterStage(call, clue, converted)
  Object.assign(clue.columns, { status: 3, isMake: 1, customerId, updateTime: now() })
  store.record(clue, 'transform', call.me)
  return new Said('转换成功')
}

export const conversionRoutes: Routes = {
  'GET /crm/clue/transitionCustomerForm': conversionForm,
  'POST /crm/clue/transitionCustomer': convert,
}
