/** The clients that resolve with the body of a reply, and tell the user themselves when it is a failure. */
import type { Params } from '@/shell/address'
import { toast } from '@/shell/feedback'
import type { Asker } from '@/util/asker'
import { tokenHeader } from '@/util/signIns'
import { throttle } from '@/util/timing'
import { errorText, isLockedOut, type Envelope, type HttpReply } from './reply'
import { sendAsOwner } from './ownSignIn'
import { endSignIn, staffToken, toLockScreen, toLogin } from './session'
import { isQuiet, language, send, withParams, type Asked, type BodyMethod } from './transport'

interface Policy {
  /** Whom the client serves. */
  asker: Asker
  header: (token: string) => Record<string, string>
  /** What a call resolves with, given the reply and the token that was sent. */
  respond: <T>(reply: HttpReply<T>, token: string, quiet: boolean) => Envelope<T>
}

export interface CallOptions {
  /** Query parameters beside the data. */
  params?: Params
  /** A timer asks, not the user, who is not told of a failure. */
  quiet?: boolean
}

function createClient({ asker, header, respond }: Policy) {
  async function ask<T>(asked: Asked, { params, quiet = isQuiet() }: CallOptions = {}): Promise<Envelope<T>> {
    const url = withParams(asked.url, params)
    const ask = (token: string) => send<T>({ ...asked, url, header: header(token), quiet })
    const { reply, token } = await sendAsOwner(asker, ask, isUnauthorized)
    return respond(reply, token, quiet)
  }
  const sender =
    (method: BodyMethod) =>
    <T = unknown>(url: string, data?: unknown, options?: CallOptions) =>
      ask<T>({ method, url, data }, options)
  return {
    get: <T = unknown>(url: string, data?: Params, options?: CallOptions) =>
      ask<T>({ method: 'GET', url, data }, options),
    post: sender('POST'),
    put: sender('PUT'),
    delete: sender('DELETE'),
  }
}

export type RequestClient = ReturnType<typeof createClient>

/** Requests that fail together show one toast. */
const createErrorToast = () =>
  throttle((body: Envelope) => toast(body.msg || errorText(body) || '请稍后再试!'), 1200)

const isUnauthorized = ({ statusCode, data: body }: HttpReply) =>
  statusCode === 401 || Number(body.code) === 401

const showStaffError = createErrorToast()

/** Serves the company's staff. */
export const minRequest = createClient({
  asker: 'staff',
  header: token => ({
    'Accept-Language': language(),
    ...tokenHeader('staff', token),
    loginType: 'app',
    // the server expects the colon
    'Content-Type': 'application/json;charset:utf-8',
  }),
  respond<T>(reply: HttpReply<T>, token: string, quiet: boolean) {
    const body = reply.data
    if (isUnauthorized(reply)) {
      endSignIn(token)
      // neither `code` nor `success`, and no `data`: no caller takes it for an answer
      return { status: 401 }
    }
    // a late answer to another sign-in closes nothing of this one
    if (token !== staffToken()) return body
    if (Number(body.code) === 432) {
      toLogin()
    } else if (body && body.success !== 0) {
      if (isLockedOut(body)) toLockScreen()
      else if (!quiet) showStaffError(body)
    }
    return body
  },
})

const showMemberError = createErrorToast()

/** Serves the company's customers in their portal, whose screens handle an expired sign-in themselves. */
export const memberRequest = createClient({
  asker: 'member',
  header: token => ({
    'Accept-Language': language(),
    ...tokenHeader('member', token),
    loginType: 'app',
    'Content-Type': 'application/json',
  }),
  respond(reply) {
    const body = reply.data
    if (body && body.success !== 0 && !isUnauthorized(reply)) showMemberError(body)
    return body
  },
})

/** Asks for new versions of the app, and passes every reply on as it came. */
export const versionRequest = createClient({
  asker: 'staff',
  header: token => ({ 'Content-Type': 'application/json', Authorization: token }),
  respond: reply => reply.data,
})
