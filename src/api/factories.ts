/**
 * What endpoint functions are made with. A function that goes through `request` resolves with the whole reply
 * (`HttpReply`), one that goes through a client with its body (`Envelope`).
 *
 * A row may say what `data` holds, `getpersonal: getInst<UserInfo>('/…')`, and so may a caller,
 * `getMyCompany<Company[]>()`.
 */
import { minRequest, type CallOptions, type RequestClient } from '@/common/clients'
import type { Envelope, HttpReply, ListQuery, PageResult } from '@/common/reply'
import { request } from '@/common/request'
import { withParams, type BodyMethod } from '@/common/transport'
import { paramsOf, withQuery, type Params } from '@/shell/address'

export type Id = string | number

type Quiet = Pick<CallOptions, 'quiet'>

/** A caller may say more of what `data` holds than the row does, but nothing else. */
export type ReplyCall<Args extends unknown[], Data = unknown> = <T extends Data = Data>(
  ...args: Args
) => Promise<HttpReply<T>>
export type BodyCall<Args extends unknown[], Data = unknown> = <T extends Data = Data>(
  ...args: Args
) => Promise<Envelope<T>>

/** An id as it stands in a path; a list of them is joined by commas. */
export const inPath = (ids: Id | readonly Id[]): string =>
  encodeURIComponent(String(ids ?? '')).replaceAll('%2C', ',')

/** `/crm/customer/page?current&size` with the record's values for these names, empty where it has none. */
export function fill(address: string, record: object): string {
  const [path = '', names] = address.split('?')
  const values = paramsOf(record)
  return withQuery(path, Object.fromEntries((names?.split('&') ?? []).map(name => [name, values[name]])))
}

// Through `request`

const sender =
  (method: BodyMethod) =>
  <Data = unknown>(address: string, options?: Quiet): ReplyCall<[data?: unknown], Data> =>
  data =>
    request({ ...options, method, url: fill(address, Object(data)), data })

export const get =
  <Data = unknown>(url: string, options?: Quiet): ReplyCall<[params?: Params], Data> =>
  data =>
    request({ ...options, method: 'GET', url, data })
export const post = sender('POST')
export const put = sender('PUT')
export const remove = sender('DELETE')

/** For whoever has a link, signed in or not. */
export const postAsGuest =
  <Data = unknown>(url: string): ReplyCall<[data: object], Data> =>
  data =>
    request({ vertify: false, method: 'POST', url, data, header: { 'Content-Type': 'application/json' } })

export const page = <Data = PageResult>(path: string) => post<Data>(`${path}?current&size`)

/** Reads one record, by the `id` of the argument. */
export const detail =
  <Data = unknown>(path: string): ReplyCall<[record: { id: Id }, options?: Quiet], Data> =>
  ({ id }, options) =>
    request({ ...options, method: 'GET', url: `${path}/${inPath(id)}` })

/** Reads one record, by its bare id. */
export const detailById =
  <Data = unknown>(path: string): ReplyCall<[id: Id], Data> =>
  id =>
    request({ method: 'GET', url: `${path}/${inPath(id)}` })

/** The id, or the ids, are the body too. */
export const removeById =
  <Data = unknown>(path: string): ReplyCall<[ids: Id | Id[]], Data> =>
  ids =>
    request({ method: 'DELETE', url: `${path}/${inPath(ids)}`, data: ids })

/** A page of the records that a data scope admits: the scope travels in the address only. */
const scopedPage =
  (scope: string) =>
  <Data = PageResult>(path: string): ReplyCall<[query: ListQuery], Data> =>
  query => {
    const { current, size, permission } = query
    const url = fill(`${path}?current&size&${scope}`, { ...permission, current, size })
    return request({ method: 'POST', url, data: query })
  }

export const list = scopedPage('typeDataPermission&dataPermission&dataPermissions')
export const listWithoutType = scopedPage('dataPermission&dataPermissions')

// Through a client

type WithBody = Exclude<keyof RequestClient, 'get'>

export const makersOf = (client: RequestClient) => ({
  /** Takes a body, and a record whose members are appended to the address. */
  postInst:
    <Data = unknown>(
      path: string,
      method: WithBody = 'post',
    ): BodyCall<[data?: unknown, query?: Params], Data> =>
    (data, query) =>
      client[method](withParams(path, query), data),

  getInst:
    <Data = unknown>(path: string, options?: CallOptions): BodyCall<[params?: Params], Data> =>
    params =>
      client.get(path, params, options),

  instId:
    <Data = unknown>(
      path: string,
      method: keyof RequestClient = 'get',
    ): BodyCall<[id: Id, options?: Quiet], Data> =>
    (id, options) =>
      client[method](`${path}/${inPath(id)}`, undefined, options),
})

export const { postInst, getInst, instId } = makersOf(minRequest)

/** As `postInst`, but what is appended to the address comes as `{ params }`. */
export const postWithOptions =
  <Data = unknown>(
    path: string,
    method: WithBody = 'post',
  ): BodyCall<[data?: unknown, options?: CallOptions], Data> =>
  (data, options) =>
    minRequest[method](path, data, options)
