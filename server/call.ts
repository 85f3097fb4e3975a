/** What a handler is given. It answers with the data of the reply, or throws a `Refusal`. */
import type { Company, Person, User } from './company.ts'
import type { World } from './world.ts'

export type Fields = Record<string, unknown>

export interface Call {
  world: World
  /** Named pieces of the path. */
  path: Record<string, string>
  /** Of the address, where a GET carries its data. */
  query: Record<string, string>
  /** What was sent: a record as a rule, but some calls send a list or a bare id. */
  body: unknown
  /** The body's members, when it is a record. */
  fields: Fields
  token: string
  /** Of the customers' portal, which has a sign-in of its own. */
  memberToken: string
  /** Whose token it is: a user's id or, until a company is chosen, a phone number. */
  holder: string
  /** The piece of a file that is wanted: `bytes=0-1023`. */
  range: string
  /** The request as it came, for uploads. */
  form: () => Promise<FormData>
}

/** From somebody of the staff, or from a customer. */
export interface PersonCall extends Call {
  me: Person
  company: Company
}

export interface StaffCall extends PersonCall {
  me: User
}

/** `GET /auth/ping` → its handler. Of two that match, the first is taken. */
export type Routes<C extends Call = StaffCall> = Record<string, (call: C) => unknown>

export const textOf = (value: unknown): string =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : ''
