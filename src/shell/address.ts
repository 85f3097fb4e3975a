/**
 * Addresses of screens: a route and its query. A value is escaped once, when an address is built, and read
 * back once, when the screen opens; only what would change the address is escaped, so that ordinary values
 * stay readable in it.
 */
export type Query = Record<string, string>

/** What goes into an address; nothing leaves a value empty. */
export type Params = Record<string, string | number | boolean | null | undefined>

export interface Address {
  /** Without a leading slash: `pages/login/login`. */
  route: string
  query: Query
}

/** `&`, `#`, `+`, `%` and line ends. */
const SPECIAL = /[&#+%\u0000-\u001f\u2028\u2029]/g

export const escapeValue = (value: Params[string]): string =>
  value === undefined || value === null ? '' : String(value).replace(SPECIAL, encodeURIComponent)

export function unescapeValue(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** What of a record fits into an address: lists and records don't. */
export const paramsOf = (record: object): Params =>
  Object.fromEntries(
    Object.entries(record).filter(([, value]) => value === null || typeof value !== 'object'),
  )

/** `a=1&b=2`, in the order of the record's fields. */
const queryText = (query: Params): string =>
  Object.entries(query)
    .map(([name, value]) => `${escapeValue(name)}=${escapeValue(value)}`)
    .join('&')

/** Appends a query to an address, which may hold one already. */
export function withQuery(address: string, query: Params = {}): string {
  const text = queryText(query)
  return text ? address + (address.includes('?') ? '&' : '?') + text : address
}

function parseQuery(text: string): Query {
  const query: Query = {}
  for (const pair of text.split('&')) {
    if (!pair) continue
    const at = pair.indexOf('=')
    const name = at < 0 ? pair : pair.slice(0, at)
    query[unescapeValue(name)] = at < 0 ? '' : unescapeValue(pair.slice(at + 1))
  }
  return query
}

export function parseAddress(address: string): Address {
  const at = address.indexOf('?')
  const path = at < 0 ? address : address.slice(0, at)
  return {
    route: path.replace(/^\/+|\/+$/g, ''),
    query: at < 0 ? {} : parseQuery(address.slice(at + 1)),
  }
}

export const formatAddress = ({ route, query }: Address): string => withQuery(`/${route}`, query)

/** An address of the web, as the browser reads it; `null` for what is none. */
export function readUrl(address: string): URL | null {
  try {
    return new URL(address, location.href)
  } catch {
    return null
  }
}
