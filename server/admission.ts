/** Reads a request, finds out who sent it, and lets in whoever may call the path. */
import type { HttpBindings } from '@hono/node-server'
import type { Context } from 'hono'
import type { Call, Fields, PersonCall, Routes, StaffCall } from './call.ts'
import { Refusal } from './reply.ts'
import { holderOf } from './secrets.ts'
import { isLocked } from './staff/index.ts'
import type { World } from './world.ts'

export type Env = { Bindings: Partial<HttpBindings>; Variables: { world: World; body: ArrayBuffer } }

/** The app sends a content type that strict readers refuse, so the type is not asked. */
function parseBody(text: string): unknown {
  try {
    // a bare id would lose its last digits as a number
    return /^\d{16,}$/.test(text) ? text : JSON.parse(text)
  } catch {
    return text
  }
}

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const contentType = (c: Context<Env>) => c.req.header('Content-Type') ?? ''

/** What was sent as text; of an upload nothing. */
export const bodyText = (c: Context<Env>): string =>
  contentType(c).startsWith('multipart/') ? '' : new TextDecoder().decode(c.get('body'))

const holderIn = (world: World, token: string): string =>
  (!world.endedTokens.has(token) && holderOf(token)) || ''

export function readCall(c: Context<Env>): Call {
  const world = c.get('world')
  const body = parseBody(bodyText(c))
  const token = c.req.header('Authorization') || c.req.query('Authorization') || ''
  return {
    world,
    path: c.req.param() as Record<string, string>,
    query: c.req.query(),
    body,
    fields: isRecord(body) ? body : {},
    token,
    memberToken: c.req.header('MemberAuthorization') || c.req.query('MemberAuthorization') || '',
    holder: holderIn(world, token),
    range: c.req.header('Range') ?? '',
    form: () => new Response(c.get('body'), { headers: { 'Content-Type': contentType(c) } }).formData(),
  }
}

/** What an area answers to, by those whom it lets in. */
export interface Area {
  everybody?: Routes<Call>
  /** Whoever has signed in, but may not have chosen a company. */
  signedIn?: Routes<Call>
  /** Users of a company, in and outside the working hours. */
  atAnyHour?: Routes
  staff?: Routes
  /** The staff and, in the portal, customers. */
  people?: Routes<PersonCall>
  /** Customers, in the portal. */
  members?: Routes<PersonCall>
}

function admitPerson(call: Call): Call {
  const { world, holder } = call
  const isKnown = world.users.some(user => user.id === holder || user.phone === holder)
  if (!isKnown) throw new Refusal(401, '登录过期，请重新登录')
  return call
}

function admitAtAnyHour(call: Call): StaffCall {
  const { world, holder } = admitPerson(call)
  const me = world.users.find(user => user.id === holder)
  if (!me) throw new Refusal(432, '请选择企业')
  return { ...call, me, company: world.companyOf(me) }
}

function admitStaff(call: Call): StaffCall {
  const staffCall = admitAtAnyHour(call)
  if (isLocked(staffCall.me)) throw new Refusal(530, '当前时间不允许使用系统')
  return staffCall
}

function admitMember(call: Call): PersonCall {
  const holder = holderIn(call.world, call.memberToken)
  for (const company of call.world.companies) {
    const me = company.members.find(({ id }) => id === holder)
    if (me) return { ...call, me, company }
  }
  throw new Refusal(401, '请先登录')
}

const admitEither = (call: Call): PersonCall =>
  call.memberToken && !call.token ? admitMember(call) : admitStaff(call)

const guarded = <C extends Call>(admit: (call: Call) => C, routes: Routes<C> = {}): Routes<Call> =>
  Object.fromEntries(
    Object.entries(routes).map(([route, handler]) => [route, (call: Call) => handler(admit(call))]),
  )

export const guardedRoutes = ({
  everybody,
  signedIn,
  atAnyHour,
  staff,
  people,
  members,
}: Area): Routes<Call> => ({
  ...everybody,
  ...guarded(admitPerson, signedIn),
  ...guarded(admitAtAnyHour, atAnyHour),
  ...guarded(admitStaff, staff),
  ...guarded(admitEither, people),
  ...guarded(admitMember, members),
})
