/** From the start of the app to the first screen that the user's rights allow. */
import { nextTick } from 'vue'
import { staffToken, toLogin } from '@/common/session'
import { ENTRY_ROUTE, type Address } from '@/config/screens'
import { openWaitingNotice } from '@/mixins/phone/push'
import { whenIdle } from '@/shell/idle'
import { currentRoute } from '@/shell/stack'
import { useRootStore } from '@/store/root'
import { useSetupStore } from '@/store/setup'
import { useSocketStore } from '@/store/socket'
import { switchTab } from '@/util/navigate'
import { orNothing } from '@/util/requests'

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
  if (!Object.keys(useRootStore().vAuth).length) await getAuth()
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

/**
 * Loads what a signed-in user needs beyond the rights, all of it side by side, and connects to the server's
 * events once it is known who that is, and whether there is use for them.
 */
export async function getInit(rights: Promise<unknown> = Promise.resolve()): Promise<void> {
  const token = staffToken()
  if (!token) return
  const root = useRootStore()
  const setup = useSetupStore()
  void inBackground(
    root.getMyDataPermission(),
    root.getAllUserList(),
    root.createPing(),
    rights.then(() => setup.getCrmConfig()),
  )
  await Promise.all([root.getPersonal(), setup.getMyConfig()])
  // the first figures go before it
  await whenIdle()
  if (staffToken() !== token) return
  const socket = useSocketStore()
  void inBackground(socket.SERVER_ON())
  socket.radioBroadcast({ type: 'user', data: { token } })
}

/** The user sees the failures that matter as toasts; the next return to the app tries again. */
const inBackground = (...work: Promise<unknown>[]) => Promise.allSettled(work)

/** Runs each time the app comes to the foreground. */
export async function onAppShow(): Promise<void> {
  if (!staffToken()) return
  const rights = getAuth()
  try {
    await Promise.all([rights.then(openHome), getInit(rights)])
  } catch (error) {
    console.warn('Start-up was cut short:', error)
  }
}

/** The screens that bring a user in know where the way goes on. */
const waysIn = ['pages/login/', 'pages/thirdIndex/', 'pages/workWxCallback/']

/** Once: a screen that was opened by its address, or a form being filled in, stays. */
async function openHome(): Promise<void> {
  const root = useRootStore()
  if (root.initState || waysIn.some(way => currentRoute().startsWith(way))) return
  if (currentRoute() === ENTRY_ROUTE) await orNothing(toHomePage())
  arrive()
}
