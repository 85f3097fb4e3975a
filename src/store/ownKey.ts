/** Colleagues and customers may share a phone: what it keeps of somebody's words is found by nobody else. */
import { isSignedIn } from '@/common/session'
import { isMember } from '@/util/asker'
import { orNothing } from '@/util/requests'
import { signInOf, stranger } from '@/util/signIns'
import { useRootStore } from './root'

const isKnown = () => isMember() || signInOf('staff').person !== undefined

/** Asks who is signed in, unless that is known. False when nobody can tell. */
export async function isOwnerKnown(): Promise<boolean> {
  if (!isKnown() && isSignedIn()) await orNothing(useRootStore().getPersonal())
  return isKnown()
}

const nobody = stranger()

/**
 * The name under which it stands for whoever is signed in, and only in the company where it was written. While nobody
 * can tell who that is, nothing is found there, later neither: what must not get lost waits for `isOwnerKnown`.
 */
export const ownKey = (name: string): string =>
  isMember()
    ? `${name}@member/${signInOf('member').person ?? nobody}`
    : `${name}@${signInOf('staff').person ?? nobody}`
