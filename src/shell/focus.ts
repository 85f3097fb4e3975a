/** Keys and screen readers follow what opens, reach nothing below it, and return to where they were. */
import { watch, type Directive, type Ref } from 'vue'

/** With the focus back, one would bring up the soft keyboard. */
const TEXT_FIELD = 'input, textarea, [contenteditable]'

function giveFocus(element: HTMLElement): void {
  if (element.contains(document.activeElement)) return
  element.tabIndex = -1
  element.focus({ preventScroll: true })
}

/** What had the focus, and the way back to it. */
interface Owner {
  element: Element | null
  giveBack: () => void
}

function noteOwner(): Owner {
  const element = document.activeElement
  const hadFrame = element?.matches(':focus-visible')
  function giveBack() {
    if (!(element instanceof HTMLElement) || element.matches(TEXT_FIELD)) return
    element.focus({ preventScroll: true })
    if (hadFrame) return
    // a finger opened it: what was typed meanwhile would draw a frame around it
    element.style.outline = '0'
    element.addEventListener('blur', () => (element.style.outline = ''), { once: true })
  }
  return { element, giveBack }
}

interface Panel {
  element: HTMLElement
  /** Had the focus before it opened. */
  owner: Owner
  /** In which it lies, above other things. */
  ground?: Element | null
}

/** Those that are open, the latest last. */
const panels: Panel[] = []

/** Of what a ground holds, the topmost panel can be reached, and whatever lies above that. */
function coverBelow(ground?: Element | null): void {
  let isCovered = false
  for (const part of [...(ground?.children ?? [])].reverse()) {
    part.toggleAttribute('inert', isCovered)
    isCovered ||= panels.some(({ element }) => element.parentElement === part)
  }
}

/** A screen that opens with a panel moves it to its place a moment later. */
function settle(element: HTMLElement): void {
  const panel = panels.find(open => open.element === element)!
  const ground = element.parentElement?.parentElement
  if (panel.ground === ground) return
  coverBelow(panel.ground)
  coverBelow(ground)
  panel.ground = ground
}

function open(element: HTMLElement): void {
  panels.push({ element, owner: noteOwner() })
}

function close(element: HTMLElement): void {
  const at = panels.findIndex(panel => panel.element === element)
  if (at < 0) return
  const [{ owner, ground }] = panels.splice(at, 1) as [Panel]
  coverBelow(ground)
  // what was opened from here leads back past it
  for (const panel of panels) if (element.contains(panel.owner.element)) panel.owner = owner
  const hasFocus = () => panels.some(panel => panel.element.contains(document.activeElement))
  if (!hasFocus()) owner.giveBack()
  if (!hasFocus() && panels.length) giveFocus(panels.at(-1)!.element)
}

/**
 * For a panel, alone in an element that lies above its neighbours: it holds the focus while it is there. One that is
 * only hidden says whether it is open.
 */
export const vHoldFocus: Directive<HTMLElement, boolean | undefined> = {
  created(element, { value = true }) {
    if (value) open(element)
  },
  mounted(element, { value = true }) {
    if (!value) return
    giveFocus(element)
    settle(element)
  },
  updated(element, { value = true, oldValue }) {
    if (!value) return close(element)
    if (oldValue === false) {
      open(element)
      giveFocus(element)
    }
    settle(element)
  },
  beforeUnmount: close,
}

/**
 * Brings the focus to a screen that comes to the top: to what had it there, else to its panel or its title. The
 * returned function does so for one that has just been drawn.
 */
export function useScreenFocus(root: Ref<HTMLElement | null>, isOnTop: Readonly<Ref<boolean>>): () => void {
  let owner: Owner | undefined

  function takeFocus() {
    const screen = root.value
    if (!isOnTop.value || !screen) return
    owner?.giveBack()
    if (screen.contains(document.activeElement)) return
    const panel = panels.filter(({ element }) => screen.contains(element)).at(-1)
    giveFocus(panel?.element ?? screen.querySelector('h1') ?? screen)
  }

  // before the screen is covered, which takes the focus off it
  watch(isOnTop, isOnTop => {
    if (!isOnTop) owner = noteOwner()
  })
  watch(isOnTop, takeFocus, { flush: 'post' })
  return takeFocus
}
