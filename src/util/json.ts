/**
 * JSON as the server writes it: ids are whole numbers of 19 digits, of which a JavaScript number keeps 16.
 * Such numbers are read as text, at whatever depth they stand.
 */
const MAY_HOLD_LONG_NUMBER = /(?:^|[:,[])\s*-?\d{16}/
/** What stands before a whole number, and the number. In a text it may look the same. */
const LONG_NUMBER = /((?:^|[:,[])\s*)(-?\d{16,})(?=\s*(?:[,\]}]|$))/g

const isTooLong = (digits: string) => !Number.isSafeInteger(Number(digits))

/** Where the next quotation mark stands; behind the end when there is none. */
function quoteFrom(json: string, start: number): number {
  const found = json.indexOf('"', start)
  return found < 0 ? json.length : found
}

/** Where the text ends that begins at a quotation mark: at the next one that is not escaped. */
function endOfText(json: string, start: number): number {
  let end = start
  let before
  do {
    end = quoteFrom(json, end + 1)
    before = end
    while (json[before - 1] === '\\') before--
  } while ((end - before) % 2 && end < json.length)
  return end
}

/** Looks at nothing but the quotation marks and the long numbers: a list of all colleagues is long. */
function quoteLongNumbers(json: string): string {
  let start = quoteFrom(json, 0)
  let end = endOfText(json, start)
  return json.replace(LONG_NUMBER, (piece, before: string, digits: string, at: number) => {
    while (end < at) {
      start = quoteFrom(json, end + 1)
      end = endOfText(json, start)
    }
    return start > at && isTooLong(digits) ? `${before}"${digits}"` : piece
  })
}

/** Throws when the text is not JSON, as `JSON.parse` does. */
export const parseJson = (json: string): unknown =>
  JSON.parse(MAY_HOLD_LONG_NUMBER.test(json) ? quoteLongNumbers(json) : json)

const isPlain = (value: unknown): boolean => value !== null && typeof value !== 'object'

/**
 * Takes `null` for what it means, nothing: it becomes `undefined` at any depth, in place. Lists of records lose it;
 * among plain values it keeps its place, since another list may go with them one by one.
 */
export function withoutNull<Value>(value: Value): Value
export function withoutNull(value: unknown): unknown {
  if (Array.isArray(value)) {
    const list = value.includes(null) && !value.some(isPlain) ? value.filter(item => item !== null) : value
    for (const [index, item] of list.entries()) if (!isPlain(item)) list[index] = withoutNull(item)
    return list
  }
  if (typeof value !== 'object') return value
  const record = value as Record<string, unknown> | null
  for (const name in record) if (!isPlain(record[name])) record[name] = withoutNull(record[name])
  return record ?? undefined
}
