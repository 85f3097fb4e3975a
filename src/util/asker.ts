/**
 * Who asks the server: the company's staff, or its customers in their portal. Both may be signed in at once, and
 * neither sign-in ends or replaces the other.
 */
import { hasInjectionContext, inject } from 'vue'
import { parseAddress, type Query } from '@/shell/address'
import { screenKey } from '@/shell/screen'
import { topScreen, type Screen } from '@/shell/stack'
import { storage, tabStorage } from '@/shell/storage'

export type Asker = 'staff' | 'member'

const tokens: Record<Asker, { key: string; header: string }> = {
  staff: { key: 'mobile_token', header: 'Authorization' },
  member: { key: 'member-mobile-token', header: 'MemberAuthorization' },
}

/** Whose sign-in is stored under a name, if anybody's. */
export const askerOf = (key: string | null): Asker | undefined =>
  (['staff', 'member'] as const).find(asker => tokens[asker].key === key)

/** The company at whose portal the customer's token was got. */
const TOKEN_IDENTITY = 'member-token-identity'

/** A customer may know several companies: who is signed in to one's portal is a stranger in the others'. */
function isOfThisPortal(): boolean {
  const signedInAt = storage.get(TOKEN_IDENTITY)
  return signedInAt === undefined || signedInAt === identity()
}

/** The newest sign-in of the browser: with it the next page starts. */
export const storedToken = (asker: Asker): string =>
  asker === 'staff' || isOfThisPortal() ? storage.text(tokens[asker].key) : ''

export function storeMemberToken(token: string, company: string): void {
  storage.set(TOKEN_IDENTITY, company)
  storage.set(tokens.member.key, token)
  adoptToken('member')
}

export function removeMemberToken(): void {
  if (isOwnStored('member')) storage.remove(TOKEN_IDENTITY)
  dropToken('member')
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
  // the next page starts with it, and with the newest sign-in
  if (isOwnStored('member')) storage.set(MEMBER, id)
}

const stranger = () => `unknown since ${Date.now()}`

/** Somebody has come, and is nobody who was here before until the server has told who it is. */
export const noteStranger = (): void => noteMember(stranger())

/**
 * Whom this page belongs to, once another tab has stored a sign-in of its own, or signed out. Nothing while the stored
 * sign-in is this page's.
 */
const own: Partial<Record<Asker, { token: string; isOut?: boolean }>> = {}

/** A reload changes nobody: what stands in the address is this person's. */
const OWN = 'own_token'

const keepForReload = (asker: Asker, token: string): void =>
  void (asker === 'staff' && tabStorage.set(OWN, token))

/** Phones take pages from memory, and browsers put them to sleep: these hear nothing of what others store meanwhile. */
function recallOwn(): void {
  const token = tabStorage.get<string>(OWN)
  if (token !== undefined && token !== storedToken('staff')) own.staff ??= { token }
}

function keepOwn(asker: Asker, token: string, isOut = false): void {
  own[asker] = { token, isOut }
  keepForReload(asker, isOut ? '' : token)
}

// the browser tells a page only of what others have stored
addEventListener('storage', ({ key, oldValue, newValue }) => {
  // the token that follows takes the place of one that counted elsewhere
  if (key === TOKEN_IDENTITY && oldValue && oldValue !== identity()) own.member ??= { token: '' }
  const asker = askerOf(key)
  if (!asker) return
  const { token, isOut } = own[asker] ?? { token: oldValue ?? '' }
  keepOwn(asker, token, isOut || !newValue)
  // who has signed in there may go on here
  if (asker === 'member') member ??= stranger()
})

/** False while the browser keeps the sign-in of another tab: what it keeps of the person is not of this page's, either. */
export const isOwnStored = (asker: Asker): boolean => own[asker] === undefined

/** The token for which this page shows its screens, also once another tab has signed out. */
export const ownToken = (asker: Asker): string => own[asker]?.token ?? storedToken(asker)

/**
 * With what this page asks and sends: its own sign-in, whoever has signed in elsewhere since. Who signs out in one tab
 * is signed out in all, and who comes afterwards brings nobody back.
 */
export const tokenOf = (asker: Asker): string =>
  storedToken(asker) && !own[asker]?.isOut ? ownToken(asker) : ''

/** The stored sign-in is this page's from now on. */
export function adoptToken(asker: Asker): void {
  delete own[asker]
  keepForReload(asker, storedToken(asker))
}

// an address that was typed or followed starts as the browser does
if (history.state) recallOwn()
keepForReload('staff', ownToken('staff'))
document.addEventListener('visibilitychange', recallOwn)

/** Nobody is signed in here any more. What another tab has stored is not this page's to end. */
export function dropToken(asker: Asker): void {
  if (!isOwnStored(asker)) return keepOwn(asker, '')
  storage.remove(tokens[asker].key)
  keepForReload(asker, '')
}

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
