/**
 * JSON as the server writes it: ids are whole numbers of 19 digits, of which a JavaScript number keeps 16.
 * Such numbers are read as text, at whatever depth they stand.
 */
const MAY_HOLD_LONG_NUMBER = /(?:^|[:,[])\s*-?\d{16}/
/** An escaped character, a quotation mark, or what may be a long number. */
const PIECE = /\\.|"|[-+.\deE]{16,}/g
const WHOLE_NUMBER = /^-?\d+$/

const isTooLong = (piece: string) => WHOLE_NUMBER.test(piece) && !Number.isSafeInteger(Number(piece))

function quoteLongNumbers(json: string): string {
  let inText = false
  return json.replace(PIECE, piece => {
    if (piece === '"') inText = !inText
    return !inText && isTooLong(piece) ? `"${piece}"` : piece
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
