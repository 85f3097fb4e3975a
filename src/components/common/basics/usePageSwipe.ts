/** Three pages side by side, of which the middle one shows: a finger drags them along, and turns the page. */
import { nextTick, type Ref } from 'vue'
import { useDrag } from '@/shell/useDrag'

/** From the edge a swipe leaves the screen. */
const EDGE = 24
/** A page turns when it went this part of its width. */
const ENOUGH = 0.2
const TURNING_TIME = 200

const at = (way: number) => `translateX(calc(-100% + ${way}px))`

export const isFromEdge = ({ clientX }: Touch, page: Element): boolean =>
  clientX - page.getBoundingClientRect().left < EDGE

export const isFarEnough = (way: number, width: number): boolean => Math.abs(way) > width * ENOUGH

/** Shows the way to where the page stands already. */
export function slide(page: HTMLElement, from: string, to: string): void {
  const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches
  page.animate([{ transform: from }, { transform: to }], {
    duration: isStill ? 0 : TURNING_TIME,
    easing: 'ease-out',
  })
}

/**
 * `turn` shows the next page, or the one before, in the middle. Answers how to turn without a finger.
 */
export function usePageSwipe(track: Ref<HTMLElement | null>, turn: (by: 1 | -1) => void) {
  /** The pages have changed already; only their way there is still to be seen. */
  function slideFrom(way: number) {
    track.value!.style.transform = at(0)
    slide(track.value!, at(way), at(0))
  }

  async function turnPage(by: 1 | -1, way = 0) {
    turn(by)
    await nextTick()
    slideFrom(way + by * track.value!.offsetWidth)
  }

  useDrag(track, 'x', touch => {
    const frame = track.value!.parentElement!
    if (isFromEdge(touch, frame)) return null
    let way = 0
    return {
      move(x) {
        way = x
        track.value!.style.transform = at(way)
      },
      end(released) {
        if (released && isFarEnough(way, frame.clientWidth)) void turnPage(way < 0 ? 1 : -1, way)
        else slideFrom(way)
      },
    }
  })

  return turnPage
}
