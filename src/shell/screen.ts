/** What a screen, and any component inside it, may ask of the shell. */
import { inject, onBeforeUnmount, onMounted, watch, type InjectionKey } from 'vue'
import type { Query } from './address'
import {
  changeQuery,
  closeScreen,
  isOpen,
  isRoot,
  topScreen,
  writeHistory,
  type Screen,
  type ScreenHooks,
} from './stack'

export const screenKey: InjectionKey<Screen> = Symbol('screen')

export interface ScreenContext {
  readonly route: string
  /** The values as they were given on opening. */
  readonly query: Readonly<Query>
  setTitle(text: string): void
  /** What the screen opens with after a reload. */
  setQuery(query: Query): void
  isOnTop(): boolean
  /** Nothing lies below it. */
  isRoot(): boolean
  /** The user has not left it. One that is left is drawn on until it is out of sight. */
  isOpen(): boolean
  /** Closes this screen and no other: nothing happens when the user has left it already. */
  leave(): void
}

function ownScreen(): Screen {
  const screen = inject(screenKey)
  if (!screen) throw new Error('This component stands in no screen')
  return screen
}

export function useScreen(): ScreenContext {
  const screen = ownScreen()
  return {
    route: screen.route,
    query: screen.query,
    setTitle: text => (screen.title = text),
    setQuery: query => changeQuery(screen, query),
    isOnTop: () => topScreen.value === screen,
    isRoot: () => isRoot(screen),
    isOpen: () => isOpen(screen),
    leave: () => closeScreen(screen),
  }
}

function useHook<Name extends keyof ScreenHooks>(name: Name, hook: ScreenHooks[Name]): Screen {
  const screen = ownScreen()
  const hooks: Set<ScreenHooks[Name]> = screen.hooks[name]
  hooks.add(hook)
  onBeforeUnmount(() => hooks.delete(hook))
  return screen
}

/** Each time the screen comes to the top: on opening, on return from the screen above, on return to the app. */
export function onShow(hook: () => void): void {
  const screen = useHook('show', hook)
  // a part that appears on a screen already shown is shown with it
  onMounted(() => screen.shown && hook())
}

export const onHide = (hook: () => void) => void useHook('hide', hook)

/** The pull's indicator stays until the hook's promise has settled. */
export const onPullDownRefresh = (hook: () => unknown) => void useHook('pullDownRefresh', hook)

/** A hook that answers true keeps the screen open. The last one registered is asked first. */
export const onBackPress = (hook: () => boolean | void) => void useHook('backPress', hook)

/** Something else happens in place of going back, for as long as `isHeld`: also where nothing lies below. */
export function holdBack(isHeld: () => boolean, instead: () => void): void {
  useHook('holdsBack', isHeld)
  watch(isHeld, writeHistory)
  onBackPress(() => {
    if (!isHeld()) return false
    instead()
    return true
  })
}
