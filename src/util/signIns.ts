/**
 * Who is signed in on this page: one of the company's staff, and a customer in their portal. Neither ends or replaces
 * the other.
 *
 * - A page keeps its own sign-in, whoever signs in in the next tab: over a reload, too, and while it was put away
 * - The browser keeps the newest: with it the next page starts
 * - Who signs out in one tab is signed out in all
 */
import { storage, tabStorage } from '@/shell/storage'
import { identity, type Asker } from './asker'

export interface Person {
  id?: string
  companyId?: string
}

/** Somebody may work for several companies, and is another one in each. Of a customer the phone keeps the id alone. */
export const personId = (asker: Asker, { companyId, id }: Person): string =>
  asker === 'staff' ? `${companyId}/${id}` : `${id}`

/** Stands for whom the server has not named yet: nobody that was here before, and nobody that comes later. */
export const stranger = (): string => `unknown since ${Date.now()}`

export interface SignIn {
  /** Empty where nobody has signed in, or who was here has signed out. */
  token: string
  /** By what the app knows them. Nothing until the server has told. */
  person?: string
  /** The company at whose portal it counts. */
  company?: string
  /** When somebody had last signed out in this browser, as it began. It ends with the next time. */
  signedOut?: number
  /** The server knows it no more. Its person may go on with a newer one. */
  hasExpired?: boolean
}

const names = {
  staff: { token: 'mobile_token', header: 'Authorization' },
  member: { token: 'member-mobile-token', header: 'MemberAuthorization' },
}

const lastSignOut = (asker: Asker) => storage.get<number>(`${asker}-signed-out`)

/** The newest of the browser. Other pages of the server may have stored it. */
export const newestToken = (asker: Asker): string => storage.text(names[asker].token)

/** What the app knows of the newest sign-in that it has stored itself. */
const newestKnown = (asker: Asker) => storage.get<SignIn>(`${asker}-sign-in`)

/** Before it knew that much, the app kept only the company, and at first not even that. */
const formerCompany = () =>
  storage.get<string>('member-token-identity') ?? storage.get<string>('member-identity')

function newest(asker: Asker): SignIn {
  const token = newestToken(asker)
  const known = newestKnown(asker)
  const former = asker === 'member' ? { company: formerCompany() } : {}
  return { ...(known?.token === token ? known : former), token, signedOut: lastSignOut(asker) }
}

/**
 * What the browser brings back goes on, unless somebody has signed out since. An address that was typed or followed
 * starts as the next page does.
 */
function atStart(asker: Asker): SignIn {
  const own = history.state ? tabStorage.get<SignIn>(`${asker}-sign-in`) : undefined
  // a login that comes back must not end the sign-in of the next tab
  const goesOn = own && (!own.token || own.signedOut === lastSignOut(asker))
  return goesOn ? own : newest(asker)
}

const present = { staff: atStart('staff'), member: atStart('member') }

/** False once the next tab has signed in: what the browser keeps for the next page is of somebody else then. */
export const isNewest = (asker: Asker): boolean => present[asker].token === newestToken(asker)

function keep(asker: Asker, own: SignIn): void {
  present[asker] = own
  tabStorage.set(`${asker}-sign-in`, own)
  if (own.token && isNewest(asker)) storage.set(`${asker}-sign-in`, own)
}
keep('staff', present.staff)
keep('member', present.member)

/** Whoever is signed in here, or was last. It is another one as soon as somebody else signs in. */
export const signInOf = (asker: Asker): Readonly<SignIn> => present[asker]

function hasEnded(asker: Asker): boolean {
  const { signedOut, hasExpired } = present[asker]
  if (hasExpired || signedOut !== lastSignOut(asker)) return true
  // other pages of the server sign out by taking it away; where the server has ended the newest, older ones go on
  return !newestToken(asker) && !newestKnown(asker)?.hasExpired
}

/** With what this page asks and sends. Empty while nobody is signed in. */
export function tokenOf(asker: Asker): string {
  const { token, company } = present[asker]
  return hasEnded(asker) || (company && company !== identity()) ? '' : token
}

/** The header in which a token travels, and in no other way. */
export const tokenHeader = (asker: Asker, token = tokenOf(asker)): Record<string, string> => ({
  [names[asker].header]: token,
})

/** Whether nobody else has come since, nor signed out. Who has signed in anew is still here. */
export function isStillHere(asker: Asker, then: Readonly<SignIn>): boolean {
  const { token, person } = present[asker]
  return present[asker] === then || Boolean(token && person && person === then.person)
}

/** Somebody signs in on this page. */
export function signIn(asker: Asker, token: string, known: Pick<SignIn, 'person' | 'company'> = {}): void {
  storage.set(names[asker].token, token)
  keep(asker, { ...known, token, signedOut: lastSignOut(asker) })
}

/** This page goes on with the newest sign-in of the browser, if there is one, and it counts at this company's portal. */
export function takeNewest(asker: Asker): void {
  if (isNewest(asker)) return
  const next = newest(asker)
  if (next.token && (!next.company || next.company === identity())) keep(asker, next)
}

/** Who was here has signed in again. */
export const renewSignIn = (asker: Asker, token: string): void =>
  keep(asker, Object.assign(present[asker], { token, signedOut: lastSignOut(asker), hasExpired: false }))

export const notePerson = (asker: Asker, person?: string): void =>
  keep(asker, Object.assign(present[asker], { person }))

/** The server has ended this page's own. A newer one of the next tab stays. */
export function noteExpired(asker: Asker): void {
  keep(asker, Object.assign(present[asker], { hasExpired: true }))
  if (isNewest(asker)) storage.remove(names[asker].token)
}

/** Whoever is signed in here signs out, in all tabs. */
export function signOut(asker: Asker): void {
  // whoever comes next finds nothing of somebody whom the server has never named
  const { token, person = token ? stranger() : undefined } = present[asker]
  if (token && !hasEnded(asker)) {
    storage.set(`${asker}-signed-out`, Date.now())
    storage.remove(names[asker].token)
    // the token stands there, too
    storage.remove(`${asker}-sign-in`)
  }
  keep(asker, { token: '', person, signedOut: lastSignOut(asker) })
}
