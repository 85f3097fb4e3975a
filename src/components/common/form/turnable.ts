import type { Directive, DirectiveBinding } from 'vue'
import { hearMouse } from '@/shell/mouseFinger'

/** So much of the mouse's wheel turns by one option: a notch, or a short way on a touchpad. */
const NOTCH = 40

const keys: Record<string, number> = { ArrowUp: -1, ArrowDown: 1 }

const chosenOn = (wheel: Element | null) =>
  wheel?.querySelector<HTMLElement>('.van-picker-column__item--selected')

function turn(part: EventTarget | null, by: number): void {
  const chosen = chosenOn((part as Element).closest('.van-picker-column'))
  const next = by > 0 ? chosen?.nextElementSibling : chosen?.previousElementSibling
  if (next instanceof HTMLElement) next.click()
}

/** To keys a wheel is one thing, with a name and a value: its options would each be a stop. */
function describe(element: HTMLElement, { value: names }: DirectiveBinding<readonly string[]>): void {
  element.querySelectorAll<HTMLElement>('.van-picker-column').forEach((wheel, place) => {
    const options = [...wheel.querySelectorAll('li')]
    const chosen = chosenOn(wheel)
    wheel.tabIndex = 0
    wheel.setAttribute('role', 'spinbutton')
    wheel.setAttribute('aria-label', names[place] ?? '')
    wheel.setAttribute('aria-valuenow', String(options.findIndex(option => option === chosen)))
    wheel.setAttribute('aria-valuetext', chosen?.textContent ?? '')
    for (const option of options) option.tabIndex = -1
  })
}

/**
 * Turning wheels for mouse and keys: a mouse drags them like a finger, its own wheel turns the one that it is
 * over, and so do the keys for up and down. It is told what each of them turns.
 */
export const vTurnable: Directive<HTMLElement, readonly string[]> = {
  mounted(element, binding) {
    describe(element, binding)
    hearMouse(element)
    let rolled = 0
    element.addEventListener('wheel', event => {
      event.preventDefault()
      rolled += event.deltaY
      if (Math.abs(rolled) < NOTCH) return
      turn(event.target, rolled)
      rolled = 0
    })
    element.addEventListener('keydown', event => {
      const by = keys[event.key]
      if (!by) return
      event.preventDefault()
      turn(event.target, by)
    })
  },
  updated: describe,
}
