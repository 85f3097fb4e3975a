/** Keys and screen readers follow what opens, and return to where they were when it has closed. */
import type { Directive } from 'vue'

/** With the focus back, one would bring up the soft keyboard. */
const TEXT_FIELD = 'input, textarea, [contenteditable]'

export function giveFocus(element: HTMLElement): void {
  if (element.contains(document.activeElement)) return
  element.tabIndex = -1
  element.focus({ preventScroll: true })
}

/** Notes what has the focus; the returned function gives it back. */
export function keepFocus(): () => void {
  const owner = document.activeElement
  return () => {
    if (owner instanceof HTMLElement && !owner.matches(TEXT_FIELD)) owner.focus({ preventScroll: true })
  }
}

const returns = new WeakMap<HTMLElement, () => void>()

/** Holds the focus while the panel is there. */
export const vHoldFocus: Directive<HTMLElement> = {
  created: panel => void returns.set(panel, keepFocus()),
  mounted: giveFocus,
  beforeUnmount: panel => returns.get(panel)!(),
}
