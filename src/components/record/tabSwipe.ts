import type { Ref } from 'vue'
import { isFarEnough, isFromEdge, slide } from '@/components/common/basics/usePageSwipe'
import { useDrag } from '@/shell/useDrag'

/** What scrolls sideways keeps its finger. */
function isScroller(from: EventTarget, panel: HTMLElement): boolean {
  for (let element = from as Element | null; element && element !== panel; element = element.parentElement)
    if (element.scrollWidth > element.clientWidth && getComputedStyle(element).overflowX === 'auto')
      return true
  return false
}

/** A finger that wipes across the panel of a tab asks for the next one, or for the one before. */
export function useTabSwipe(
  panel: Ref<HTMLElement | null>,
  isWanted: () => boolean,
  turn: (by: 1 | -1) => void,
): void {
  useDrag(panel, 'x', touch => {
    const element = panel.value!
    if (!isWanted() || isFromEdge(touch, element) || isScroller(touch.target, element)) return null
    const at = (way: number) => `translateX(${way}px)`
    let way = 0
    return {
      move(x) {
        way = x
        element.style.transform = at(way)
      },
      end(released) {
        element.style.transform = ''
        if (released && isFarEnough(way, element.clientWidth)) turn(way < 0 ? 1 : -1)
        else slide(element, at(way), at(0))
      },
    }
  })
}
