/** Sending into the chat that is open in WeCom, at a tap. */
import { shallowReactive } from 'vue'
import { withMask } from '@/shell/feedback'
import { showMessage } from '@/util/toasts'
import type { WecomClient } from './wecom'

/** Why something was not sent, in words for the user. Of a lost connection the client has told. */
export class Unsent extends Error {}

/** What is tapped before the client can be used is not kept for later: the chat may be another one by then. */
export function readyClient(client?: WecomClient): WecomClient {
  if (!client) throw new Unsent('企微尚未就绪，消息未发送，请稍后再试')
  return client
}

/** A customer must not get twice what was tapped twice in a hurry. */
const DOUBLE_TAP = 1000

/** `once`: what has been sent stays locked for good. */
export function useSending({ once = false } = {}) {
  const locked = shallowReactive(new Set<unknown>())

  async function send(item: unknown, work: () => Promise<unknown>): Promise<void> {
    if (locked.has(item)) return
    locked.add(item)
    try {
      await withMask('', work)
      if (once) return
      await new Promise(resolve => setTimeout(resolve, DOUBLE_TAP))
    } catch (error) {
      if (error instanceof Unsent) showMessage(error.message)
    }
    locked.delete(item)
  }

  return { send, locked }
}
