/** Money of contracts: planned in batches, and invoiced. */
import type { Fields, Routes, StaffCall } from '../call.ts'
import { Refusal, Said } from '../reply.ts'
import { moneyOf, total, under } from './figures.ts'
import { addRecord } from './records.ts'
import { REJECTED } from './review.ts'
import { now } from './store.ts'

function planBatch(call: StaffCall) {
  for (const fields of call.body as Fields[]) addRecord({ ...call, fields, path: { table: 'arrivalPlan' } })
  return new Said('添加成功')
}

/** What a contract has left to invoice. */
function canMakeMoney({ company: { store }, query }: StaffCall): number {
  const invoices = under(store, 'makeInvoice', query.contractId)
  const asked = invoices.filter(({ columns }) => columns.status !== REJECTED)
  return moneyOf(store, store.find(query.contractId)) - total(store, asked)
}

/** The invoice has been written. */
function make({ company: { store }, me, fields }: StaffCall) {
  const { id, makeNum, realityMakeTime, logisticNum } = fields
  const row = store.find(id)
  if (row.columns.makeStatus === 2) throw new Refusal(500, '该发票已开票')
  Object.assign(row.columns, { makeStatus: 2, makeNum, realityMakeTime, logisticNum, updateTime: now() })
  const change = { systemField: 'makeStatus', systemFieldName: '开票状态' }
  store.record(row, 'modify', me, { content: [{ ...change, content: '待开票', updateContent: '已开票' }] })
}

export const moneyRoutes: Routes = {
  'POST /crm/arrivalPlan/saveBatch': planBatch,
  'GET /crm/makeInvoice/canMakeMoney': canMakeMoney,
  'PUT /crm/makeInvoice/make': make,
}
