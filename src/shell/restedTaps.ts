/**
 * What has just come under the finger takes no tap: a second one in a hurry was meant for what lay there before. It
 * counts once that has lain there for a moment, and always for what took the first tap. Rows that have just moved up
 * take none either: the finger was on its way to what stood there.
 */
import { hasMovedUp, REST, watchRows } from './movedRows'

/** On what is tapped on and on, a second tap belongs to the first; whoever means the next one is slower. */
const DOUBLE_TAP = 350
/** What a tap brings may need several answers, each of them late. Nobody waits for longer than this. */
const WATCHED = 15_000
const GLANCE = 50
/** A finger hits about the same place again. */
const REACH = 24

const CONTROLS = 'button, a, label, summary, article, input, textarea, select, [role], [tabindex]'
/** Takes no tap yet: once it does, it has just come. */
const LOCKED = ':disabled, [aria-disabled=true]'
/** One control, however many options pass below the finger: a tap beside its middle turns it on by one. */
const WHEEL = '[role=spinbutton]'
/** Tapped on and on at one place: back through many screens, or sorting out one tile after the other. */
const ON_AND_ON = '.navigation-bar__back, .in-turn'
/** The second half of a double tap would take back what the first has done. */
const TICKED = 'input[type=checkbox]'
/** These lie over everything for a moment. What was there before them is not new afterwards. */
const COVERS = '.shell__shield, .feedback:not(.feedback--dark)'

/** Where a tap counted. */
interface Spot {
  x: number
  y: number
  tappedAt: number
  /** What took it. */
  tapped: Element
  /** What lies there now, and since when. */
  control: Element | null
  since: number
}

let spot: Spot | undefined
/** When a tap last counted, wherever: the user has seen what moved before. Whoever scrolls sees all of it. */
let lastTapAt = Infinity
let watch: ReturnType<typeof setInterval> | undefined
/** The finger has come down since the last tap. A label hands its tap on to what it names without another one. */
let isPressed = false

function controlOf(element: Element | null): Element | null {
  const found = element?.closest(WHEEL) ?? element?.closest(CONTROLS) ?? element
  // a label and what it names are one
  const control = (found instanceof HTMLLabelElement && found.control) || found
  return control?.matches(LOCKED) ? null : control
}

/** The way back is one control, whichever screen it stands on, and so is the mark of one tile after the other. */
const isSame = (one: Element | null, other: Element | null) =>
  one === other || Boolean(one?.matches(ON_AND_ON) && one.className === other?.className)

function look(here: Spot): void {
  const element = document.elementFromPoint(here.x, here.y)
  if (element?.closest(COVERS)) return
  const control = controlOf(element)
  if (isSame(control, here.control)) return
  here.control = control
  // it may lie there since the glance before
  here.since = isSame(control, here.tapped) ? -Infinity : performance.now() - GLANCE
}

function isTooEarly(tapped: Element, now: number): boolean {
  const here = spot
  if (!here || now - here.tappedAt >= WATCHED) return hasMovedUp(tapped, Math.max(lastTapAt, now - REST))
  look(here)
  const belongsToFirst = here.tapped.matches(ON_AND_ON) || (here.tapped === tapped && tapped.matches(TICKED))
  return (belongsToFirst && now - here.tappedAt < DOUBLE_TAP) || now - here.since < REST
}

function watchSpot(here: Spot): void {
  clearInterval(watch)
  watch = setInterval(() => {
    if (spot === here && performance.now() - here.tappedAt < WATCHED) look(here)
    else clearInterval(watch)
  }, GLANCE)
}

function onClick(event: MouseEvent): void {
  const { target, clientX: x, clientY: y, timeStamp: tappedAt } = event
  // keys and screen readers have no finger
  if (!isPressed || !event.isTrusted || !event.detail || !(target instanceof Element)) return
  isPressed = false
  const tapped = controlOf(target)
  // whoever taps what is locked still waits for what the tap before is to bring
  if (!tapped || target.closest(COVERS)) return
  if (isTooEarly(tapped, tappedAt)) {
    event.preventDefault()
    event.stopImmediatePropagation()
    return
  }
  lastTapAt = tappedAt
  // a tap that just misses a button goes to it all the same
  const control = controlOf(document.elementFromPoint(x, y))
  spot = { x, y, tappedAt, tapped, control, since: -Infinity }
  watchSpot(spot)
}

function onPress({ clientX, clientY }: PointerEvent): void {
  isPressed = true
  // a finger that goes elsewhere means what it finds there
  if (spot && Math.hypot(clientX - spot.x, clientY - spot.y) >= REACH) spot = undefined
}

function lookAnew(): void {
  spot = undefined
  lastTapAt = Infinity
}

export function restTaps(): void {
  addEventListener('click', onClick, true)
  addEventListener('pointerdown', onPress, { capture: true, passive: true })
  // whoever scrolls sees what comes
  for (const scroll of ['pointercancel', 'wheel'])
    addEventListener(scroll, lookAnew, { capture: true, passive: true })
  watchRows()
}
