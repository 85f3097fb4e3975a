/**
 * The screen stack. Every screen on it stays mounted, so that what was typed and scrolled survives and the
 * screen above can hand its results down. Tab screens are roots that stay alive when another tab is shown.
 */
import { computed, shallowReactive, shallowRef, watch, type Component } from 'vue'
import { formatAddress, parseAddress, withQuery, type Params, type Query } from './address'
import { followDays } from './day'
import { backClosesFeedback, isAsking, withMask } from './feedback'
import { showInHistory, startHistory, type Mark } from './history'
import type { ScreenEntry, WindowStyle } from './window'

export interface ScreenHooks {
  show: () => void
  hide: () => void
  pullDownRefresh: () => unknown
  /** True when the press was used and the screen stays. */
  backPress: () => boolean | void
  /** True while a press of the back key would be used. */
  holdsBack: () => boolean
}

type HookSets = { [Name in keyof ScreenHooks]: Set<ScreenHooks[Name]> }

/** What the user pressed to close something. */
export type Press = 'back' | 'escape'

export interface Screen {
  readonly key: number
  readonly route: string
  query: Readonly<Query>
  address: string
  readonly isTabBar: boolean
  readonly style: WindowStyle
  readonly hooks: HookSets
  /** What closes each open panel, in the order in which they opened; false lets the press through. */
  readonly panels: Set<(press: Press) => boolean>
  title: string
  /** False after a reload, until the screen comes to the top again: only its address is known. */
  live: boolean
  mounted: boolean
  shown: boolean
  /** Slides in, or is held aside by a finger and slides back: the screen below is seen meanwhile. */
  motion: 'entering' | 'dragged' | 'returning' | null
  /** What the screen's component exposes to the screen above. */
  exposed: Record<string, unknown> | null
  /** The screen's root, into which its panels are drawn. */
  element: HTMLElement | null
}

export interface ShellSettings {
  screens: ScreenEntry[]
  /** Loads the component of a route; `null` for a route that has none. */
  load: (route: string, query: Readonly<Query>) => Promise<Component>
  /** The window of the screen that stands in for an address which names none. */
  unknownStyle: WindowStyle
  /** The address that opens when none is asked for. */
  entry: () => string
  /** Where going back leads when nothing is below. */
  home: () => string
  /** Adds what the address of a screen has to say beyond what was asked for. */
  complete?: (route: string, query: Query) => Query
  /** Whether the user's own address must not open beside what is open already. */
  opensAlone?: (address: string) => boolean
  /** Whether what the user opens next by its address takes the place of this screen. */
  givesWay?: (route: string) => boolean
}

let settings: ShellSettings
let lastKey = 0

const stack = shallowRef<Screen[]>([])
const tabs = shallowRef<Screen[]>([])
const leaving = shallowRef<Screen[]>([])

interface Open {
  stack: Screen[]
  tabs: Screen[]
}

interface Held extends Open {
  /** By what the app knows them. */
  owner: string
}

/** What was open when the user was cut short. It stays as it is, unseen and out of reach. */
const held = shallowRef<Held | null>(null)
const heldScreens = () => (held.value ? [...held.value.tabs, ...held.value.stack] : [])

const bySeniority = (a: Screen, b: Screen) => Number(b.isTabBar) - Number(a.isTabBar) || a.key - b.key

export const isRoot = (screen: Screen): boolean => stack.value[0] === screen
export const isOpen = (screen: Screen): boolean => stack.value.includes(screen)

/** All that is drawn, in the order in which it lies: each screen keeps its place in the document. */
export const drawnScreens = computed(() =>
  [...new Set([...heldScreens(), ...tabs.value, ...stack.value, ...leaving.value])]
    .filter(screen => screen.live)
    .sort(bySeniority),
)

export const topScreen = computed(() => stack.value.at(-1))

/** Ends as soon as another screen is on top. */
export const nextTop = (): Promise<void> =>
  new Promise(resolve => watch(topScreen, () => resolve(), { once: true, flush: 'sync' }))

/**
 * Holds a mask over the screen on top, whose user waits for the work to go on from there. As soon as another screen
 * is on top the mask goes, and nothing comes of it any more.
 */
export const waitOnTop = <Answer>(
  text: string,
  work: () => Promise<Answer>,
): Promise<{ answer: Answer } | void> =>
  withMask(text, () => Promise.race([work().then(answer => ({ answer })), nextTop()]))

/** True while another screen hides this one altogether. */
export function isCovered(screen: Screen): boolean {
  if (leaving.value.includes(screen)) return false
  const at = stack.value.indexOf(screen)
  return at < 0 || stack.value.slice(at + 1).some(above => !above.style.transparent && !above.motion)
}

export const isLeaving = (screen: Screen): boolean => leaving.value.includes(screen)

/** While one screen gives way to another, a touch could only hit what the user did not mean. */
export const isChanging = computed(() => leaving.value.length > 0 || topScreen.value?.motion === 'entering')

const emptyHooks = (): HookSets => ({
  show: new Set(),
  hide: new Set(),
  pullDownRefresh: new Set(),
  backPress: new Set(),
  holdsBack: new Set(),
})

function createScreen(text: string, { live = true, key = ++lastKey } = {}): Screen {
  const { route: name, query: asked } = parseAddress(text)
  const entry = settings.screens.find(({ route, alias }) => route === name || alias === name)
  const route = entry?.route ?? name
  const query = settings.complete?.(route, asked) ?? asked
  const style = entry?.style ?? settings.unknownStyle
  lastKey = Math.max(lastKey, key)
  return shallowReactive({
    key,
    route,
    query: Object.freeze(query),
    address: formatAddress({ route, query }),
    isTabBar: entry?.isTabBar ?? false,
    style,
    hooks: emptyHooks(),
    panels: new Set(),
    title: style.navigationBarTitleText,
    live,
    mounted: false,
    shown: false,
    motion: null,
    exposed: null,
    element: null,
  })
}

/** A tab's own screen: the one that is alive, or a new one. */
function tabScreen(screen: Screen): Screen {
  const alive = tabs.value.find(tab => tab.route === screen.route)
  if (alive) return alive
  tabs.value = [...tabs.value, screen]
  return screen
}

function setStack(screens: Screen[]): void {
  // a see-through screen shows the one below it too
  let lowestSeen = screens.length - 1
  while (lowestSeen > 0 && screens[lowestSeen]!.style.transparent) lowestSeen--
  for (const screen of screens.slice(lowestSeen)) screen.live = true
  stack.value = screens
  updateShown()
  writeHistory()
}

/** On a root screen something that going back would close, or end. */
const isHeldBack = ({ panels, hooks }: Screen): boolean =>
  panels.size > 0 || isAsking() || [...hooks.holdsBack].some(holds => holds())

export function writeHistory(): void {
  const marks: Mark[] = stack.value.map(({ key, address }) => ({ key, address }))
  const [root, ...others] = stack.value
  // the browser's back key needs something to take back, or it leaves the app
  if (root && !others.length && isHeldBack(root)) marks.push({ key: 0, address: root.address, guard: true })
  showInHistory(marks)
}

/** What a screen shows has changed: a reload brings that back. */
export function changeQuery(screen: Screen, query: Query): void {
  screen.query = Object.freeze(query)
  screen.address = formatAddress({ route: screen.route, query })
  writeHistory()
}

/** Tells screens that they came to the top or were covered: once they are mounted, until they are closed. */
export function updateShown(): void {
  const top = document.visibilityState === 'hidden' ? undefined : topScreen.value
  for (const screen of new Set([...heldScreens(), ...tabs.value, ...stack.value])) {
    if (screen.shown && screen !== top) {
      screen.shown = false
      runHooks(screen, 'hide')
    }
  }
  if (top?.mounted && !top.shown) {
    top.shown = true
    runHooks(top, 'show')
  }
}

/** A mistake in a screen must hold up neither its other hooks nor the stack. */
function attempt<T>(work: () => T): T | undefined {
  try {
    return work()
  } catch (error) {
    reportError(error)
  }
}

export function runHooks<Name extends keyof ScreenHooks>(
  screen: Screen,
  name: Name,
  ...args: Parameters<ScreenHooks[Name]>
): unknown[] {
  const hooks = [...screen.hooks[name]] as ((...args: Parameters<ScreenHooks[Name]>) => unknown)[]
  return hooks.map(hook => attempt(() => hook(...args)))
}

/** The second of two quick taps, when the first has already opened the same address. */
const DOUBLE_TAP_TIME = 500
let lastOpened = { address: '', time: 0 }

function isDoubleTap(screen: Screen): boolean {
  const repeated =
    topScreen.value?.address === screen.address &&
    lastOpened.address === screen.address &&
    performance.now() - lastOpened.time < DOUBLE_TAP_TIME
  if (!repeated) lastOpened = { address: screen.address, time: performance.now() }
  return repeated
}

/** Opens a screen over the current one. A tab is switched to. */
export function openScreen(address: string, query?: Params): void {
  const screen = createScreen(withQuery(address, query))
  if (screen.isTabBar) return switchTab(address)
  if (isDoubleTap(screen)) return
  if (stack.value.length && !prefersStill()) screen.motion = 'entering'
  setStack([...stack.value, screen])
}

/** Opens a screen in place of the current one. A tab stays below it. */
export function redirectTo(address: string, query?: Params): void {
  const screen = createScreen(withQuery(address, query))
  if (screen.isTabBar) return switchTab(address)
  const below = topScreen.value?.isTabBar ? stack.value : stack.value.slice(0, -1)
  setStack([...below, screen])
}

function openAlone(screen: Screen): void {
  leaving.value = []
  tabs.value = screen.isTabBar ? [screen] : []
  setStack([screen])
}

/** Closes every screen, tabs included, and opens this one. */
export function reLaunch(address: string, query?: Params): void {
  dropHeldScreens()
  openAlone(createScreen(withQuery(address, query)))
}

/** Opens a screen alone. All others are held as they are, for their owner: a form keeps what was typed. */
export function holdScreens(address: string, owner: string): void {
  held.value ??= { stack: stack.value, tabs: tabs.value, owner }
  openAlone(createScreen(address))
}

/** Shows what is held in place of all that is open. False when there is nothing. */
export function showHeldScreens(): boolean {
  if (!held.value) return false
  const { stack: screens, tabs: heldTabs } = held.value
  held.value = null
  leaving.value = []
  tabs.value = heldTabs
  setStack(screens)
  return true
}

export const dropHeldScreens = (): void => void (held.value = null)

export const hasHeldScreens = (): boolean => held.value !== null

/** Whose the held screens were when they were first held, whoever has come since. */
export const heldFor = (): string => held.value?.owner ?? ''

/** Shows a tab as it was left, and closes what lies over the tabs. */
export function switchTab(address: string): void {
  const screen = createScreen(address)
  if (!screen.isTabBar) return reLaunch(address)
  setStack([tabScreen(screen)])
}

/** The tabs start anew when they are next switched to: what they show belongs to an ended sign-in. */
export function forgetTabs(): void {
  tabs.value = []
}

/** Closes screens without asking them; with nothing below, the home tab opens. */
export function navigateBack(count = 1): void {
  const screens = stack.value
  if (screens.length > 1) closeFrom(Math.max(screens.length - count, 1))
  else if (!topScreen.value?.isTabBar) switchTab(settings.home())
}

function closeFrom(index: number): void {
  const top = topScreen.value!
  if (!prefersStill()) leaving.value = [...leaving.value, top]
  setStack(stack.value.slice(0, index))
}

/** A finger drags the top screen aside. After a reload the one below is yet to be drawn. */
export function uncoverBelow(top: Screen): void {
  top.motion = 'dragged'
  const below = stack.value.at(-2)
  if (below) below.live = true
}

/** Takes one screen off the stack, wherever it stands; nothing happens when it has gone already. */
export function closeScreen(screen: Screen): void {
  if (screen === topScreen.value) navigateBack()
  else if (isOpen(screen)) setStack(stack.value.filter(other => other !== screen))
}

export function finishLeaving(screen: Screen): void {
  leaving.value = leaving.value.filter(other => other !== screen)
}

const isTaken = (takers: Iterable<(press: Press) => boolean | void>, press: Press): boolean =>
  [...takers].reverse().some(take => attempt(() => take(press)) === true)

/** Closes the question or the panel that opened last. False when there is none. */
export const closePanel = (press: Press): boolean =>
  backClosesFeedback() || isTaken(topScreen.value?.panels ?? [], press)

/**
 * The user wants to go back, by whatever means: questions and panels close first, then the screen may keep
 * the press for itself. True when a screen was left.
 */
export function pressBack(steps = 1): boolean {
  const top = topScreen.value
  if (!top || closePanel('back') || isTaken(top.hooks.backPress, 'back')) return false
  if (stack.value.length === 1 && top.isTabBar) return false
  navigateBack(steps)
  return true
}

/** Puts a panel before the screen when the user goes back, until the returned function is called. */
export function openPanel(screen: Screen, close: (press: Press) => boolean): () => void {
  screen.panels.add(close)
  writeHistory()
  return () => {
    if (screen.panels.delete(close)) writeHistory()
  }
}

/** The route of the screen on top, without a leading slash. */
export const currentRoute = (): string => topScreen.value?.route ?? ''

/** True for the screen on top, and for one that is seen through it. */
export const isInSight = (route: string): boolean =>
  stack.value.some(screen => screen.route === route && !isCovered(screen))

/** What the screen below exposes: methods to call, members to set. */
export const screenBelow = (): Record<string, unknown> | null => stack.value.at(-2)?.exposed ?? null

export const loadScreen = ({ route, query }: Screen): Promise<Component> => settings.load(route, query)

const prefersStill = (): boolean =>
  document.visibilityState === 'hidden' || matchMedia('(prefers-reduced-motion: reduce)').matches

/** Opens what the address bar asks for, with the screens that lay below it before a reload. */
export function startShell(given: ShellSettings): void {
  settings = given
  const { marks, address } = startHistory({
    back(steps) {
      pressBack(steps)
      writeHistory()
    },
    address(text) {
      const address = text || settings.entry()
      if (settings.opensAlone?.(address)) openAlone(createScreen(address))
      else if (!settings.givesWay?.(currentRoute())) openScreen(address)
      // the same link may be spelt in another way than the browser has it by now: what it has begun goes on
      else if (createScreen(address).address !== topScreen.value?.address) redirectTo(address)
      writeHistory()
    },
  })
  // the day first: screens that come back ask for it
  followDays()
  document.addEventListener('visibilitychange', updateShown)
  watch(isAsking, writeHistory)

  const screens = marks.map(mark => createScreen(mark.address, { live: false, key: mark.key }))
  const asked = createScreen(address.length > 1 ? address : settings.entry())
  if (screens.at(-1)?.address !== asked.address) screens.splice(0, screens.length, asked)
  setStack(screens.map(screen => (screen.isTabBar ? tabScreen(screen) : screen)))
}
