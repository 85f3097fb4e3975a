import type { Directive } from 'vue'
import { hearMouse } from '@/shell/mouseFinger'

/** So much of the mouse's wheel turns by one option: a notch, or a short way on a touchpad. */
const NOTCH = 40

/** Turning wheels for a mouse: it drags them like a finger, and its own wheel turns the one that it is over. */
export const vTurnsByMouse: Directive<HTMLElement> = {
  mounted(element) {
    hearMouse(element)
    let rolled = 0
    element.addEventListener('wheel', event => {
      event.preventDefault()
      rolled += event.deltaY
      if (Math.abs(rolled) < NOTCH) return
      const wheel = (event.target as Element).closest('.van-picker-column')
      const chosen = wheel?.querySelector('.van-picker-column__item--selected')
      const next = rolled > 0 ? chosen?.nextElementSibling : chosen?.previousElementSibling
      rolled = 0
      if (next instanceof HTMLElement) next.click()
    })
  },
}
