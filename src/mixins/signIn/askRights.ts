import { personOf } from '@/common/ownSignIn'
import { isLockedOut } from '@/common/reply'
import { staffToken } from '@/common/session'
import { exchange } from '@/common/transport'
import { storage } from '@/shell/storage'
import { ownerHere, patientPersonOf } from '@/store/signIn'
import { newestToken } from '@/util/signIns'

/** The kind of client that signs in, where another client has told it. */
export const loginClient = (): string => storage.text('mobile_login_client') || 'Mobile'

/** A sign-in that the server has confirmed. */
export interface Confirmed {
  token: string
  /** Working hours may keep its owner out for now. Who that is nobody tells then. */
  rights: string[] | 'locked'
  person?: string
}

/** What a token is good for; `null` when nobody knows it. Rejects while the server can't tell. */
export async function askRights(token: string): Promise<Confirmed | null> {
  if (!token) return null
  const header = {
    Authorization: token,
    'Content-Type': 'application/json',
    loginType: loginClient(),
    equipmentType: 'mobile',
  }
  const { statusCode, data: body } = await exchange<string[]>({ method: 'GET', url: '/auth/getAuth', header })
  const isLocked = isLockedOut(body)
  if (!isLocked && statusCode >= 500) throw new Error(`HTTP ${statusCode}`)
  if (!isLocked && body.code !== 200) return null
  // what is open here may be theirs
  const isPersonNeeded = !isLocked && !['', token].includes(ownerHere())
  const person = await (isPersonNeeded ? patientPersonOf(token) : personOf('staff', token))
  return { token, rights: isLocked ? 'locked' : (body.data ?? []), person }
}

/**
 * For a link that brings nobody: whoever is signed in here goes on. Once that has ended, the newest sign-in of the browser
 * does, unless what is open here is somebody else's.
 */
export async function askOwnRights(): Promise<Confirmed | null> {
  const token = staffToken()
  const own = await askRights(token)
  const newest = newestToken('staff')
  if (own || token === newest) return own
  const next = await askRights(newest)
  return next && ['', next.person].includes(ownerHere()) ? next : null
}
