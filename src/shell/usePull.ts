import { ref, type Ref } from 'vue'
import { useDrag } from './useDrag'

/** Once the finger has gone this far, the content is refreshed on release. */
const ENOUGH = 112
/** The finger goes twice the way of the content. */
const RESISTANCE = 2

export type PullState = 'idle' | 'pulling' | 'ready' | 'refreshing'

/** A downward pull at the top of a scroller starts a refresh; the state stays until the refresh has ended. */
export function usePull(
  scroller: Ref<HTMLElement | null>,
  allowed: () => boolean,
  refresh: () => Promise<unknown>,
  enough = ENOUGH,
): { state: Ref<PullState>; pulled: Ref<number> } {
  const state = ref<PullState>('idle')
  const pulled = ref(0)

  const isAtTop = () => (scroller.value?.scrollTop ?? 0) <= 0

  function show(next: PullState, distance: number) {
    state.value = next
    pulled.value = distance
  }

  useDrag(scroller, 'y', () => {
    if (!allowed() || state.value !== 'idle' || !isAtTop()) return null
    return {
      move(way) {
        if (way <= 0 || !isAtTop()) {
          show('idle', 0)
          return false
        }
        show(way > enough ? 'ready' : 'pulling', Math.min(way, ENOUGH * 1.5) / RESISTANCE)
      },
      async end(released) {
        if (!released || state.value !== 'ready') return show('idle', 0)
        show('refreshing', enough / RESISTANCE)
        try {
          await refresh()
        } finally {
          show('idle', 0)
        }
      },
    }
  })
  return { state, pulled }
}
