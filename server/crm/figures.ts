/**
 * What has been paid, planned and invoiced. Nobody keeps these figures: they follow from the records, wherever
 * they are shown.
 */
import { textOf } from '../call.ts'
import { fieldOf } from './forms.ts'
import { companyAccounts } from './seeds/vocabulary.ts'
import type { Columns, Row, Store } from './store.ts'

/** In thousandths. */
export function moneyOf({ formOf }: Store, row: Row): number {
  const form = formOf(row)
  const field = form && fieldOf(form, 'money')
  return Number(field ? row.values[field.id] : row.columns.money) || 0
}

export const total = (store: Store, rows: Row[]): number =>
  rows.reduce((sum, row) => sum + moneyOf(store, row), 0)

const accountOf = ({ columns }: Row): Columns => ({
  companyInvoiceName: companyAccounts.find(({ id }) => id === columns.companyInvoiceId)?.openingBank,
})

const figures: Partial<Record<string, (store: Store, row: Row) => Columns>> = {
  opportunity: (store, row) => ({
    money: moneyOf(store, row),
    // the first stage is entered with the record
    processSwitchTime: row.columns.processSwitchTime ?? row.columns.createTime,
  }),
  quotation: (store, row) => ({
    isBound: store.all('contract').some(({ columns }) => columns.quotationId === row.id) ? 1 : 0,
  }),
  contract: (store, row) => ({ contractName: store.nameOf(row), contractMoney: moneyOf(store, row) }),
  arrivalPlan: (store, row) => ({
    ...accountOf(row),
    isArrival: store.all('arrival').some(({ columns }) => columns.arrivalPlanId === row.id) ? 1 : 0,
  }),
  arrival: ({ rows, company }, row) => {
    const { arrivalPlanId, makeInvoiceId, branchId } = row.columns
    return {
      ...accountOf(row),
      arrivalPlanPeriodNum: rows.get(textOf(arrivalPlanId))?.columns.periodNum,
      makeInvoiceMoney: rows.get(textOf(makeInvoiceId))?.columns.money,
      branchName: company.branches.find(({ id }) => id === branchId)?.name,
    }
  },
}

export const figuresOf = (store: Store, row: Row): Columns => figures[row.table.name]?.(store, row) ?? {}

/** Records of a kind that belong to a contract. */
export const under = (store: Store, table: string, contractId: unknown): Row[] =>
  store.all(table).filter(({ columns }) => columns.contractId === contractId)

/** The plans of a contract are numbered. */
export const nextPeriod = (store: Store, contractId: unknown): number =>
  Math.max(0, ...under(store, 'arrivalPlan', contractId).map(({ columns }) => Number(columns.periodNum))) + 1

/** A contract is gone, with all that was planned for it. What was paid stays, and is the customer's. */
export function endContract(store: Store, contractId: string): void {
  for (const { id } of [
    ...under(store, 'arrivalPlan', contractId),
    ...under(store, 'makeInvoice', contractId),
  ])
    store.remove(id)
  for (const { columns } of under(store, 'arrival', contractId))
    Object.assign(columns, { contractId: '', arrivalPlanId: '', makeInvoiceId: '' })
}
