/** Sending into the chat that is open in WeCom, at a tap. */
import { shallowReactive } from 'vue'
import { isOwnSignIn } from '@/mixins/signIn/otherSignIn'
import { withMask } from '@/shell/feedback'
import { showMessage } from '@/util/toasts'

/** Why something was not sent, in words for the user. Of a lost connection the client has told. */
export class Unsent extends Error {}

/** A customer must not get twice what was tapped twice in a hurry. */
const DOUBLE_TAP = 1000

/** `once`: what has been sent stays locked for good. */
export function useSending({ once = false } = {}) {
  const locked = shallowReactive(new Set<unknown>())

  async function send(item: unknown, work: () => Promise<unknown>): Promise<void> {
    if (locked.has(item)) return
    locked.add(item)
    try {
      if (await isOwnSignIn('staff')) {
        await withMask('', work)
        if (once) return
      }
      await new Promise(resolve => setTimeout(resolve, DOUBLE_TAP))
    } catch (error) {
      if (error instanceof Unsent) showMessage(error.message)
    }
    locked.delete(item)
  }

  return { send, locked }
}
