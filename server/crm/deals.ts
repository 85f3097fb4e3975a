/** Deals that are saved with others: quotations with their lines, contracts with what they win. */
import { textOf, type Fields, type Routes, type StaffCall } from '../call.ts'
import { Refusal } from '../reply.ts'
import { findToChange } from './access.ts'
import { total } from './figures.ts'
import { fieldOf } from './forms.ts'
import { addRecord, deleteRecords, updateRecord } from './records.ts'
import { enterStage, stagesOf } from './stages.ts'
import { now, type Row, type Store } from './store.ts'

const into = (call: StaffCall, table: string, fields: Fields): StaffCall => ({
  ...call,
  fields,
  path: { table },
})

/** In thousandths; nothing where there are no lines with an amount. */
function sumOfLines(store: Store, quotationId: string): string {
  const lines = store.all('quotationParticular').filter(({ columns }) => columns.quotationId === quotationId)
  return String(total(store, lines) || '')
}

/** An amount that nobody has given is what the lines come to, also once they have changed. */
function keepSums<Said>(store: Store, change: () => Said): Said {
  const { id: amount } = fieldOf(store.forms.quotation!, 'quote_amount')!
  const sums = store
    .all('quotation')
    .filter(({ id, values }) => !values[amount] || values[amount] === sumOfLines(store, id))
  const said = change()
  for (const { id, values } of sums) values[amount] = sumOfLines(store, id)
  return said
}

/** Those that are no longer among the lines go. */
function keepLines(call: StaffCall, quotationId: string, { customerId, quotationParticularList }: Fields) {
  const { store } = call.company
  const sent = (quotationParticularList ?? []) as Fields[]
  const kept = sent.map(({ id }) => id)
  keepSums(store, () => {
    for (const line of store.all('quotationParticular'))
      if (line.columns.quotationId === quotationId && !kept.includes(line.id)) store.rows.delete(line.id)
    for (const line of sent) {
      const own = into(call, 'quotationParticular', { ...line, quotationId, customerId })
      if (line.id) updateRecord(own)
      else addRecord(own)
    }
  })
}

/** A line that is written or deleted by itself. */
const ofLine = (write: (call: StaffCall) => unknown) => (call: StaffCall) =>
  keepSums(call.company.store, () => write({ ...call, path: { ...call.path, table: 'quotationParticular' } }))

const withoutLines = ({ quotationParticularList: _lines, ...fields }: Fields): Fields => fields

function addQuotation(call: StaffCall) {
  const said = addRecord(into(call, 'quotation', withoutLines(call.fields)))
  keepLines(call, (said.data as { id: string }).id, call.fields)
  return said
}

function updateQuotation(call: StaffCall) {
  const row = findToChange(call, call.fields.id)
  const said = updateRecord(into(call, 'quotation', withoutLines(call.fields)), row)
  keepLines(call, textOf(call.fields.id), call.fields)
  return said
}

/** A quotation leads to one contract only. */
function requireFree({ company: { store }, fields: { id, quotationId } }: StaffCall) {
  const isTaken = ({ id: other, columns }: Row) => other !== id && columns.quotationId === quotationId
  if (quotationId && store.all('contract').some(isTaken)) throw new Refusal(500, '该报价单已绑定订单')
}

/** A first contract makes the customer unless the form denies it, and may win its opportunity. */
function addContract(call: StaffCall) {
  requireFree(call)
  const { store } = call.company
  const { customerIsMake, opportunityIsTrade, ...fields } = call.fields
  const said = addRecord(into(call, 'contract', fields))
  const customer = store.rows.get(textOf(fields.customerId))
  if (customer && customer.columns.isMake !== 1 && textOf(customerIsMake) !== '0') {
    Object.assign(customer.columns, { isMake: 1, updateTime: now() })
    store.record(customer, 'trade', call.me)
  }
  const opportunity = store.rows.get(textOf(fields.opportunityId))
  const won = stagesOf(store, 'opportunity').find(({ columns }) => columns.isTrade === 1)
  if (opportunity && won && Number(opportunityIsTrade) === 1) enterStage(call, opportunity, won)
  return said
}

export const dealRoutes: Routes = {
  'POST /crm/quotation': addQuotation,
  'PUT /crm/quotation': updateQuotation,
  'POST /crm/quotationParticular': ofLine(addRecord),
  'PUT /crm/quotationParticular': ofLine(call => updateRecord(call, findToChange(call, call.fields.id))),
  'DELETE /crm/quotationParticular/:ids{[\\d,]+}': ofLine(deleteRecords),
  'POST /crm/contract': addContract,
  'PUT /crm/contract': call => {
    requireFree(call)
    return updateRecord(into(call, 'contract', call.fields), findToChange(call, call.fields.id))
  },
}
