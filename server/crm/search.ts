/** One word, looked for in the records of every kind. */
import { textOf, type Routes, type StaffCall } from '../call.ts'
import { followsWith } from './journey.ts'
import { listedRows, wordsOf } from './lists.ts'
import type { Row } from './store.ts'
import { mayFind } from './tables.ts'

/**
 * Each name is used both for the right to find and as the table to list, and the order here is the
 * order of the answer. Pools and follows are handled apart.
 */
const kinds = [
  'clue',
  'customer',
  'contacts',
  'opportunity',
  'quotation',
  'agent',
  'contract',
  'arrival',
  'deputy',
  'makeInvoice',
]

function searchAll(call: StaffCall) {
  const { me, company } = call
  const { store } = company
  const q = (call.query.q ?? '').trim()
  // Phone numbers sit in the values under field ids, so the form of the row's type tells which ids
  // to read.
  const numbers = ({ table, values }: Row) =>
    (store.forms[table.type]?.fields ?? [])
      .filter(({ formType }) => formType === 'phone')
      .map(({ id }) => values[id] ?? '')
  const customer = ({ columns }: Row) => store.rows.get(textOf(columns.customerId))
  // A record also matches through its customer: a contract is found by the customer's phone
  // number, even if nothing in the contract holds it.
  const wordsAbout = (row: Row) =>
    [row, customer(row)].flatMap(about => (about ? [wordsOf(store, about), ...numbers(about)] : []))
  // The listing gets no fields from the request, so just the word narrows it.
  const found = (table: string, kind: string) =>
    listedRows({ ...call, fields: {} }, table, kind).filter(row =>
      wordsAbout(row).some(text => text.includes(q)),
    )
  // Pooled clues are searched once and then shared out among the pools by poolId.
  const pooled = found('clue', 'poolPage')
  const pools = mayFind(me, 'pool') ? store.all('pool') : []
  return {
    ...Object.fromEntries(
      kinds
        .filter(name => mayFind(me, name))
        .map(name => {
          // The key is the type of the first row's table; with nothing found there is no row to
          // ask, so the kind's own name stands in.
          const rows = found(name, 'page')
          return [rows[0]?.table.type ?? name, rows.map(({ id }) => id)]
        }),
    ),
    follow: mayFind(me, 'follow') ? followsWith(call, q).map(({ id }) => id) : [],
    cluePool: pools.map(pool => ({
      id: pool.id,
      name: store.nameOf(pool),
      dataList: pooled.filter(({ columns }) => textOf(columns.poolId) === pool.id).map(({ id }) => id),
    })),
  }
}

export const searchRoutes: Routes = { 'GET /crm/common/searchAll': searchAll }
