/** Short lists without pages: the records under another one, and the vocabularies of the forms. */
import type { Routes, StaffCall } from '../call.ts'
import { UnknownPath } from '../reply.ts'
import { companyAccounts } from './seeds/vocabulary.ts'
import type { Row, Store } from './store.ts'
import { references, tableIn, tables } from './tables.ts'
import { productLines, shown } from './view.ts'

/** `/crm/customer/contactsList` → the table of its records. */
const lists: Record<string, string> = {
  contactsList: 'contacts',
  customerList: 'customer',
  clueList: 'clue',
  opportunityList: 'opportunity',
  quotationList: 'quotation',
  contractList: 'contract',
  arrivalList: 'arrival',
  arrivalPlanList: 'arrivalPlan',
  makeInvoiceList: 'makeInvoice',
  invoiceList: 'makeInvoice',
  rivalList: 'rival',
  customerTurnoverList: 'customerTurnover',
}

/** Lists of the table's own records. */
const ownLists = ['list', 'allList', 'formList', 'formListByCustomer']

/** Two records belong together when either names the other, alone or in a list. */
const belongTogether = (row: Row, other: Row) =>
  row.columns[`${other.table.name}Id`] === other.id ||
  [row.columns[`${other.table.name}IdList`]].flat().includes(other.id) ||
  [other.columns[`${row.table.name}IdList`]].flat().includes(row.id)

/** The address names the records that the list is under: `customerId=…`. Other members narrow by column. */
function listUnder(call: StaffCall) {
  const table = tableIn(call)
  const { store } = call.company
  const list = call.path.list!
  const target = ownLists.includes(list) ? table.name : lists[list]
  if (!target) throw new UnknownPath()
  const fits = (row: Row) =>
    Object.entries(call.query).every(([name, value]) => {
      const other = store.rows.get(value)
      if (!value || ['current', 'size'].includes(name)) return true
      if (other) return belongTogether(row, other)
      return name in row.columns ? row.columns[name] === value : !(name in references)
    })
  const rows = store.all(target).filter(fits)
  // what is kept by hand stands in its own order
  const isInOrder = rows[0]?.columns.sort || tables[target]!.areLines
  return (isInOrder ? rows : rows.reverse()).map(row => shown(call, row))
}

/** All below a record, which itself is left out: its own children stand at the top. */
function below(store: Store, table: string, id: string): Row[] {
  const seen = new Set([id])
  const under = (parentId: string): Row[] =>
    store
      .all(table)
      .filter(row => row.columns.parentId === parentId && !seen.has(row.id) && seen.add(row.id))
      .flatMap(child => [child, ...under(child.id)])
  return under(id)
}

/** It is the record itself, or one below it. */
export const isWithin = (store: Store, { id, table }: Pick<Row, 'id' | 'table'>, other: unknown): boolean =>
  other === id || below(store, table.name, id).some(row => row.id === other)

function hierarchy(call: StaffCall) {
  const { name } = tableIn(call)
  const id = call.query[`${name}Id`] ?? ''
  return below(call.company.store, name, id).map(row => {
    const view = shown(call, row)
    return row.columns.parentId === id ? { ...view, parentId: '0' } : view
  })
}

const ownClues = (call: StaffCall) =>
  call.company.store
    .all('clue')
    .filter(row => row.columns.userId === call.me.id && row.columns.status !== 3)
    .map(row => shown(call, row))
    .filter(({ name }) => name.includes(call.query.name ?? ''))

export const relatedRoutes: Routes = {
  'GET /crm/invoice/company/list': () => companyAccounts,
  'GET /crm/clue/selfList': ownClues,
  'GET /crm/opportunity/opportunityProductList': call =>
    productLines(call, call.company.store.find(call.query.id), 'opportunityProductList'),
  'GET /crm/contractProduct/formList': call =>
    productLines(call, call.company.store.find(call.query.contractId), 'contractProductList').map(line => ({
      ...line,
      typeName: line.productVo.typeName,
      productName: line.productVo.name,
    })),
  'GET /crm/:table/hierarchyList': hierarchy,
  'GET /crm/:table/:list{\\w*[Ll]ist\\w*}': listUnder,
}
