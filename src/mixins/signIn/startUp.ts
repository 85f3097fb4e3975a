/** From the start of the app to the first screen that the user's rights allow. */
import { nextTick, watch } from 'vue'
import { renew } from '@/common/ownSignIn'
import { isSignedIn, staffToken, toLogin } from '@/common/session'
import { quietly } from '@/common/transport'
import { ENTRY_ROUTE, isWayIn, type Address } from '@/config/screens'
import { openWaitingNotice } from '@/mixins/phone/push'
import { whenIdle } from '@/shell/idle'
import { currentRoute, topScreen } from '@/shell/stack'
import { useRootStore } from '@/store/root'
import { useSetupStore } from '@/store/setup'
import { useSocketStore } from '@/store/socket'
import { isAnswered, isLost, type StartQuestion } from '@/store/startAnswers'
import { isMember } from '@/util/asker'
import { switchTab } from '@/util/navigate'
import { orNothing } from '@/util/requests'
import { isStillHere, signInOf } from '@/util/signIns'

const LOGIN_DELAY = 1000

/** True when somebody is signed in; else the login screen opens. */
export function checkLogin(): boolean {
  if (staffToken()) return true
  toLogin(LOGIN_DELAY)
  return false
}

export const getAuth = (): Promise<void> => useRootStore().getAuth()

/** The first tab that the rights allow. */
export const homeRoute = (): Address => useRootStore().tabBarList[0]?.pagePath ?? `/${ENTRY_ROUTE}`

export async function toHomePage(): Promise<void> {
  if (useRootStore().authState !== 'ready') await getAuth()
  await nextTick()
  switchTab(homeRoute())
}

/**
 * Whoever the server has confirmed stands where the way in ends: notices open at once from now on, and the one
 * that waits does so now.
 */
export function arrive(): void {
  const root = useRootStore()
  if (root.authState !== 'ready') return
  root.initState = true
  void openWaitingNotice()
}

/** The user sees the failures that matter as toasts, and what got lost is asked for again. */
const inBackground = (...work: Promise<unknown>[]) => Promise.all(work.map(orNothing))

/** Connects to the server's events once it is known who the user is, and whether there is use for them. */
async function connect(...knowledge: Promise<unknown>[]): Promise<void> {
  const own = signInOf('staff')
  if (!(await orNothing(Promise.all(knowledge)))) return
  // the first figures go before it
  await whenIdle()
  if (!isStillHere('staff', own)) return
  const socket = useSocketStore()
  void inBackground(socket.SERVER_ON())
  socket.radioBroadcast({ type: 'user', data: { token: staffToken() } })
}

/** Loads what a signed-in user needs beyond the rights, all of it side by side. */
export async function getInit(rights: Promise<unknown> = Promise.resolve()): Promise<void> {
  if (!staffToken()) return
  const root = useRootStore()
  const setup = useSetupStore()
  void inBackground(
    root.getMyDataPermission(),
    root.getAllUserList(),
    root.createPing(),
    rights.then(() => setup.getCrmConfig()),
  )
  await connect(root.getPersonal(), setup.getMyConfig())
}

function askAgain(): void {
  if (!isSignedIn() || isMember()) return
  const root = useRootStore()
  const setup = useSetupStore()
  const again = (question: StartQuestion, ask: () => Promise<unknown>) =>
    void (isLost(question) && orNothing(ask()))

  again('getAuth', async () => {
    await root.readAuth()
    await Promise.all([openHome(), quietly(setup.getCrmConfig)])
  })
  again('getMyDataPermission', root.getMyDataPermission)
  again('getAllUserList', root.getAllUserList)
  again('getCrmConfig', setup.getCrmConfig)
  if (isLost('getPersonal') || isLost('getMyConfig'))
    void connect(
      isAnswered('getPersonal') ? Promise.resolve() : root.getPersonal(),
      isAnswered('getMyConfig') ? Promise.resolve() : setup.getMyConfig(),
    )
  // it may have waited for the server to tell who is here
  if (!isWayIn(currentRoute())) void openWaitingNotice()
}

const ASK_AGAIN = 10_000

/** What the start has lost must not be missing until the user leaves the app and comes back. */
export function askForLost(): void {
  const ask = () => document.visibilityState === 'visible' && quietly(askAgain)
  watch(topScreen, ask)
  setInterval(ask, ASK_AGAIN)
}

/** Ends the wait for whoever leaves a way in. */
let stopWaiting = () => {}

/** Runs each time the app comes to the foreground. */
export async function onAppShow(): Promise<void> {
  if (isWayIn(currentRoute())) {
    // it may bring somebody new, and asks itself for what follows: who leaves before it has needs that all the same
    stopWaiting()
    if (isSignedIn())
      stopWaiting = watch(topScreen, () => useRootStore().authState === 'ready' || onAppShow(), {
        once: true,
      })
    return
  }
  if (!isSignedIn()) {
    if (!signInOf('staff').token) return
    // whoever has signed out in the next tab has left records in sight here
    if (!(await renew('staff'))) return toLogin()
  }
  const rights = getAuth()
  await inBackground(rights.then(openHome), getInit(rights))
}

/** Once: a screen that was opened by its address, or a form being filled in, stays. */
async function openHome(): Promise<void> {
  const root = useRootStore()
  // rights that did not come are asked for again in the background
  if (root.authState !== 'ready' || root.initState) return
  if (isWayIn(currentRoute())) return
  if (currentRoute() === ENTRY_ROUTE) await orNothing(toHomePage())
  arrive()
}
