/** Whose a token is. The next tab of the browser may have stored another person's, or another company's. */
import { coreApi } from '@/api/core'
import type { UserInfo } from '@/api/types'
import { storage } from '@/shell/storage'
import { ownMember, tokenOf, type Asker } from '@/util/asker'
import { orNothing } from '@/util/requests'

type Owner = Partial<Pick<UserInfo, 'id' | 'companyId'>>

const owners = new Map<string, string>()

export function noteOwner(token: string, { id, companyId }: Owner): void {
  owners.set(token, `${companyId}/${id}`)
}

/** Of a customer the phone keeps no more than the id. */
export const noteCustomer = (token: string, { id }: Owner): void => void owners.set(token, `customer/${id}`)

/** The person's ids of company and user, as far as they are known. */
export const knownOwner = (token: string): string | undefined => owners.get(token)

// who was signed in when the app was closed is known, even if the server has ended that sign-in since
const stored = storage.get<Owner>('userInfo')
if (stored?.id) noteOwner(tokenOf('staff'), stored)
if (ownMember()) noteCustomer(tokenOf('member'), { id: ownMember() })

const note = { staff: noteOwner, member: noteCustomer }

const askWho = {
  staff: () => coreApi.getpersonal(),
  // the app starts without the portal's calls
  member: async () => (await import('@/api/member')).memberApi.getUserInfo<Owner>(),
}

async function ownerOf(asker: Asker, token: string): Promise<string | undefined> {
  if (!owners.has(token)) {
    const reply = await orNothing(askWho[asker]())
    if (reply?.code === 200 && reply.data && tokenOf(asker) === token) note[asker](token, reply.data)
  }
  return owners.get(token)
}

/** Whether whoever is signed in now is who held the earlier token; `undefined` while nobody can tell. */
export async function isSamePerson(asker: Asker, earlier: string): Promise<boolean | undefined> {
  const token = tokenOf(asker)
  if (token === earlier) return true
  const [owner, before] = [await ownerOf(asker, token), owners.get(earlier)]
  return owner && before ? owner === before : undefined
}
