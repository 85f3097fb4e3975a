/** Colleagues and customers may share a phone: what it keeps of somebody's words is found by nobody else. */
import type { UserInfo } from '@/api/types'
import { storage } from '@/shell/storage'
import { isMember, ownMember } from '@/util/asker'
import { useRootStore } from './root'

function owner(): string {
  if (isMember()) return `member/${ownMember()}`
  const { userInfo } = useRootStore()
  // the server has not told yet after a restart
  const { companyId, id } = userInfo.id ? userInfo : (storage.get<Partial<UserInfo>>('userInfo') ?? {})
  return `${companyId}/${id}`
}

/** The name under which it stands for whoever is signed in, and only in the company where it was written. */
export const ownKey = (name: string): string => `${name}@${owner()}`
