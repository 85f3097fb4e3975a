/** Lists by the page. */
import { textOf, type Call } from './call.ts'

/** Where a call asks for a page; most say it in the address and in the body. */
export function toPage<T>(rows: T[], { query, fields }: Call) {
  const size = Number(query.size ?? fields.size) || 20
  const current = Number(query.current ?? fields.current) || 1
  return {
    records: rows.slice((current - 1) * size, current * size),
    total: rows.length,
    pages: Math.ceil(rows.length / size),
    current,
    size,
  }
}

/** Sent along with filters: how a list is asked for, not what its records hold. */
const notFilters = [
  ...'current size currentPage id q initial modular removeSonId notInId toFollow'.split(' '),
  ...'scope permission dataPermission dataPermissions typeDataPermission viewConfigId'.split(' '),
  ...'isAttention attentionUserId sortField sortType orderType formType isForm'.split(' '),
]

/** What a filter asks for: several values, one, or none. */
export const wantedValues = (filter: unknown): string[] =>
  (Array.isArray(filter) ? filter : [filter]).map(textOf).filter(Boolean)

const has = (value: unknown, wanted: string[]) =>
  Array.isArray(value)
    ? value.some(item => wanted.includes(String(item)))
    : wanted.includes(String(value ?? 0))

const isWithin = (
  value: unknown,
  least: unknown,
  most: unknown,
  compare: (a: string, b: string) => number,
) => {
  const text = textOf(value)
  return (
    (!textOf(least) || (text !== '' && compare(text, textOf(least)) >= 0)) &&
    (!textOf(most) || (text !== '' && compare(text, textOf(most)) <= 0))
  )
}

const byText = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

/** Amounts are kept in thousandths, and looked for as they are shown: in cents. */
export const cents = (amount: unknown): number => Math.round(Number(amount) / 10)

const byAmount = (a: string, b: string) => cents(a) - cents(b)

/**
 * Whether a record's columns pass the filters of a list. A filter is named after its column; `beginTime` and
 * `endTime` bound the time of creation, `drawBeginTime` and `drawEndTime` the column `drawTime`, and so on.
 */
export function passes(columns: Record<string, unknown>, filters: Record<string, unknown>): boolean {
  return Object.entries(filters).every(([name, filter]) => {
    if (notFilters.includes(name)) return true
    const bound = name.match(/^(\w*?)(begin|end)Time$/i)
    if (bound) {
      const column = bound[1] ? `${bound[1].replace(/Time$/, '')}Time` : 'createTime'
      return /begin/i.test(bound[2]!)
        ? isWithin(columns[column], filter, '', byText)
        : isWithin(columns[column], '', filter, byText)
    }
    if (name === 'moneyMin') return isWithin(columns.money, filter, '', byAmount)
    if (name === 'moneyMax') return isWithin(columns.money, '', filter, byAmount)
    const wanted = wantedValues(filter)
    const column = name in columns ? name : name.replace(/List$/, '')
    return wanted.length === 0 || has(columns[column], wanted)
  })
}
