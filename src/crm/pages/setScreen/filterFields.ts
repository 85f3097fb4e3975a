/** The fields that the user has chosen to filter lists by, as the user's configuration keeps them. */
import type { MyConfig } from '@/api/types'

/** Field ids, in the order of the fields; the values say nothing. */
type FieldMap = Record<string, null>

const kinds = ['approval', 'contacts', 'contract', 'clue', 'customer', 'opportunity', 'agent'] as const
export type ListKind = (typeof kinds)[number]

export const isListKind = (type: string): type is ListKind => kinds.some(kind => kind === type)

export const fieldsOf = (config: Partial<MyConfig>, kind: ListKind): string[] =>
  Object.keys(config[`${kind}QueryMap`] ?? {})

/** What the user has changed since `seen`. Fields that stand there keep their places, new ones follow. */
function changedMap(standing: string[], seen: string[], chosen: string[]): FieldMap {
  const isKept = (id: string) => chosen.includes(id) || !seen.includes(id)
  const ids = [...standing.filter(isKept), ...chosen.filter(id => !seen.includes(id))]
  return Object.fromEntries(ids.map(id => [id, null]))
}

/** What is saved: the maps of all lists as texts. Those that the user never had are left out. */
export function settingsWith(
  config: Partial<MyConfig>,
  kind: ListKind,
  seen: string[],
  chosen: string[],
): Record<string, unknown> {
  const map = changedMap(fieldsOf(config, kind), seen, chosen)
  const maps: Partial<MyConfig> = { ...config, [`${kind}QueryMap`]: map }
  const texts = kinds.flatMap(other =>
    ['Page', 'Query'].map(use => [`${other}${use}`, JSON.stringify(maps[`${other}${use}Map`] ?? undefined)]),
  )
  return { id: config.id, ...Object.fromEntries(texts) }
}
