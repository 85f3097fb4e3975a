import { inject, onBeforeUnmount, watch, type Ref } from 'vue'
import { screenKey } from './screen'
import { openPanel, type Press } from './stack'

/**
 * Lets the back key and Escape close a panel while it is open, the one opened last first. What `letThrough` says yes
 * to is for whatever lies below: at last, going back leaves the screen, panel and all.
 */
export function usePanel(
  open: Readonly<Ref<boolean>>,
  close: () => void,
  letThrough: (press: Press) => boolean = () => false,
): void {
  const screen = inject(screenKey)
  let release: (() => void) | undefined

  function takePress(press: Press): boolean {
    if (letThrough(press)) return false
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
