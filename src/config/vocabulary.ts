/** Tables of the codes that records carry, with the words and colours that stand for them on the screen. */
/** In the order in which the entries are offered as choices. */
export type Vocabulary<Entry> = Readonly<Record<string, Readonly<Entry>>>

export type Code = string | number | null | undefined

export function frozen<const Value extends object>(value: Value): Readonly<Value> {
  for (const member of Object.values(value)) if (typeof member === 'object') frozen(member as object)
  return Object.freeze(value)
}

export const vocabulary = <Entry>(entries: Record<string, Entry>): Vocabulary<Entry> => frozen(entries)

/** The entry of a code. A record without one finds the entry of the empty text, where the table has that. */
export function lookup<Entry>(table: Readonly<Record<string, Entry>>, code: Code): Entry | undefined {
  const key = String(code ?? '')
  return Object.hasOwn(table, key) ? table[key] : undefined
}
