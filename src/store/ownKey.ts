/** Colleagues and customers may share a phone: what it keeps of somebody's words is found by nobody else. */
import { isSignedIn } from '@/common/session'
import { knownOwner } from '@/common/tokenOwner'
import { isMember, ownMember, ownToken } from '@/util/asker'
import { orNothing } from '@/util/requests'
import { useRootStore } from './root'

function owner(): string {
  if (isMember()) return `member/${ownMember()}`
  const { companyId, id } = useRootStore().userInfo
  // after a restart the server may not have told yet
  return (!id && knownOwner(ownToken('staff'))) || `${companyId}/${id}`
}

/** Asks who is signed in, unless that is known. False when nobody can tell. */
export async function isOwnerKnown(): Promise<boolean> {
  const root = useRootStore()
  const isKnown = () => isMember() || Boolean(root.userInfo.id || knownOwner(ownToken('staff')))
  if (!isKnown() && isSignedIn()) await orNothing(root.getPersonal())
  return isKnown()
}

/** The name under which it stands for whoever is signed in, and only in the company where it was written. */
export const ownKey = (name: string): string => `${name}@${owner()}`
