/** One request and its reply. The clients above it decide what a reply means. */
import { appConfig } from '@/config/app'
import { withQuery, type Params } from '@/shell/address'
import { toast } from '@/shell/feedback'
import { phone } from '@/shell/phone'
import { storage } from '@/shell/storage'
import { parseJson, withoutNull } from '@/util/json'
import type { Envelope, HttpReply } from './reply'

export type BodyMethod = 'POST' | 'PUT' | 'DELETE'

/** A GET carries its data in the address, the others as their JSON body. */
export type Asked = ({ method: 'GET'; data?: Params } | { method: BodyMethod; data?: unknown }) & {
  /** Follows the address of the API, and may carry a query. */
  url: string
}

export type OutgoingRequest = Asked & {
  header: Record<string, string>
  /** A timer asks, not the user, who is not told of a failure. */
  quiet?: boolean
}

const TIME_LIMIT = 60_000

/** The request went out, and no answer came: the server may have done what it was asked. */
export class Unanswered extends Error {}

/** The language in which the server words its messages. */
export const language = (): string => storage.text('language') || 'zh-cn'

/** Appends a record's members. Those that are `undefined` stay out, as they do in a JSON body. */
export const withParams = (url: string, params: Params = {}): string =>
  withQuery(url, Object.fromEntries(Object.entries(params).filter(([, value]) => value !== undefined)))

/**
 * The one answer that keeps its `null`s: it is sent back as a whole, and names the fields of lists by members
 * without a value.
 */
const OWN_SETTINGS = '/system/userConfig/getMyConfig'

let isHushed = false

/** What the work asks for at once is not the user's wish: nobody is told of a failure. */
export function quietly<Result>(work: () => Result): Result {
  isHushed = true
  try {
    return work()
  } finally {
    isHushed = false
  }
}

export const isQuiet = (): boolean => isHushed

/** A body that is no JSON stays the text it is: it has no `code`, so that no caller takes it for a success. */
function readBody<T>(text: string, url: string): Envelope<T> {
  try {
    const body = parseJson(text)
    return ((url === OWN_SETTINGS ? body : withoutNull(body)) ?? '') as Envelope<T>
  } catch {
    return text as Envelope<T>
  }
}

/** As `send`, for a caller that deals with a lost connection itself. */
export async function exchange<T>({ url, header, ...asked }: OutgoingRequest): Promise<HttpReply<T>> {
  const isGet = asked.method === 'GET'
  const address = appConfig.BASE_API + (isGet ? withParams(url, asked.data) : url)
  const body = isGet ? undefined : JSON.stringify(asked.data)
  const wasOnline = phone.isOnline
  const limit = new AbortController()
  const timer = setTimeout(() => limit.abort(), TIME_LIMIT)
  try {
    const response = await fetch(address, {
      method: asked.method,
      headers: header,
      body,
      signal: limit.signal,
      // going back in the browser would bring what somebody else was answered
      cache: 'no-store',
    })
    return {
      statusCode: response.status,
      header: Object.fromEntries(response.headers),
      data: readBody(await response.text(), url),
    }
  } catch (cause) {
    throw new (wasOnline ? Unanswered : Error)(url, { cause })
  } finally {
    clearTimeout(timer)
  }
}

/** Resolves with any reply, whatever its status. Without one it tells the user, and rejects. */
export async function send<T>(outgoing: OutgoingRequest): Promise<HttpReply<T>> {
  try {
    return await exchange<T>(outgoing)
  } catch (error) {
    if (!outgoing.quiet) toast('接口请求失败')
    throw error
  }
}
