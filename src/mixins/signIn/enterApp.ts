/** The steps that the sign-in screens share. */
import { personOf } from '@/common/ownSignIn'
import { forgetSignIn, ofThisSignIn, openLock, signOutStaff, staffToken, toLogin } from '@/common/session'
import { ENTRY_ROUTE, isWayIn, LOGIN_ROUTE } from '@/config/screens'
import {
  currentRoute,
  hasHeldScreens,
  heldFor,
  isInSight,
  isRoot,
  navigateBack,
  showHeldScreens,
  topScreen,
} from '@/shell/stack'
import { storage } from '@/shell/storage'
import { useRootStore } from '@/store/root'
import { useSocketStore } from '@/store/socket'
import { goOn, goOnWhereLeft, storeNextSignIn } from '@/store/signIn'
import { isMember } from '@/util/asker'
import { navigateTo, redirectTo, switchTab } from '@/util/navigate'
import { orNothing } from '@/util/requests'
import { newestToken } from '@/util/signIns'
import type { Confirmed } from './askRights'
import { arrive, getAuth, getInit, homeRoute, toHomePage } from './startUp'

/** Whoever signs out, or opens a sign-in screen, is signed in no more. */
export function endSignInHere(): void {
  signOutStaff()
  storage.remove('workUserInfo')
  useRootStore().initState = false
  useSocketStore().SERVER_OFF()
}

/** Takes up the rights that came with a sign-in, and asks for what the tab bar counts. */
export function takeRights(rights: string[]): void {
  const root = useRootStore()
  root.setAuth(rights)
  void root.getPendingNum()
  void root.getUnreadNum()
}

/**
 * Where sign-ins end: the first tab that the rights allow, which are asked for unless they are known; or what was
 * open when the same person was cut short.
 */
export async function enterApp(rights?: string[]): Promise<void> {
  const isBack = await goOnWhereLeft()
  // not before: what was here of somebody else is emptied first
  if (rights) takeRights(rights)
  // a lost connection must not hold the user here: the tab tells of it, and tries again
  if (useRootStore().authState !== 'ready') await ofThisSignIn(orNothing(getAuth()))
  if (!isBack) switchTab(homeRoute())
  arrive()
  // what it loads depends on the rights
  void getInit()
}

/** For a login that has cut somebody short: who has signed in again in the next tab meanwhile needs it no more. */
export async function followNextTab(): Promise<void> {
  const token = newestToken('staff')
  if (!token || !hasHeldScreens() || (await personOf('staff', token)) !== heldFor()) return
  // the user may have been faster here
  if (staffToken() || !isInSight(LOGIN_ROUTE)) return
  storeNextSignIn(token)
  await enterApp()
}

/** The short way in, straight to the CRM tab, which does not wait for the rights. */
export async function enterCrm(token: string): Promise<void> {
  storeNextSignIn(token)
  if (!(await goOnWhereLeft())) switchTab(`/${ENTRY_ROUTE}`)
  const rights = getAuth()
  void orNothing(rights.then(arrive))
  void getInit(rights)
}

/** A link may have been opened over a form that its own user is filling in. False where there is none. */
function uncoverForm(): boolean {
  if (hasHeldScreens() || !isWayIn(currentRoute()) || isRoot(topScreen.value!)) return false
  navigateBack()
  return !topScreen.value!.isTabBar
}

/**
 * Goes on with the sign-in that a link brings, or that is stored. The next tab may have stored it. The login is for who
 * has none: opening it signs out.
 */
export async function resume(signIn: Confirmed | null): Promise<void> {
  if (!signIn) {
    const ended = staffToken()
    // what the server has ended is over here alone: else the login would sign out the other tabs, too
    forgetSignIn(ended)
    if (isRoot(topScreen.value!)) return redirectTo(`/${LOGIN_ROUTE}`)
    navigateBack()
    // whoever is signing in goes on with it
    if (!ended && isWayIn(currentRoute())) return
    // what lies below waits for its owner, but for a customer's
    return isMember() ? navigateTo(`/${LOGIN_ROUTE}`) : toLogin()
  }
  const { token, rights, person } = signIn
  const isSame = goOn(token, person)
  const isUncovered = isSame && uncoverForm()
  // the way goes on from there once work begins
  if (rights === 'locked') return openLock()
  const isBack = isUncovered || (isSame && showHeldScreens())
  takeRights(rights)
  void getInit()
  if (!isBack) await toHomePage()
  arrive()
}
