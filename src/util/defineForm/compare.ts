/** How the condition of a form's rule compares a field's value with the expected ones. */
import { JSONparse } from '../data'
import { kindNamed, type FieldKind } from './fieldKinds'

type Comparison = (current: unknown, expected: unknown) => boolean

const isFilled = (value: unknown): boolean => Boolean(value)

/** A number and its text are equal. */
const isSame: Comparison = (a, b) =>
  isFilled(a) && isFilled(b) && (typeof a === typeof b ? a === b : Number(a) === Number(b))

/** Holds for filled sides only: 0 is no number to compare with. */
const ordered =
  (holds: (a: number, b: number) => boolean): Comparison =>
  (a, b) =>
    isFilled(Number(a)) && isFilled(Number(b)) && holds(Number(a), Number(b))

const comparisons: Record<string, Comparison> = {
  EQ: isSame,
  N: (a, b) => !isSame(a, b),
  GT: ordered((a, b) => a > b),
  LT: ordered((a, b) => a < b),
  GTE: ordered((a, b) => a >= b),
  LTE: ordered((a, b) => a <= b),
  STARTWITH: (a, b) => String(a).startsWith(String(b)),
  ENDWITH: (a, b) => String(a).endsWith(String(b)),
}

const sameOperator: Record<string, string> = { DGT: 'GT', DLT: 'LT' }

function currentOf(value: unknown): unknown {
  const current = JSONparse(value)
  if (Array.isArray(current)) return current.join(',')
  // a linked record is told by its id
  if (typeof current === 'object' && current && 'id' in current) return current.id
  return current ?? ''
}

/** Whether the value holds one of the expected ones. */
function includes(current: unknown, expected: unknown[], { isChoice }: FieldKind): boolean {
  const text = String(current)
  if (isChoice) {
    const held = text.split(',')
    return expected.some(option => held.includes(String(option)))
  }
  return expected.some(part => text.includes(String(part)))
}

/** True when the condition holds. */
export function equalValue(value: unknown, expected: unknown, symbol: string, formType: string): boolean {
  const current = currentOf(value)
  const wanted = Array.isArray(expected) ? expected : [expected ?? '']
  const kind = kindNamed(formType)
  if (symbol === 'LIKE') return includes(current, wanted, kind)
  if (symbol === 'NLIKE') return !includes(current, wanted, kind)
  if (symbol === 'IS') return !current
  if (symbol === 'ISN') return Boolean(current)

  const compare = comparisons[sameOperator[symbol] ?? symbol]
  if (!compare) return false
  const joined = (formType === 'region' ? wanted.flat().filter(Boolean) : wanted).join(',')
  return compare(kind.compare(current), kind.compare(joined))
}
