/** From the start of the app to the first screen that the user's rights allow. */
import { nextTick } from 'vue'
import { staffToken, toLogin } from '@/common/session'
import { ENTRY_ROUTE, type Address } from '@/config/screens'
import { whenIdle } from '@/shell/idle'
import { currentRoute } from '@/shell/stack'
import { useRootStore } from '@/store/root'
import { useSetupStore } from '@/store/setup'
import { useSocketStore } from '@/store/socket'
import { switchTab } from '@/util/navigate'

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
 * Loads what a signed-in user needs beyond the rights, all of it side by side, and connects to the server's
 * events when that has come.
 */
export async function getInit(rights: Promise<unknown> = Promise.resolve()): Promise<void> {
  const token = staffToken()
  if (!token) return
  const root = useRootStore()
  const setup = useSetupStore()
  const others = inBackground(
    root.getMyDataPermission(),
    root.getAllUserList(),
    root.createPing(),
    rights.then(() => setup.getCrmConfig()),
  )
  await Promise.all([root.getPersonal(), setup.getMyConfig()])
  await others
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

/** Once: a screen that was opened by its address, or a form being filled in, stays. */
function openHome(): void {
  const root = useRootStore()
  if (root.initState) return
  root.initState = true
  if (currentRoute() === ENTRY_ROUTE) void inBackground(toHomePage())
}
