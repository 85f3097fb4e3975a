/**
 * What the server answers. Some functions resolve with the whole reply, others with its body: two types, so
 * that taking one for the other does not compile.
 */

/** The body. Which of `code` 200 and `success` 0 tells that a call worked depends on the endpoint. */
export interface Envelope<T = unknown> {
  /** 200 on success. Absent where nothing usable came back. */
  code?: number
  /** 0 on success. */
  success?: number
  /** For the user. */
  msg?: string
  message?: string
  data?: T
  /** Some failures are told apart by this one in place of `code`. */
  status?: number
  statusCode?: never
}

/** How most calls tell that they worked; some name no `success`. */
export const hasWorked = ({ code, success }: Envelope): boolean => code === 200 && !success

/** How the calls answer that tell by `success` alone whether they worked. */
export const bySuccess = ({ success }: Envelope): boolean => success === 0

/** The company's server itself has answered, if only with a refusal: what stands before it answers in JSON, too. */
export const isAnswer = (reply: Envelope): boolean => hasWorked(reply) || reply.success !== undefined

/** Some servers tell the failure apart from the code. */
export const errorCode = ({ status, code }: Envelope): number =>
  Number(status && status !== 200 ? status : code)

/** Working hours keep the user out for now. */
export const isLockedOut = (reply: Envelope): boolean => errorCode(reply) === 530

/** It tells of whoever asks, not of what was asked for: the sign-in has ended, or working hours keep the user out. */
export const isKeptOut = (reply: Envelope): boolean => errorCode(reply) === 401 || isLockedOut(reply)

const errorTexts: Partial<Record<number, string>> = {
  403: '无权限访问',
  404: '网络异常',
  500: '服务器错误',
}

/** What a refusal means that has no words of its own, where its code tells. */
export const errorText = (body: Envelope): string | undefined => errorTexts[errorCode(body)]

/** The server refused, in words for the user. */
export class Refused extends Error {}

export interface HttpReply<T = unknown> {
  statusCode: number
  header: Record<string, string>
  data: Envelope<T>
}

/** For whoever takes what either kind of function answers. */
export type Reply<Data = unknown> = HttpReply<Data> | Envelope<Data>

export const bodyOf = <Data>(reply: Reply<Data>): Envelope<Data> =>
  reply.statusCode === undefined ? reply : reply.data

/** For whoever goes on without what the server refuses: no answer at all is a failure. */
export function answerOf<Data>(reply: Reply<Data>): Envelope<Data> {
  const body = bodyOf(reply)
  if (!isAnswer(body)) throw new Refused(body.msg)
  return body
}

/** The `data` of a paged reply. */
export interface PageResult<Row = unknown> {
  /** May be missing where there are none. */
  records?: Row[]
  /** Rows on all pages. */
  total: number
  pages: number
  current?: number
  /** Where the next page begins, for lists that tell it; there is one for as long as more follows. */
  countId?: string | null
}

/** Whose records a list shows. */
export interface DataScope {
  typeDataPermission?: string
  dataPermission?: string
  dataPermissions?: string
}

/** What a paged list is asked for; the other members are its filters. */
export interface ListQuery {
  /** From 1. */
  current?: number
  size?: number
  permission?: DataScope
  [filter: string]: unknown
}
