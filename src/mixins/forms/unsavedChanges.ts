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
import { useSender } from '@/mixins/server/unfinished'
import { screenKey } from '@/shell/screen'
import { topScreen, type Screen } from '@/shell/stack'

interface Changes {
  count: Ref<number>
  /** What has sent a form since the last change, and got no answer. */
  unanswered: Set<object | null>
}

const changesOn = new WeakMap<Screen, Changes>()
let isAutomatic = false

function changesOf(screen?: Screen): Changes {
  const changes = (screen && changesOn.get(screen)) ?? { count: shallowRef(0), unanswered: new Set() }
  if (screen) changesOn.set(screen, changes)
  return changes
}

export function useUnsavedChanges() {
  // a form may be added to a screen that is in use
  const screen = hasInjectionContext() ? inject(screenKey, undefined) : topScreen.value
  const { count, unanswered } = changesOf(screen)
  const sender = useSender()
  // a form over another one answers for itself alone
  const before = count.value

  return {
    hasChanges: () => count.value > before,
    /** Answers whether the change is the user's own. */
    noteChange(): boolean {
      if (isAutomatic) return false
      count.value++
      unanswered.clear()
      return true
    },
    forgetChanges(): void {
      count.value = 0
      unanswered.clear()
    },
    noteUnanswered: () => void unanswered.add(sender()),
    /** It has been sent as it stands there, and no answer came. */
    mayBeStored: () => unanswered.has(sender()),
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
