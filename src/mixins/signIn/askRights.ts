import { send } from '@/common/transport'
import { storage } from '@/shell/storage'
import { orNothing } from '@/util/requests'

/** The kind of client that signs in, where another client has told it. */
export const loginClient = (): string => storage.text('mobile_login_client') || 'Mobile'

/** The rights that a token gives; `null` when it is refused, or the server out of reach. */
export async function askRights(token: string): Promise<string[] | null> {
  if (!token) return null
  const header = {
    Authorization: token,
    'Content-Type': 'application/json',
    loginType: loginClient(),
    equipmentType: 'mobile',
  }
  const reply = await orNothing(send<string[]>({ method: 'GET', url: '/auth/getAuth', header }))
  return reply?.data.code === 200 ? (reply.data.data ?? []) : null
}
