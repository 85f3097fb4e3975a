/** What the user has entered on a screen and not saved yet. What the screen fills in by itself does not count. */
import { inject } from 'vue'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'

const counts = new WeakMap<Screen, number>()
let isAutomatic = false

export function useUnsavedChanges() {
  const screen = inject(screenKey, undefined)
  const count = () => (screen && counts.get(screen)) ?? 0
  // a form over another one answers for itself alone
  const before = count()

  return {
    hasChanges: () => count() > before,
    noteChange(): void {
      if (screen && !isAutomatic) counts.set(screen, count() + 1)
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
