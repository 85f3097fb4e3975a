/** Figures of the CRM tab, counted from the records. */
import { textOf, type Routes, type StaffCall } from '../call.ts'
import { UnknownPath } from '../reply.ts'
import { usersInScope } from '../staff/index.ts'
import { moneyOf, total } from './figures.ts'
import { REJECTED } from './review.ts'
import type { Row } from './store.ts'

/**
 * The query goes before the body, and an empty value there counts as missing.
 */
const asked = ({ query, fields }: StaffCall, name: string) => textOf(query[name] || fields[name])

/** The records of the period that was asked for, by those whom the scope takes in. A refused order is none. */
function countedRows(call: StaffCall, table: string): Row[] {
  const [from, until] = [asked(call, 'beginTime'), asked(call, 'endTime')]
  const users = usersInScope(call)
  // Times are compared as text, which works because createTime runs from year down to second with
  // padded parts. Both ends are included, but an end given as a bare day would sort before the
  // times of that day and leave them out.
  return call.company.store.all(table).filter(({ columns }) => {
    if (table === 'contract' && columns.status === REJECTED) return false
    const time = textOf(columns.createTime)
    return users.has(textOf(columns.userId)) && (!from || time >= from) && (!until || time <= until)
  })
}

function saleCount(call: StaffCall) {
  const { store } = call.company
  const [from, until] = [asked(call, 'beginTime'), asked(call, 'endTime')]
  const rows = (table: string) => countedRows(call, table)
  const users = usersInScope(call)
  // Follow-ups are events, not rows, so they are filtered here and count for whoever wrote them,
  // while countedRows goes by the userId of the record. An empty start needs no test of its own,
  // as every text is >= ''.
  const follows = store.events.filter(
    ({ type, creator, createTime }) =>
      type === 'follow' && users.has(creator) && createTime >= from && (!until || createTime <= until),
  )
  return {
    customerCount: rows('customer').length,
    contactsCount: rows('contacts').length,
    followCount: follows.length,
    opportunityNum: rows('opportunity').length,
    contractNum: rows('contract').length,
    arrivalSumMoney: total(store, rows('arrival')),
    opportunitySumMoney: total(store, rows('opportunity')),
    contractSumMoney: total(store, rows('contract')),
  }
}

/** `/crm/contract/sumMoneyTop10`, `/crm/opportunity/tradeCountTop10Branch` … */
function ranking(call: StaffCall) {
  const { store, users } = call.company
  // tradeCountTop10Branch gives "trade", "Count" and "Branch"; sumMoneyTop10 gives only the
  // measure. The route lets through more than this pattern does, and without a match the empty
  // list leaves measure undefined, which ends in UnknownPath.
  const [, trade, measure, byBranch] =
    call.path.ranking!.match(/^(trade)?(sumMoney|count)Top10(Branch)?$/i) ?? []
  if (!measure) throw new UnknownPath()
  const won = store
    .all('process')
    .filter(stage => stage.columns.isTrade)
    .map(stage => stage.id)
  // With the trade prefix only records in a won stage count. A table name that does not exist
  // gives an empty ranking, not an error.
  const rows = countedRows(call, call.path.table!).filter(
    row => !trade || won.includes(textOf(row.columns.processId)),
  )

  const ranks = new Map<
    string,
    { id: string; name?: string; branchName?: string; sumMoney: number; countNum: number }
  >()
  for (const row of rows) {
    // Relies on countedRows having kept only owners in the scope, each of whom must be among the
    // company's users.
    const user = users.find(user => user.id === row.columns.userId)!
    const id = byBranch ? user.branchId : user.id
    const name = byBranch ? { branchName: user.branchName } : { name: user.name }
    const rank = ranks.get(id) ?? { id, ...name, sumMoney: 0, countNum: 0 }
    // Both figures are added up whichever was asked for; the measure only decides the order.
    // Setting a known key keeps its place in the map, so equal ranks stay in the order of their
    // first record.
    ranks.set(id, { ...rank, sumMoney: rank.sumMoney + moneyOf(store, row), countNum: rank.countNum + 1 })
  }
  // The pattern ignores case, so the measure may be "count" or "Count".
  const key = measure.toLowerCase() === 'count' ? 'countNum' : 'sumMoney'
  return [...ranks.values()].sort((a, b) => b[key] - a[key]).slice(0, 10)
}

function countByProcess(call: StaffCall) {
  const { store } = call.company
  const rows = countedRows(call, 'opportunity')
  return store
    .all('process')
    .filter(stage => stage.columns.type === 'opportunity')
    .map(stage => {
      // A stage without opportunities stays in the answer, with a count and sum of 0.
      const here = rows.filter(row => row.columns.processId === stage.id)
      return {
        objectId: stage.id,
        value: stage.columns.name,
        allCount: here.length,
        sumMoney: total(store, here),
      }
    })
}

/**
 * For one seller, the same for each. It must be in the unit that total returns, because share
 * divides one by the other.
 */
const MONTHLY_TARGET = 1_500_000_000

/** Each seller's part of the target in the months that were asked for, the best first. */
function performance(call: StaffCall) {
  const { store, users } = call.company
  // Padded to match the first seven characters of createTime: month 3 becomes 03, 12 stays.
  // Without a monthList no record counts and the target is 0.
  const months = ((call.fields.monthList ?? []) as unknown[]).map(
    month => `${textOf(call.fields.year)}-${textOf(month).padStart(2, '0')}`,
  )
  // The spelling is that of the request and has to stay; any other value counts contracts.
  const table = call.fields.indicatorsType === 'arrivalMenoy' ? 'arrival' : 'contract'
  const rows = countedRows(call, table).filter(row =>
    months.includes(textOf(row.columns.createTime).slice(0, 7)),
  )
  const scope = usersInScope(call)
  // Being in the scope is not enough: only users with the right to customers are listed, so
  // records of the others enter neither this list nor wholePerformance.
  return users
    .filter(user => scope.has(user.id) && user.rights.includes('crm/customer/customer'))
    .map(user => {
      const done = total(
        store,
        rows.filter(row => row.columns.userId === user.id),
      )
      const target = MONTHLY_TARGET * months.length
      return {
        id: user.id,
        objectId: user.id,
        objectName: user.name,
        headImg: user.head,
        ...share(done, target),
      }
    })
    .sort((a, b) => b.countIndicatorsMenoy - a.countIndicatorsMenoy)
}

/**
 * 1,125,000,000 of 1,500,000,000 gives 75%. The figure may pass 100%, and a target of 0 gives 0%
 * instead of a division by zero.
 */
const share = (done: number, target: number) => ({
  countIndicatorsMenoy: done,
  sumMoney: target,
  percent: `${target ? Math.round((done / target) * 100) : 0}%`,
})

function wholePerformance(call: StaffCall) {
  // Adds up the sellers' figures and rounds once over the sums, rather than averaging their
  // rounded percentages. With no sellers both sums are 0.
  const parts = performance(call)
  const sum = (key: 'countIndicatorsMenoy' | 'sumMoney') => parts.reduce((all, part) => all + part[key], 0)
  return share(sum('countIndicatorsMenoy'), sum('sumMoney'))
}

export const statisticsRoutes: Routes = {
  'GET /crm/count/saleCount': saleCount,
  'POST /crm/crmTarget/countIndicatorsMenoy': wholePerformance,
  'POST /crm/crmTarget/statisticsUser': performance,
  'POST /crm/opportunity/countAllByProcess': countByProcess,
  'POST /crm/:table/:ranking{\\w+Top10\\w*}': ranking,
}
