/** Who asks the server: the company's staff, or its customers in their portal. */
import { hasInjectionContext, inject } from 'vue'
import { PORTAL_ROUTE } from '@/config/screens'
import { parseAddress, type Query } from '@/shell/address'
import { screenKey } from '@/shell/screen'
import { topScreen, type Screen } from '@/shell/stack'
import { storage } from '@/shell/storage'

export type Asker = 'staff' | 'member'

/** A screen that both use is told in its query for whom it was opened. */
const userOf = ({ route, query }: Pick<Screen, 'route' | 'query'>): Asker =>
  route.startsWith('member/') || query.isMember === 'true' ? 'member' : 'staff'

/** Whoever uses the screen on which the component stands. What stands on none serves the staff. */
export function useAsker(): Asker {
  const screen = hasInjectionContext() ? inject(screenKey, undefined) : undefined
  return screen ? userOf(screen) : 'staff'
}

/** Whether the screen in use belongs to the portal: where the user may be sent follows from it, not who asks. */
export const isMember = (): boolean => topScreen.value !== undefined && userOf(topScreen.value) === 'member'

/** The company whose portal is open. The next tab of the browser may show another's. */
export const identity = (): string =>
  (isMember() && topScreen.value?.query.identity) || storage.text('member-identity')

/** Screens that open without one belong to the last company whose portal was opened. */
export function keepIdentity(given: string): void {
  if (given === storage.text('member-identity')) return
  storage.set('member-identity', given)
  // the brand of the company before
  storage.remove('documentTitle')
}

/** The address of a portal's screen says whose it is: it may be copied, and opened on another phone. */
export function withIdentity(route: string, query: Query): Query {
  if (userOf({ route, query }) === 'staff') return query
  if (query.identity) keepIdentity(query.identity)
  return identity() ? { ...query, identity: query.identity || identity() } : query
}

/** Whether an address leads to another company's portal than the one that was opened last. */
export function leadsToOtherPortal(address: string): boolean {
  const asked = parseAddress(address)
  const { identity: given } = asked.query
  return userOf(asked) === 'member' && Boolean(given && identity()) && given !== identity()
}

/** The portal's home takes the ticket that it leads to as it opens: one that is open already would not. */
export function leadsToTicket(address: string): boolean {
  const { route, query } = parseAddress(address)
  return route === PORTAL_ROUTE && Boolean(query.id)
}
