import { isLockedOut } from '@/common/reply'
import { exchange } from '@/common/transport'
import { storage } from '@/shell/storage'

/** The kind of client that signs in, where another client has told it. */
export const loginClient = (): string => storage.text('mobile_login_client') || 'Mobile'

/**
 * The rights that a token gives; `null` when nobody knows it. Working hours may keep its owner out for now. Rejects
 * while the server can't tell.
 */
export async function askRights(token: string): Promise<string[] | 'locked' | null> {
  if (!token) return null
  const header = {
    Authorization: token,
    'Content-Type': 'application/json',
    loginType: loginClient(),
    equipmentType: 'mobile',
  }
  const { statusCode, data: body } = await exchange<string[]>({ method: 'GET', url: '/auth/getAuth', header })
  if (isLockedOut(body)) return 'locked'
  if (statusCode >= 500) throw new Error(`HTTP ${statusCode}`)
  return body.code === 200 ? (body.data ?? []) : null
}
