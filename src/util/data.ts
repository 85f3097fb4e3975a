/** JSON that may not be JSON, and copies. */
import { parseJson } from './json'

/** What a JSON text holds; anything else, and a text that is no JSON, comes back as it is. */
export function JSONparse<Value = unknown>(value: unknown): Value {
  if (typeof value !== 'string') return value as Value
  try {
    return parseJson(value) as Value
  } catch {
    return value as Value
  }
}

/** Lists and records as JSON text, nothing as an empty text, other values as they are. */
export function JSONstringify(value: unknown): unknown {
  if (typeof value !== 'object') return value || ''
  try {
    return JSON.stringify(value)
  } catch (error) {
    console.error('Error while stringifying object: ', error)
    return value
  }
}

/** Nothing, 0, false, or a text, list or record that holds nothing. */
export const isEmpty = (value: unknown): boolean =>
  !value || (typeof value === 'object' && !Object.keys(value).length)

/** As `isEmpty`, but 0 is a value. */
export const isNothing = (value: unknown): boolean => value !== 0 && isEmpty(value)

/** A copy that shares no list or record with the original. Files and the like are shared. */
export function deepcopy<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(item => deepcopy(item)) as Value
  if (value instanceof Date) return new Date(value) as Value
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, deepcopy(item)])) as Value
}

/** A plain record: no list, and no file, date or other thing with a class of its own. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null) return false
  const prototype: unknown = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}
