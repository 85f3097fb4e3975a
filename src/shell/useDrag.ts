import { onBeforeUnmount, onMounted, type Ref } from 'vue'

export interface Drag {
  /** The way from the first touch; true when this drag has taken the finger, which then scrolls nothing. */
  move(x: number, y: number): boolean
  /** `false` when the system took the finger away. */
  end(released: boolean): void
}

/** Follows one finger on an element, from where `begin` accepts its first touch. */
export function useDrag(target: Ref<HTMLElement | null>, begin: (touch: Touch) => Drag | null): void {
  let drag: Drag | null = null
  let from = { x: 0, y: 0 }

  const listeners: Record<string, (event: TouchEvent) => void> = {
    touchstart(event) {
      const touch = event.touches[0]
      drag = touch && event.touches.length === 1 ? begin(touch) : null
      if (touch) from = { x: touch.clientX, y: touch.clientY }
    },
    touchmove(event) {
      const touch = event.touches[0]
      if (!drag || !touch) return
      if (drag.move(touch.clientX - from.x, touch.clientY - from.y) && event.cancelable)
        event.preventDefault()
    },
    touchend: () => finish(true),
    touchcancel: () => finish(false),
  }

  function finish(released: boolean) {
    drag?.end(released)
    drag = null
  }

  onMounted(() => {
    for (const name in listeners)
      target.value?.addEventListener(name, listeners[name] as EventListener, {
        passive: name !== 'touchmove',
      })
  })
  onBeforeUnmount(() => {
    for (const name in listeners) target.value?.removeEventListener(name, listeners[name] as EventListener)
  })
}
