/** The server may have ended this page's sign-in while the same person has signed in again in the next tab. */
import { adoptToken, askerOf, ownToken, storedToken, tokenOf, type Asker } from '@/util/asker'
import { tellSignedInAgain } from './session'
import { isSamePerson } from './tokenOwner'

/** Goes on with the newest sign-in of the browser, where it is the same person's. */
export async function renew(asker: Asker, older = ownToken(asker)): Promise<boolean> {
  const token = storedToken(asker)
  if (!older || !token || token === older || !(await isSamePerson(asker, older, token))) return false
  if (ownToken(asker) === older && storedToken(asker) === token) {
    adoptToken(asker)
    tellSignedInAgain()
  }
  return tokenOf(asker) === token
}

// at once: signing out here ends that one, too
addEventListener('storage', ({ key }) => {
  const asker = askerOf(key)
  if (asker) void renew(asker)
})

/**
 * Sends as whoever this page belongs to. What the server has refused for an old sign-in is not done: it goes out once
 * more where there is a newer one. Answers the token with which it went out last, too.
 */
export async function sendAsOwner<Reply>(
  asker: Asker,
  send: (token: string) => Promise<Reply>,
  isRefused: (reply: Reply) => boolean,
): Promise<{ reply: Reply; token: string }> {
  const token = tokenOf(asker)
  const reply = await send(token)
  if (!isRefused(reply) || !(await renew(asker, token))) return { reply, token }
  const newer = tokenOf(asker)
  return { reply: await send(newer), token: newer }
}
