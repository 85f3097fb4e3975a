/** The login of the portal. */
import type { Address } from '@/config/screens'
import type { Params } from '@/shell/address'
import { isInSight } from '@/shell/stack'
import { storage } from '@/shell/storage'
import { identity } from '@/util/asker'
import { navigateTo } from '@/util/navigate'
import type { Envelope } from './reply'

const PORTAL_LOGIN = 'member/pages/login/login'

/**
 * The way leads on to `path` afterwards, else back to the screen below, where all is as it was. What is refused
 * together opens it once.
 */
export function toPortalLogin(path?: Address, options: Params = {}): void {
  if (isInSight(PORTAL_LOGIN)) return
  if (path) storage.set('redirectData', { path, options: { ...options, identity: identity() } })
  navigateTo(`/${PORTAL_LOGIN}`)
}

/** For what a screen asks for while it is in use: once the sign-in has ended, the login opens over it. */
export async function orPortalLogin<Data>(request: Promise<Envelope<Data>>): Promise<Envelope<Data>> {
  const reply = await request
  if (Number(reply.code) === 401) toPortalLogin()
  return reply
}
