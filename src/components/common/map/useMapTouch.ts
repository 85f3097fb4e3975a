/** Moves a map with one finger, and enlarges it with two or with a wheel. */
import { onMounted, type Ref } from 'vue'
import type { MapPoint } from '@/util/map'
import type { Offset } from '@/util/mapView'

export interface TouchedMap {
  zoom: () => number
  pointAt: (at: Offset) => MapPoint
  /** Brings a point to a place on the screen. */
  put: (point: MapPoint, at: Offset, zoom: number) => void
  begin: () => void
  end: () => void
  tap: (at: Offset) => void
}

/** Less than this is a tap. */
const SLACK = 6
const WHEEL_STEP = 100

export function useMapTouch(element: Ref<HTMLElement | null>, map: TouchedMap): void {
  const fingers = new Map<number, Offset>()
  let hold = { point: { lng: 0, lat: 0 }, at: { x: 0, y: 0 }, spread: 0, zoom: 0 }
  let moved = false

  /** From the middle of the map. */
  function placeOf({ clientX, clientY }: MouseEvent): Offset {
    const { left, top, width, height } = element.value!.getBoundingClientRect()
    return { x: clientX - left - width / 2, y: clientY - top - height / 2 }
  }

  function grip() {
    const [first = { x: 0, y: 0 }, second = first] = fingers.values()
    return {
      at: { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 },
      spread: Math.hypot(first.x - second.x, first.y - second.y),
    }
  }

  /** What lies under the fingers stays under them. */
  function take() {
    const { at, spread } = grip()
    hold = { point: map.pointAt(at), at, spread, zoom: map.zoom() }
  }

  const listeners: Record<string, (event: PointerEvent) => void> = {
    click: event => moved || map.tap(placeOf(event)),
    pointerdown(event) {
      if (!fingers.size) moved = false
      fingers.set(event.pointerId, placeOf(event))
      take()
    },
    pointermove(event) {
      if (!fingers.has(event.pointerId)) return
      fingers.set(event.pointerId, placeOf(event))
      const { at, spread } = grip()
      if (!moved) {
        if (Math.hypot(at.x - hold.at.x, at.y - hold.at.y) < SLACK && spread === hold.spread) return
        moved = true
        map.begin()
      }
      element.value!.setPointerCapture(event.pointerId)
      map.put(hold.point, at, hold.zoom + (hold.spread && spread ? Math.log2(spread / hold.spread) : 0))
    },
    pointerup: release,
    pointercancel: release,
  }

  function release(event: PointerEvent) {
    if (!fingers.delete(event.pointerId)) return
    if (fingers.size) take()
    else if (moved) map.end()
  }

  /** Keeps the middle where it is: somebody may be choosing the place there. */
  function onWheel(event: WheelEvent) {
    event.preventDefault()
    const middle = { x: 0, y: 0 }
    map.put(map.pointAt(middle), middle, map.zoom() - event.deltaY / WHEEL_STEP)
  }

  onMounted(() => {
    for (const name in listeners) element.value!.addEventListener(name, listeners[name] as EventListener)
    element.value!.addEventListener('wheel', onWheel, { passive: false })
  })
}
