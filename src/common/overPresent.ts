/** For what the server takes as a whole only. */
import type { Asker } from '@/util/asker'
import { hasWorked, type Envelope } from './reply'
import { ofThisSignIn } from './session'

/**
 * Lays the user's change over what stands there now: a colleague, or the desktop, may have changed the rest since it
 * was shown. Nothing is sent when that can't be read, nor over what belongs to whoever has signed in meanwhile.
 */
export async function overPresent<Data>(
  read: () => Promise<Envelope<Data>>,
  send: (present: Data | undefined) => Promise<Envelope>,
  asker: Asker = 'staff',
): Promise<Envelope> {
  const reply = await ofThisSignIn(read(), asker).catch((cause: unknown) => {
    // the client has told of the lost line; nobody may take it for that of a save
    throw new Error('What stands there could not be read', { cause })
  })
  const { code, msg, message, data } = reply
  return hasWorked(reply) ? send(data) : { code, msg: msg || message }
}
