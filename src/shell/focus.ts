/** Keys and screen readers follow what opens, and return to where they were when it has closed. */
import { watch, type Directive, type Ref } from 'vue'

/** With the focus back, one would bring up the soft keyboard. */
const TEXT_FIELD = 'input, textarea, [contenteditable]'

function giveFocus(element: HTMLElement): void {
  if (element.contains(document.activeElement)) return
  element.tabIndex = -1
  element.focus({ preventScroll: true })
}

/** Notes what has the focus; the returned function gives it back. */
function keepFocus(): () => void {
  const owner = document.activeElement
  const hadFrame = owner?.matches(':focus-visible')
  return () => {
    if (!(owner instanceof HTMLElement) || owner.matches(TEXT_FIELD)) return
    owner.focus({ preventScroll: true })
    if (hadFrame) return
    // a finger opened it: what was typed meanwhile would draw a frame around it
    owner.style.outline = '0'
    owner.addEventListener('blur', () => (owner.style.outline = ''), { once: true })
  }
}

const returns = new WeakMap<HTMLElement, () => void>()

/** Holds the focus while the panel is there. */
export const vHoldFocus: Directive<HTMLElement> = {
  created: panel => void returns.set(panel, keepFocus()),
  mounted: giveFocus,
  beforeUnmount: panel => returns.get(panel)!(),
}

/**
 * Brings the focus to a screen that comes to the top: to what had it there, or to its title. The returned
 * function does so for one that has just been drawn.
 */
export function useScreenFocus(root: Ref<HTMLElement | null>, isOnTop: Readonly<Ref<boolean>>): () => void {
  let giveBack = () => {}

  function takeFocus() {
    if (!isOnTop.value || !root.value) return
    giveBack()
    if (!root.value.contains(document.activeElement)) giveFocus(root.value.querySelector('h1') ?? root.value)
  }

  // before the screen is covered, which takes the focus off it
  watch(isOnTop, isOnTop => {
    if (!isOnTop) giveBack = keepFocus()
  })
  watch(isOnTop, takeFocus, { flush: 'post' })
  return takeFocus
}
