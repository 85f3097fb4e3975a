/** For what the server takes as a whole only. */
import { hasWorked, type Envelope } from './reply'

/**
 * Lays the user's change over what stands there now: a colleague, or the desktop, may have changed the rest since it
 * was shown. Nothing is sent when that can't be read.
 */
export async function overPresent<Data>(
  read: () => Promise<Envelope<Data>>,
  send: (present: Data | undefined) => Promise<Envelope>,
): Promise<Envelope> {
  const reply = await read().catch((cause: unknown) => {
    // the client has told of the lost line; nobody may take it for that of a save
    throw new Error('What stands there could not be read', { cause })
  })
  const { code, msg, message, data } = reply
  return hasWorked(reply) ? send(data) : { code, msg: msg || message }
}
