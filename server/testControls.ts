/**
 * How tests steer the sample server, each in the world of its own cookie:
 *
 * - `POST /__test/reset` starts the world anew
 * - `POST /__test/signIn` `{phone, company?}` answers a token without any check, of the staff or, for the
 *   number of a customer, of the portal; `company` is a short name
 * - `POST /__test/disturb` meets the next requests to a path, see `Disturbance`
 * - `POST /__test/release` lets the requests go that are held, and holds no more
 * - `GET /__test/requests?path=` the requests seen, oldest first; `DELETE` forgets them
 * - `POST /__test/emit` `{event, payload}` sends a socket event, and answers how many heard it
 * - `POST /__test/user` `{phone, ...}` changes a user: `rights`, `scope`, `config`, `lockedUntil`
 * - `POST /__test/captcha` `{x}` fixes where the gap of every puzzle is
 */
import type { Context, MiddlewareHandler } from 'hono'
import { bodyText, type Env } from './admission.ts'
import { textOf, type Call, type Routes } from './call.ts'
import type { User } from './company.ts'
import { remember } from './memory.ts'
import { samplePeople } from './people.ts'
import { Refusal, toEnvelope } from './reply.ts'
import { issueToken } from './secrets.ts'
import { fixGap } from './signIn/captcha.ts'
import type { World } from './world.ts'

/** What the server does with the next requests to a path in place of answering them. */
interface Disturbance {
  /** With or without `/api`; a `*` at the end stands for any rest. */
  path: string
  method?: string
  /** How many requests it meets; 1 unless told otherwise. */
  times: number
  /** The request is dealt with once it has been released. */
  hold?: boolean
  /** The connection breaks: before the request is dealt with, or only its reply is lost. */
  drop?: 'request' | 'reply'
  /** Status of the HTTP reply. */
  http?: number
  /** The body, over that of a failure, or with `code` 200 over that of a success. */
  reply?: Record<string, unknown>
}

interface SeenRequest {
  method: string
  url: string
  headers: Record<string, string>
  body: string
}

interface Memory {
  disturbances: Disturbance[]
  /** Each lets go a request that is held. */
  releases: (() => void)[]
  seen: SeenRequest[]
}

const memoryOf = remember<World, Memory>(() => ({ disturbances: [], releases: [], seen: [] }))

const MOST_SEEN = 1000

function findUser({ world, fields }: Call): User {
  const phone = textOf(fields.phone) || samplePeople.manager
  const users = world.usersOf(phone)
  const user = fields.company
    ? users.find(user => world.companyOf(user).shortName === fields.company)
    : users[0]
  if (!user) throw new Refusal(404, `nobody has the number ${phone}`)
  return user
}

function changeUser(call: Call) {
  const user = findUser(call)
  const { phone: _phone, company: _company, config, ...changes } = call.fields
  Object.assign(user, changes)
  Object.assign(user.config, config)
}

export const testRoutes: Routes<Call> = {
  'POST /__test/reset': ({ world }) => void world.reset(),
  'POST /__test/signIn': call => {
    const members = call.world.companies.flatMap(({ members }) => members)
    return issueToken((members.find(({ phone }) => phone === call.fields.phone) ?? findUser(call)).id)
  },
  'POST /__test/disturb': ({ world, fields }) =>
    void memoryOf(world).disturbances.push({ times: 1, ...fields } as Disturbance),
  'POST /__test/release': ({ world }) => {
    const { disturbances, releases } = memoryOf(world)
    for (const disturbance of disturbances) disturbance.hold = false
    for (const release of releases.splice(0)) release()
  },
  'GET /__test/requests': ({ world, query }) =>
    memoryOf(world).seen.filter(({ url }) => !query.path || matches(query.path, url.split('?')[0]!)),
  'DELETE /__test/requests': ({ world }) => void memoryOf(world).seen.splice(0),
  'POST /__test/emit': ({ world, fields }) => {
    world.listeners.forEach(listener => listener.emit(textOf(fields.event), fields.payload))
    return world.listeners.size
  },
  'POST /__test/user': changeUser,
  'POST /__test/captcha': ({ world, fields }) => fixGap(world, fields.x as number | undefined),
}

/** `/crm/customer/page` and `/api/crm/customer/page` are one path; a `*` at the end stands for any rest. */
function matches(wanted: string, path: string): boolean {
  const full = wanted.startsWith('/api/') ? wanted : `/api${wanted}`
  return full.endsWith('*') ? path.startsWith(full.slice(0, -1)) : path === full
}

function note(c: Context<Env>) {
  const { seen } = memoryOf(c.get('world'))
  const { pathname, search } = new URL(c.req.url)
  seen.push({ method: c.req.method, url: pathname + search, headers: c.req.header(), body: bodyText(c) })
  if (seen.length > MOST_SEEN) seen.shift()
}

/** What waits for a request, if anything; it is used up by this. */
function takeDisturbance(c: Context<Env>): Disturbance | undefined {
  const { disturbances } = memoryOf(c.get('world'))
  const { method, path } = c.req
  const found = disturbances.find(
    wanted => matches(wanted.path, path) && (!wanted.method || wanted.method === method),
  )
  if (found && --found.times <= 0) disturbances.splice(disturbances.indexOf(found), 1)
  return found
}

/** Breaks the connection, so that the app gets no reply at all. */
function hangUp(c: Context<Env>): Response {
  c.env.incoming?.socket.destroy()
  return new Response(null)
}

/** Stands before every handler. */
export const disturb: MiddlewareHandler<Env> = async (c, next) => {
  note(c)
  const { hold, drop, http, reply } = takeDisturbance(c) ?? {}
  if (hold) await new Promise<void>(release => memoryOf(c.get('world')).releases.push(release))
  if (drop === 'request') return hangUp(c)
  if (http || reply) {
    const usual = toEnvelope(reply?.code === 200 ? undefined : new Refusal(500, ''))
    return Response.json({ ...usual, ...reply }, { status: http })
  }
  await next()
  if (drop === 'reply') c.res = hangUp(c)
}
