/**
 * Whatever was written may show in any list: a customer's name in that of its contracts, a payment in that of the
 * plans. Screens that write tell it, and the lists below them, at whatever depth, load anew what they hold when they
 * are next shown.
 */
import { inject, shallowRef, watch } from 'vue'
import { onShow, screenKey, useScreen } from '@/shell/screen'

/** The latest change: another object for each. */
const latest = shallowRef<{ by?: object }>({})

/** Tells that this screen has changed something. */
export function useTellChange(): () => void {
  const by = inject(screenKey)
  return () => void (latest.value = { by })
}

interface Reloaded {
  reload: () => unknown
  /** Asks again for what did not come the last time, where there is such. */
  retry?: () => unknown
}

/**
 * With `always`, also when nothing is known to have changed. Answers what marks the list itself as out of date: for
 * a screen above that names it.
 */
export function reloadAfterChange({ reload, retry }: Reloaded, always = false): () => void {
  const screen = inject(screenKey)
  const { isOnTop } = useScreen()
  let known = latest.value
  let isOutdated = false

  function check(otherwise?: () => unknown): void {
    if (!isOnTop()) return
    if (!isOutdated && latest.value === known) return void otherwise?.()
    known = latest.value
    isOutdated = false
    void reload()
  }
  let isOpening = true
  onShow(() => {
    isOutdated ||= always && !isOpening
    isOpening = false
    check(retry)
  })
  // a star may be stored after its screen has closed; what is changed on the screen itself, it loads by itself
  watch(latest, ({ by }) => by !== screen && check())

  return () => {
    isOutdated = true
    check()
  }
}
