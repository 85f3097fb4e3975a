/** Which day it is, also for screens that stay open overnight. */
import { shallowRef } from 'vue'

/** When a day begins, so many days from now. */
function midnight(days = 0): number {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + days).getTime()
}

const shown = shallowRef(midnight())
let timer: ReturnType<typeof setTimeout> | undefined

/** In the background nothing moves: that waits until the user comes back. */
function look(): void {
  if (document.visibilityState === 'hidden') return
  shown.value = midnight()
  clearTimeout(timer)
  timer = setTimeout(look, midnight(1) - Date.now())
}

/** From now on, whatever was made of `startOfToday` is made anew on another day. */
export function followDays(): void {
  document.addEventListener('visibilitychange', look)
  look()
}

export function startOfToday(): number {
  // whoever reads it hears of the next day
  void shown.value
  return midnight()
}
