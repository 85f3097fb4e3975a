/** What the user has entered on a screen and not saved yet. What the screen fills in by itself does not count. */
import { hasInjectionContext, inject } from 'vue'
import { screenKey } from '@/shell/screen'
import { topScreen, type Screen } from '@/shell/stack'

const counts = new WeakMap<Screen, number>()
let isAutomatic = false

export function useUnsavedChanges() {
  // a form may be added to a screen that is in use
  const screen = hasInjectionContext() ? inject(screenKey, undefined) : topScreen.value
  const count = () => (screen && counts.get(screen)) ?? 0
  // a form over another one answers for itself alone
  const before = count()

  return {
    hasChanges: () => count() > before,
    /** Answers whether the change is the user's own. */
    noteChange(): boolean {
      if (isAutomatic) return false
      if (screen) counts.set(screen, count() + 1)
      return true
    },
    forgetChanges(): void {
      if (screen) counts.delete(screen)
    },
  }
}

/** Sets values that nobody has entered: a found position, say. */
export function fillIn(work: () => void): void {
  isAutomatic = true
  try {
    work()
  } finally {
    isAutomatic = false
  }
}
