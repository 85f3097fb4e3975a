import { toast } from '@/shell/feedback'
import { isMember } from '@/util/asker'
import { isRecord } from '@/util/data'
import type { HttpReply } from './reply'
import { renew, sendAsOwner } from './ownSignIn'
import { forgetSignIn, staffToken, toLogin } from './session'
import { isQuiet, language, send, type Asked } from './transport'

export type RequestOptions = Asked & {
  /** The call needs a signed-in user, and carries the standard headers in place of `header`; else anybody may ask. */
  vertify?: boolean
  header?: Record<string, string>
  contentType?: string
  /** A timer asks, not the user, who is not told of a failure. */
  quiet?: boolean
}

const LOGIN_DELAY = 1500

/** The scope of a list travels in its address. */
function withoutScope(data: unknown = {}): unknown {
  if (!isRecord(data)) return data
  const { permission: _permission, ...others } = data
  return others
}

/** Resolves with the whole reply, and leaves it to the caller to tell the user of a failure in it. */
export async function request<T = unknown>({
  vertify = true,
  header = {},
  contentType = 'application/json',
  quiet = isQuiet(),
  ...asked
}: RequestOptions): Promise<HttpReply<T>> {
  if (vertify && !staffToken() && !(await renew('staff'))) {
    toLogin()
    throw new Error('Nobody is signed in')
  }
  const standardHeader = (token: string) => ({
    'Accept-Language': language(),
    'Login-Client': 'App',
    Authorization: token,
    'Content-Type': contentType,
  })
  const ask = (token: string) =>
    send<T>({
      ...(asked.method === 'GET' ? asked : { ...asked, data: withoutScope(asked.data) }),
      header: vertify ? standardHeader(token) : header,
      quiet,
    })
  const { reply, token } = await sendAsOwner('staff', ask, ({ data }) => vertify && data.code === 401)
  const { code, message } = reply.data
  // of several refusals the first has told it
  const wasSignedIn = Boolean(staffToken())
  if (vertify && code === 401 && forgetSignIn(token)) {
    if (wasSignedIn && !isMember()) toast(message || '登录过期，请重新登录')
    toLogin(LOGIN_DELAY)
  }
  return reply
}
