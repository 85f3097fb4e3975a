/**
 * Who asks the server: the company's staff, or its customers in their portal. Both may be signed in at once, and
 * neither sign-in ends or replaces the other.
 */
import { hasInjectionContext, inject } from 'vue'
import { parseAddress, type Query } from '@/shell/address'
import { screenKey } from '@/shell/screen'
import { topScreen, type Screen } from '@/shell/stack'
import { storage } from '@/shell/storage'

export type Asker = 'staff' | 'member'

const tokens: Record<Asker, { key: string; header: string }> = {
  staff: { key: 'mobile_token', header: 'Authorization' },
  member: { key: 'member-mobile-token', header: 'MemberAuthorization' },
}

/** The company at whose portal the customer's token was got. */
const TOKEN_IDENTITY = 'member-token-identity'

/** A customer may know several companies: who is signed in to one's portal is a stranger in the others'. */
function isOfThisPortal(): boolean {
  const signedInAt = storage.get(TOKEN_IDENTITY)
  return signedInAt === undefined || signedInAt === identity()
}

export const tokenOf = (asker: Asker): string =>
  asker === 'staff' || isOfThisPortal() ? storage.text(tokens[asker].key) : ''

export function storeMemberToken(token: string, company: string): void {
  storage.set(TOKEN_IDENTITY, company)
  storage.set(tokens.member.key, token)
  adoptToken('member')
}

export function removeMemberToken(): void {
  storage.remove(tokens.member.key)
  storage.remove(TOKEN_IDENTITY)
  adoptToken('member')
}

const MEMBER = 'memberId'
let member = storage.get<string>(MEMBER)

/**
 * The customer for whom this page shows the portal, whoever signs in or out in the next tab: also while a login is
 * open, and until that customer signs out. Nothing where nobody has been.
 */
export const ownMember = (): string | undefined => member

export function noteMember(id?: string): void {
  member = id
  storage.set(MEMBER, id)
}

const stranger = () => `unknown since ${Date.now()}`

/** Somebody has come, and is nobody who was here before until the server has told who it is. */
export const noteStranger = (): void => noteMember(stranger())

/** What another tab of the browser has stored in place of this page's own tokens. */
const elsewhere: Partial<Record<Asker, { token: string; own: string }>> = {}

// the browser tells a page only of what others have stored
addEventListener('storage', ({ key, oldValue, newValue }) => {
  for (const asker of ['staff', 'member'] as const) {
    if (tokens[asker].key !== key) continue
    const before = oldValue ?? ''
    const known = elsewhere[asker]
    elsewhere[asker] = { token: newValue ?? '', own: known?.token === before ? known.own : before }
    // who has signed in there may go on here
    if (asker === 'member') member ??= stranger()
  }
})

/** The token for which this page shows its screens: the stored one, unless that came from another tab. */
export function ownToken(asker: Asker): string {
  const token = tokenOf(asker)
  const other = elsewhere[asker]
  return other?.token === token ? other.own : token
}

/** This page goes on with the sign-in that another tab has stored. */
export const adoptToken = (asker: Asker): void => void delete elsewhere[asker]

/** The header in which a token travels, and in no other way. */
export const tokenHeader = (asker: Asker, token = tokenOf(asker)): Record<string, string> => ({
  [tokens[asker].header]: token,
})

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
  const before = storage.text('member-identity')
  if (given === before) return
  // earlier versions of the app did not keep it with the token
  if (before && storage.text(tokens.member.key) && !storage.get(TOKEN_IDENTITY))
    storage.set(TOKEN_IDENTITY, before)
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
