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
}

const sameOperator: Record<string, string> = { DGT: 'GT', DLT: 'LT' }

/** What a value compares by: a linked record by its id, a region by its code. */
function currentOf(held: unknown): unknown {
  if (Array.isArray(held)) return held.join(',')
  if (typeof held !== 'object' || !held) return held ?? ''
  if ('adcode' in held) return held.adcode
  return 'id' in held ? held.id : held
}

/** Whether the text holds one of the expected ones. */
function includes(text: string, expected: unknown[], { isChoice }: FieldKind): boolean {
  if (isChoice) {
    const held = text.split(',')
    return expected.some(option => held.includes(String(option)))
  }
  return expected.some(part => text.includes(String(part)))
}

/** True when the condition holds. */
export function equalValue(value: unknown, expected: unknown, symbol: string, formType: string): boolean {
  const held = JSONparse(value)
  const current = currentOf(held)
  // "2.10" is a number as well, but begins with what was typed
  const text = String(typeof value === 'string' && typeof held !== 'object' ? value : current)
  const wanted = Array.isArray(expected) ? expected : [expected ?? '']
  const joined = (formType === 'region' ? wanted.flat().filter(Boolean) : wanted).join(',')
  const kind = kindNamed(formType)
  if (symbol === 'LIKE') return includes(text, wanted, kind)
  if (symbol === 'NLIKE') return !includes(text, wanted, kind)
  if (symbol === 'STARTWITH') return text.startsWith(joined)
  if (symbol === 'ENDWITH') return text.endsWith(joined)
  if (symbol === 'IS') return !current
  if (symbol === 'ISN') return Boolean(current)

  const compare = comparisons[sameOperator[symbol] ?? symbol]
  return Boolean(compare?.(kind.compare(current), kind.compare(joined)))
}
