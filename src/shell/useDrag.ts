import { onBeforeUnmount, onMounted, type Ref } from 'vue'

export interface Drag {
  /** How far the finger is from its first touch. Answers `false` to let it scroll. */
  move(way: number): boolean | void
  /** `false` when the finger was lost: to the system, or to a second one. */
  end(released: boolean): void
}

/** Less than this may still become a tap. */
const SLACK = 8

/** Follows one finger along an axis, if `begin` accepts its first touch; one that goes across scrolls. */
export function useDrag(
  target: Ref<HTMLElement | null>,
  axis: 'x' | 'y',
  begin: (touch: Touch) => Drag | null,
): void {
  let drag: Drag | null = null
  let from = { x: 0, y: 0 }
  let taken = false
  let touched = new AbortController()

  function finish(released: boolean) {
    touched.abort()
    if (taken) drag?.end(released)
    drag = null
    taken = false
  }

  /** What the finger has touched may go from the page meanwhile: then it alone still hears of the finger. */
  function listenTo(element: Element) {
    touched = new AbortController()
    for (const name of ['touchmove', 'touchend', 'touchcancel'])
      element.addEventListener(name, event => element.isConnected || listeners[name]!(event as TouchEvent), {
        passive: name !== 'touchmove',
        signal: touched.signal,
      })
  }

  function follow(event: TouchEvent, { clientX, clientY }: Touch) {
    const way = { x: clientX - from.x, y: clientY - from.y }
    const across = way[axis === 'x' ? 'y' : 'x']
    if (!taken) {
      if (Math.max(Math.abs(way.x), Math.abs(way.y)) <= SLACK) return
      if (Math.abs(across) >= Math.abs(way[axis])) return finish(false)
      taken = true
    }
    if (drag!.move(way[axis]) !== false && event.cancelable) event.preventDefault()
  }

  const listeners: Record<string, (event: TouchEvent) => void> = {
    touchstart(event) {
      finish(false)
      const touch = event.touches[0]!
      from = { x: touch.clientX, y: touch.clientY }
      if (event.touches.length === 1) drag = begin(touch)
      if (drag) listenTo(touch.target as Element)
    },
    touchmove: event => drag && follow(event, event.touches[0]!),
    touchend: () => finish(true),
    touchcancel: () => finish(false),
  }

  onMounted(() => {
    for (const name in listeners)
      target.value?.addEventListener(name, listeners[name] as EventListener, {
        passive: name !== 'touchmove',
      })
  })
  onBeforeUnmount(() => {
    // the finger may still be there, but what it would move is gone
    touched.abort()
    for (const name in listeners) target.value?.removeEventListener(name, listeners[name] as EventListener)
  })
}
