import { inject, onBeforeUnmount, watch, type Ref } from 'vue'
import { screenKey } from './screen'
import { openPanel } from './stack'

/**
 * Lets the back key close a panel while it is open, the one opened last first. With `letThrough` the screen
 * leaves at once, panel and all.
 */
export function usePanel(open: Readonly<Ref<boolean>>, close: () => void, letThrough = () => false): void {
  const screen = inject(screenKey)
  let release: (() => void) | undefined

  function takePress(): boolean {
    if (letThrough()) return false
    close()
    return true
  }

  function free() {
    release?.()
    release = undefined
  }

  watch(
    open,
    isOpen => {
      free()
      if (isOpen && screen) release = openPanel(screen, takePress)
    },
    { immediate: true },
  )
  onBeforeUnmount(free)
}
