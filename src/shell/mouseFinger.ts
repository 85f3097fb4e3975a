/**
 * The mouse in place of a finger, for controls that hear touches only. Not for whole screens: there it would drag
 * them aside while text is selected.
 */
import type { Directive } from 'vue'

type TouchName = 'touchstart' | 'touchmove' | 'touchend'

/** A plain event with the members that are read of it: browsers of desktops may make no real touches. */
function touch(name: TouchName, target: EventTarget, { clientX, clientY }: PointerEvent): void {
  const finger = { identifier: 0, target, clientX, clientY }
  const touches = name === 'touchend' ? [] : [finger]
  const event = new Event(name, { bubbles: true, cancelable: true })
  target.dispatchEvent(Object.assign(event, { touches, targetTouches: touches, changedTouches: [finger] }))
}

/** Less than this is still a tap. */
const SLACK = 4

/** Where a finger has dragged something it taps nothing; a mouse would click on what came along. */
function dropClick(): void {
  const dropped = new AbortController()
  const { signal } = dropped
  addEventListener('click', event => event.stopPropagation(), { capture: true, signal })
  setTimeout(() => dropped.abort())
}

function press(event: PointerEvent): void {
  const { pointerType, button, target, clientX, clientY } = event
  if (pointerType !== 'mouse' || button !== 0 || !target) return
  const pressed = new AbortController()
  const { signal } = pressed
  const release = (event: PointerEvent) => {
    pressed.abort()
    touch('touchend', target, event)
    if (Math.hypot(event.clientX - clientX, event.clientY - clientY) > SLACK) dropClick()
  }
  touch('touchstart', target, event)
  addEventListener('pointermove', event => touch('touchmove', target, event), { signal })
  addEventListener('pointerup', release, { signal })
  addEventListener('pointercancel', release, { signal })
}

/** Within the element a mouse counts as a finger while its left button is pressed. */
export function hearMouse(element: HTMLElement): void {
  element.addEventListener('pointerdown', press)
  // the browser would carry a picture off
  element.addEventListener('dragstart', event => event.preventDefault())
  for (const name of ['touchstart', 'touchmove', 'touchend'])
    element.addEventListener(name, event => event.isTrusted || event.stopPropagation())
}

export const vMouseFinger: Directive<HTMLElement> = { mounted: hearMouse }
