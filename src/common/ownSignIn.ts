/** Whose a token is, and how a page goes on where the same person has signed in again elsewhere. */
import type { Asker } from '@/util/asker'
import { orNothing } from '@/util/requests'
import {
  newestToken,
  noteExpired,
  personId,
  renewSignIn,
  signInOf,
  tokenHeader,
  tokenOf,
  type Person,
} from '@/util/signIns'
import { tellSignedInAgain } from './session'
import { exchange } from './transport'

const questions: Record<Asker, string> = {
  staff: '/system/user/getMyInfo',
  member: '/system/member/user/getMyInfo',
}

async function ask(asker: Asker, token: string): Promise<string | undefined> {
  const header = { ...tokenHeader(asker, token), loginType: 'app', 'Content-Type': 'application/json' }
  const reply = await orNothing(exchange<Person>({ method: 'GET', url: questions[asker], header }))
  return reply?.data.code === 200 && reply.data.data ? personId(asker, reply.data.data) : undefined
}

const asked = new Map<string, Promise<string | undefined>>()

/** Nothing while nobody can tell. */
export async function personOf(asker: Asker, token: string): Promise<string | undefined> {
  const own = signInOf(asker)
  if (token === own.token && own.person) return own.person
  const answer = asked.get(token) ?? ask(asker, token)
  asked.set(token, answer)
  const person = await answer
  if (!person) asked.delete(token)
  return person
}

/** Goes on with the newest sign-in of the browser, where it is the same person's. */
export async function renew(asker: Asker): Promise<boolean> {
  const own = signInOf(asker)
  const token = newestToken(asker)
  if (!own.person || !own.token || !token || token === own.token) return false
  if ((await personOf(asker, token)) !== own.person) return false
  // several that were refused together come here together
  if (signInOf(asker) === own && own.token !== token) {
    renewSignIn(asker, token)
    tellSignedInAgain()
  }
  return tokenOf(asker) === token
}

/**
 * Sends as whoever this page belongs to. What the server has refused for an old sign-in is not done: it goes out once
 * more where there is a newer one. Answers the token with which it went out last, too.
 */
export async function sendAsOwner<Reply>(
  asker: Asker,
  send: (token: string) => Promise<Reply>,
  isRefused: (reply: Reply) => boolean,
): Promise<{ reply: Reply; token: string }> {
  // what goes out without a token is refused, though its user may have signed in again next door
  if (!tokenOf(asker)) await renew(asker)
  const own = signInOf(asker)
  const token = tokenOf(asker)
  const reply = await send(token)
  if (!isRefused(reply)) return { reply, token }
  await renew(asker)
  const newer = tokenOf(asker)
  // the staff's clients see to it themselves, and tell the user
  if (asker === 'member' && token && newer === token) noteExpired(asker)
  // who has come here meanwhile must not send what another one has asked for
  if (!newer || newer === token || signInOf(asker) !== own) return { reply, token }
  return { reply: await send(newer), token: newer }
}
