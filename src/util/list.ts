/** Grouping, thinning out and looking up records of a list. */

/** Some replies hold an id as a number, others the same one as text. */
export const isSameId = (a: unknown, b: unknown): boolean => String(a) === String(b)

/** The records in groups by a key's value, in the order in which each value first occurs. */
export function groupSignal<Item, Key extends keyof Item>(
  list: Item[],
  key: Key,
): { type: Item[Key]; list: Item[] }[] {
  const groups = new Map<Item[Key], Item[]>()
  for (const item of list) {
    const group = groups.get(item[key])
    if (group) group.push(item)
    else groups.set(item[key], [item])
  }
  return Array.from(groups, ([type, list]) => ({ type, list }))
}

export const unique = <Item>(list: Item[]): Item[] => [...new Set(list)]

/** The first record for each value of the key. */
export const arrObjUnique = <Item>(list: Item[], key: keyof Item): Item[] =>
  groupSignal(list, key).map(group => group.list[0]!)

/** The first record whose key holds the value; a number equals its text. */
export const matchingObj = <Item extends object>(
  value: unknown,
  list: readonly Item[],
  key = 'identification' as keyof Item,
): Item | undefined => list.find(item => isSameId(item[key], value))

/** The name that belongs to an id; cities are shown without their "市". */
export function matchingName<Item extends object | string>(
  value: unknown,
  list: Item[] | null | undefined,
  nameKey = 'name',
): string | undefined {
  if (!value || !list?.length) return ''
  for (const item of list) {
    if (typeof item === 'string') {
      if (item === value) return item
      continue
    }
    const { id, [nameKey]: name } = item as Record<string, unknown>
    if (isSameId(id, value)) return String(name ?? '').replace('市', '')
  }
  return undefined
}
