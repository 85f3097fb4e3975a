import { showToast } from '@/shell/feedback'
import type { HttpReply } from './reply'
import { forgetSignIn, staffToken, toLogin } from './session'
import { language, send, type Method } from './transport'

export interface RequestOptions {
  /** The call needs a signed-in user, and carries the standard headers in place of `header`. */
  vertify?: boolean
  url: string
  data?: unknown
  method?: Method
  header?: Record<string, string>
  contentType?: string
  /** A timer asks, not the user, who is not told of a failure. */
  quiet?: boolean
}

const LOGIN_DELAY = 1500

/** Resolves with the whole reply, and leaves it to the caller to tell the user of a failure in it. */
export async function request<T = unknown>({
  vertify = true,
  url,
  data = {},
  method = 'GET',
  header = {},
  contentType = 'application/json',
  quiet = false,
}: RequestOptions): Promise<HttpReply<T>> {
  const token = staffToken()
  if (vertify && !token) {
    toLogin()
    throw new Error('Nobody is signed in')
  }
  const standardHeader = {
    'Accept-Language': language(),
    'Login-Client': 'App',
    Authorization: token,
    'Content-Type': contentType,
  }
  // the scope of a list travels in its address
  if (typeof data === 'object' && data) delete (data as { permission?: unknown }).permission

  const reply = await send<T>({ method, url, data, header: vertify ? standardHeader : header, quiet })
  const { code, message } = reply.data
  if (code === 401 && forgetSignIn(token)) {
    showToast(message || '登录过期，请重新登录')
    toLogin(LOGIN_DELAY)
  }
  return reply
}
