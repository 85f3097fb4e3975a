/** What the user has entered on a screen and not saved yet. What the screen fills in by itself does not count. */
import {
  hasInjectionContext,
  inject,
  onBeforeUnmount,
  provide,
  shallowReactive,
  shallowRef,
  type InjectionKey,
  type Ref,
} from 'vue'
import { screenKey } from '@/shell/screen'
import { topScreen, type Screen } from '@/shell/stack'

const counts = new WeakMap<Screen, Ref<number>>()
let isAutomatic = false

function countOf(screen: Screen): Ref<number> {
  const count = counts.get(screen) ?? shallowRef(0)
  counts.set(screen, count)
  return count
}

export function useUnsavedChanges() {
  // a form may be added to a screen that is in use
  const screen = hasInjectionContext() ? inject(screenKey, undefined) : topScreen.value
  const count = screen ? countOf(screen) : shallowRef(0)
  // a form over another one answers for itself alone
  const before = count.value

  return {
    hasChanges: () => count.value > before,
    /** Answers whether the change is the user's own. */
    noteChange(): boolean {
      if (isAutomatic) return false
      count.value++
      return true
    },
    forgetChanges(): void {
      count.value = 0
    },
  }
}

/** Sets values that nobody has entered: a found position, say. */
export function withoutUser(work: () => void): void {
  isAutomatic = true
  try {
    work()
  } finally {
    isAutomatic = false
  }
}

type Transfers = Set<() => boolean>
const transfersKey: InjectionKey<Transfers> = Symbol('transfers')

/** For the frame of a form: whether something in it is on its way, which no draft keeps. */
export function useTransfers(): () => boolean {
  const transfers: Transfers = shallowReactive(new Set())
  provide(transfersKey, transfers)
  return () => [...transfers].some(isUnderWay => isUnderWay())
}

/** Tells the form around it what would be lost if it closed now. */
export function noteTransfers(isUnderWay: () => boolean): void {
  const transfers = inject(transfersKey, undefined)
  transfers?.add(isUnderWay)
  onBeforeUnmount(() => transfers?.delete(isUnderWay))
}
