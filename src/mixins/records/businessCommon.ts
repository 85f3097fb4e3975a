/** Picked business records on their way to the picker's screens and between them. */
import type { CommonModule } from '@/api/types'
import { onShow } from '@/shell/screen'
import { tabStorage } from '@/shell/storage'
import { JSONparse } from '@/util/data'
import { groupSignal } from '@/util/list'

export interface BusinessCommonPick {
  id: string
  name: string
  /** The code of the record's module, such as "customer". */
  modularType: string
}

export type PicksByModule = Record<string, BusinessCommonPick[]>

const KEY = 'pageNextData'

export const byModule = (picks: BusinessCommonPick[]): PicksByModule =>
  Object.fromEntries(groupSignal(picks, 'modularType').map(({ type, list }) => [type, list]))

/** The modules that an opener offers, as JSON text of entries or of bare codes. */
export function readModules(text?: string): CommonModule[] {
  const given = JSONparse<(CommonModule | string)[]>(text)
  if (!Array.isArray(given)) return []
  return given.map(entry => {
    const { value, name } = typeof entry === 'string' ? { value: entry, name: entry } : entry
    return { value, id: value, name }
  })
}

/**
 * The picks after a tap on a row: those on the list in its order, then those that it does not show, which were
 * made under another search.
 */
export function togglePick<Pick extends { id: string }>(
  picks: Pick[],
  row: Pick,
  rows: Pick[],
  isRadio = false,
): Pick[] {
  const ids = new Set(picks.map(({ id }) => id))
  if (isRadio) return ids.has(row.id) ? [] : [row]
  if (!ids.delete(row.id)) ids.add(row.id)
  const shown = new Set(rows.map(({ id }) => id))
  return [...rows.filter(({ id }) => ids.has(id)), ...picks.filter(({ id }) => !shown.has(id))]
}

/** Lays the picks ready for the screen that opens next, or for the one below. */
export const pageNextDataEmit = (picks: BusinessCommonPick[] | PicksByModule): void =>
  tabStorage.set(KEY, Array.isArray(picks) ? byModule(picks) : picks)

export const pageNextDataRemove = (): void => tabStorage.remove(KEY)

/** Each time the screen shows: what lies ready, if anything does. */
export const onPageNextData = (take: (picks?: PicksByModule) => void): void =>
  onShow(() => take(tabStorage.get<PicksByModule>(KEY)))
