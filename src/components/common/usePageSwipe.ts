/** Three pages side by side, of which the middle one shows: a finger drags them along, and turns the page. */
import { nextTick, type Ref } from 'vue'
import { useDrag } from '@/shell/useDrag'

/** From the edge a swipe leaves the screen. */
const EDGE = 24
/** A page turns when it went this part of its width. */
const ENOUGH = 0.2
const TURNING_TIME = 200

const at = (way: number) => `translateX(calc(-100% + ${way}px))`

/**
 * `turn` shows the next page, or the one before, in the middle. Answers how to turn without a finger.
 */
export function usePageSwipe(track: Ref<HTMLElement | null>, turn: (by: 1 | -1) => void) {
  /** The pages have changed already; only their way there is still to be seen. */
  function slideFrom(way: number) {
    const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches
    track.value!.style.transform = at(0)
    track.value!.animate([{ transform: at(way) }, { transform: at(0) }], {
      duration: isStill ? 0 : TURNING_TIME,
      easing: 'ease-out',
    })
  }

  async function turnPage(by: 1 | -1, way = 0) {
    turn(by)
    await nextTick()
    slideFrom(way + by * track.value!.offsetWidth)
  }

  useDrag(track, 'x', ({ clientX }) => {
    const { left = 0, width = 0 } = track.value?.parentElement?.getBoundingClientRect() ?? {}
    if (clientX - left < EDGE) return null
    let way = 0
    return {
      move(x) {
        way = x
        track.value!.style.transform = at(way)
      },
      end(released) {
        if (released && Math.abs(way) > width * ENOUGH) void turnPage(way < 0 ? 1 : -1, way)
        else slideFrom(way)
      },
    }
  })

  return turnPage
}
