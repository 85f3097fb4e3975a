/** The staff sign-in as the server sees it: what ends it, and where the user goes then. */
import { nextTick } from 'vue'
import { isHandOver, isWayIn, LOCK_ROUTE, LOGIN_ROUTE } from '@/config/screens'
import { emit, on } from '@/shell/events'
import { clearFeedback, toast } from '@/shell/feedback'
import { currentRoute, hasHeldScreens, holdScreens, isInSight, nextTop } from '@/shell/stack'
import { storage } from '@/shell/storage'
import { isMember, type Asker } from '@/util/asker'
import { reLaunch } from '@/util/navigate'
import {
  isNewest,
  isStillHere,
  noteExpired,
  personId,
  signInOf,
  signOut,
  tokenOf,
  type Person,
} from '@/util/signIns'
import { debounce } from '@/util/timing'

export const staffToken = (): string => tokenOf('staff')

export const isSignedIn = (): boolean => !['', 'undefined'].includes(staffToken())

/** Rejects a reply that comes after the sign-in has ended: whoever is here now, it tells of somebody else. */
export async function ofThisSignIn<Reply>(request: Promise<Reply>, asker: Asker = 'staff'): Promise<Reply> {
  const own = signInOf(asker)
  const reply = await request
  if (!isStillHere(asker, own)) throw new Error('The sign-in for which it was asked has ended')
  return reply
}

/** Whoever asks for the same while it is on its way, for the same sign-in, gets that answer. */
export function askedOnce<Args extends unknown[], Answer>(
  ask: (...args: Args) => Promise<Answer>,
): (...args: Args) => Promise<Answer> {
  const running = new Map<string, Promise<Answer>>()
  return (...args) => {
    const key = JSON.stringify([staffToken(), ...args])
    const answer = running.get(key) ?? ask(...args).finally(() => running.delete(key))
    running.set(key, answer)
    return answer
  }
}

const SIGNED_IN_AGAIN = 'signed-in-again'

/** For what the ended sign-in made fail, unless the return to its screen has started it anew. */
export const onSignedInAgain = (listener: () => void): (() => void) => on(SIGNED_IN_AGAIN, listener)
export const tellSignedInAgain = (): void => void nextTick(() => emit(SIGNED_IN_AGAIN))

type Stop = typeof LOGIN_ROUTE | typeof LOCK_ROUTE

/**
 * What an ended sign-in left standing must not block the next one. Who uses the portal has no part in it. A user
 * who was cut short, by another tab too, finds the screens again as they were; who signed out here does not.
 */
function openOnce(route: Stop): void {
  if (isInSight(route) || isMember()) return
  clearFeedback()
  const { token, person } = signInOf('staff')
  const isCutShort = !isWayIn(currentRoute()) && (route === LOCK_ROUTE || (token !== '' && !staffToken()))
  // those that are held already wait on
  if (isCutShort || hasHeldScreens()) holdScreens(`/${route}`, person ?? token)
  else reLaunch(`/${route}`)
}

/** What the server has said to whoever was here must not end a link that brings the next one. */
async function stopHere(route: Stop): Promise<void> {
  const { token } = signInOf('staff')
  while (isHandOver(currentRoute())) await nextTop()
  if (signInOf('staff').token === token) openOnce(route)
}

/** For the link itself, which has asked. */
export const openLock = (): void => openOnce(LOCK_ROUTE)

/**
 * Sends the user to the login screen, at once or after `delay` milliseconds: then only if nobody has signed
 * in meanwhile.
 */
export function toLogin(delay = 0): void {
  if (!delay) return void stopHere(LOGIN_ROUTE)
  setTimeout(() => {
    if (!staffToken()) void stopHere(LOGIN_ROUTE)
  }, delay)
}

/**
 * Opens the screen that tells when the system may be used. Requests refused together open it once. Whoever has
 * signed out meanwhile has no use for it.
 */
export const toLockScreen = debounce(() => void (staffToken() && stopHere(LOCK_ROUTE)), 200)

const LAST_USER = 'endedUserId'

/**
 * What the browser keeps of the user for the next start. It goes with the newest sign-in, which may be another tab's,
 * or stored by a page that knows nothing of it.
 */
export function keptUser<User extends Person>(): User | undefined {
  const user = isNewest('staff') && storage.get<User>('userInfo')
  return user && personId('staff', user) === signInOf('staff').person ? user : undefined
}
export const keepUser = (user: object): void => void (isNewest('staff') && storage.set('userInfo', user))

/** Who is signed in, else who was last. Nothing while the server has not told. */
export const lastUser = (): string | undefined => (staffToken() ? keptUser()?.id : storage.get(LAST_USER))

/** The server has ended the sign-in, and nobody has taken its place yet. */
export const hasExpired = (): boolean => Boolean(signInOf('staff').hasExpired)

/** Nobody is signed in any more. Notices go on to come for whoever was, and are for nobody else, known or not. */
function forgetUser(end: typeof signOut): void {
  if (staffToken()) storage.set(LAST_USER, keptUser()?.id ?? 'unknown')
  if (isNewest('staff')) storage.remove('userInfo')
  end('staff')
}

/** Whoever signs out, or opens a sign-in screen, is signed in no more. */
export const signOutStaff = (): void => forgetUser(signOut)

/**
 * Forgets the sign-in that the server no longer knows. False when another one has taken its place: a late
 * answer to the old token says nothing about the new one.
 */
export function forgetSignIn(refusedToken: string): boolean {
  const token = staffToken()
  if (token && token !== refusedToken) return false
  forgetUser(noteExpired)
  return true
}

const EXPIRED_DELAY = 1200

/** The server has refused the token: whoever was signed in with it is told, and comes to the login. */
export function endSignIn(refusedToken: string): void {
  const wasSignedIn = Boolean(staffToken())
  if (!forgetSignIn(refusedToken)) return
  if (wasSignedIn && !isMember()) toast('登录过期，请重新登录')
  toLogin(wasSignedIn ? EXPIRED_DELAY : 0)
}
