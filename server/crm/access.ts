/** What a user may do with a record. Everybody may read it, follow it, and put something new under it. */
import { textOf, type PersonCall, type StaffCall } from '../call.ts'
import { Refusal } from '../reply.ts'
import { usersOf } from '../staff/index.ts'
import type { Row } from './store.ts'

/** Whoever sees the records of its owner, and, as long as it has none, everybody of the staff. */
export function mayChange({ company, me }: PersonCall, { columns }: Row): boolean {
  const user = company.users.find(({ id }) => id === me.id)
  if (!user) return false
  const owner = textOf(columns.userId)
  return !owner || usersOf({ company, me: user }).has(owner)
}

/** A record that the caller wants to change, if that is allowed. */
export function findToChange(call: StaffCall, id: unknown): Row {
  const row = call.company.store.find(id)
  requireChange(call, row)
  return row
}

export function requireChange(call: StaffCall, row: Row): void {
  if (!mayChange(call, row)) throw new Refusal(500, `无权操作他人负责的${row.table.label}`)
}
