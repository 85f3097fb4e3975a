/** Whose a token is. The next tab of the browser may have stored another person's, or another company's. */
import { storage } from '@/shell/storage'
import { ownMember, storedToken, tokenHeader, tokenOf, type Asker } from '@/util/asker'
import { orNothing } from '@/util/requests'
import { exchange } from './transport'

/** As far as it matters here. Of a customer the phone keeps no more than the id. */
interface Owner {
  id?: string
  companyId?: string
}

const owners = new Map<string, string>()

export function noteOwner(token: string, { id, companyId }: Owner): void {
  owners.set(token, `${companyId}/${id}`)
}

export const noteCustomer = (token: string, { id }: Owner): void => void owners.set(token, `customer/${id}`)

/** The person's ids of company and user, as far as they are known. */
export const knownOwner = (token: string): string | undefined => owners.get(token)

// who was signed in when the app was closed is known, even if the server has ended that sign-in since
const stored = storage.get<Owner>('userInfo')
if (stored?.id) noteOwner(storedToken('staff'), stored)
if (ownMember()) noteCustomer(storedToken('member'), { id: ownMember() })

const questions = {
  staff: { url: '/system/user/getMyInfo', note: noteOwner },
  member: { url: '/system/member/user/getMyInfo', note: noteCustomer },
}

/** Nothing while nobody can tell. */
export async function ownerOf(asker: Asker, token: string): Promise<string | undefined> {
  if (token && !owners.has(token)) {
    const { url, note } = questions[asker]
    const header = { ...tokenHeader(asker, token), loginType: 'app', 'Content-Type': 'application/json' }
    const reply = await orNothing(exchange<Owner>({ method: 'GET', url, header }))
    if (reply?.data.code === 200 && reply.data.data) note(token, reply.data.data)
  }
  return owners.get(token)
}

/** Whether `token` is of who held the earlier one; `undefined` while nobody can tell. */
export async function isSamePerson(
  asker: Asker,
  earlier: string,
  token = tokenOf(asker),
): Promise<boolean | undefined> {
  if (token === earlier) return true
  const [owner, before] = [await ownerOf(asker, token), owners.get(earlier)]
  return owner && before ? owner === before : undefined
}
