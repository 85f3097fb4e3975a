/**
 * Which kinds of records have changed. Screens that write tell it, and the lists below them, at whatever depth,
 * load anew what they hold when they are next shown.
 */
import { shallowReactive, watch } from 'vue'
import { records, type RecordKind, type RecordName } from '@/config/records'
import { onShow, useScreen } from '@/shell/screen'

const counts = shallowReactive(new Map<RecordName, number>())

export function recordChanged(...kinds: readonly RecordName[]): void {
  for (const kind of kinds) counts.set(kind, (counts.get(kind) ?? 0) + 1)
}

const isScreenOf = ({ detail, form }: RecordKind, route: string) =>
  [detail, form].some(address => address?.split('?')[0] === `/${route}`)

/** Tells that the record has changed which this screen shows or creates, and others if told so. */
export function useChangeOfRecord(): (others?: readonly RecordName[]) => void {
  const { route } = useScreen()
  const names = Object.keys(records) as RecordName[]
  const own = names.filter(name => isScreenOf(records[name], route))
  return (others = []) => recordChanged(...own, ...others)
}

/** How often records of these kinds have changed: what was read before the last time may be old. */
export const changesOf = (kinds: readonly RecordName[]): number =>
  kinds.reduce((sum, kind) => sum + (counts.get(kind) ?? 0), 0)

interface Reloaded {
  reload: () => unknown
  /** Asks again for what did not come the last time, where there is such. */
  retry?: () => unknown
}

/**
 * With `always`, also when nothing is known to have changed. Answers what marks the list itself as out of date: for
 * a screen above that names it.
 */
export function reloadAfterChange(
  kinds: readonly RecordName[],
  { reload, retry }: Reloaded,
  always = false,
): () => void {
  const { isOnTop } = useScreen()
  const count = () => changesOf(kinds)
  let known = count()
  let isOutdated = false

  function check(otherwise?: () => unknown): void {
    if (!isOnTop()) return
    if (!isOutdated && count() === known) return void otherwise?.()
    known = count()
    isOutdated = false
    void reload()
  }
  let isOpening = true
  onShow(() => {
    isOutdated ||= always && !isOpening
    isOpening = false
    check(retry)
  })
  // a star may be stored after its screen has closed
  watch(count, () => check())

  return () => {
    isOutdated = true
    check()
  }
}
