import { ref, type Ref } from 'vue'
import { pressBack, topScreen, uncoverBelow, type Screen } from './stack'
import { useDrag, type Drag } from './useDrag'

/** A swipe starts this near to the left edge, and closes the screen when it went this part of the width. */
const EDGE = 24
const ENOUGH = 0.3

/** Where the swipe is forbidden it is taken all the same, or the browser would go back by a swipe of its own. */
const refused: Drag = { move: () => true, end: () => undefined }

/** Drags a screen along with a finger that starts at its left edge; answers how far. */
export function useEdgeSwipe(root: Ref<HTMLElement | null>, screen: Screen): Ref<number> {
  const dragged = ref(0)

  const mayClose = () => topScreen.value === screen && !screen.isTabBar && screen.style.popGesture === 'close'

  useDrag(root, 'x', touch => {
    const { left, width } = root.value!.getBoundingClientRect()
    if (touch.clientX - left > EDGE) return null
    if (!mayClose()) return refused
    return {
      move(way) {
        dragged.value = Math.max(way, 0)
        uncoverBelow(screen)
      },
      end(released) {
        const isClosed = released && dragged.value > width * ENOUGH && pressBack()
        if (!isClosed) screen.motion = 'returning'
      },
    }
  })
  return dragged
}
