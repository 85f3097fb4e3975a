import { ref, type Ref } from 'vue'
import { pressBack } from './stack'
import { useDrag } from './useDrag'

/** A swipe starts this near to the left edge, and closes the screen when it went this part of the width. */
const EDGE = 24
const ENOUGH = 0.3
/** Less than this may still become a scroll. */
const SLACK = 8

/**
 * Drags the screen along with a finger that starts at its left edge; answers how far it was dragged. Where
 * the swipe is forbidden it is taken all the same, or the browser would go back by a swipe of its own.
 */
export function useEdgeSwipe(root: Ref<HTMLElement | null>, allowed: () => boolean): Ref<number> {
  const dragged = ref(0)

  useDrag(root, touch => {
    const { left = 0, width = 0 } = root.value?.getBoundingClientRect() ?? {}
    if (touch.clientX - left > EDGE) return null
    const follows = allowed()
    let state: 'waiting' | 'swiping' | 'refused' = 'waiting'
    return {
      move(x, y) {
        if (state === 'waiting' && Math.abs(y) > Math.max(x, SLACK)) state = 'refused'
        else if (state === 'waiting' && x > SLACK) state = 'swiping'
        if (state === 'swiping' && follows) dragged.value = Math.max(x, 0)
        return state === 'swiping'
      },
      end(released) {
        const closed = released && dragged.value > width * ENOUGH && pressBack()
        if (!closed) dragged.value = 0
      },
    }
  })
  return dragged
}
