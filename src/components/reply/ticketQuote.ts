/**
 * The answer on a ticket that the next one is about. It waits in the storage until it is answered or dropped, for
 * its own ticket and for whoever chose it: others may have another reader.
 */
import { storage } from '@/shell/storage'
import { ownKey } from '@/store/ownKey'
import type { TicketReply } from '@/util/replies'

const QUOTE = 'ticketQuote'
const TICKET = 'ticketQuoteOf'

interface Quote extends TicketReply {
  /** It was written for colleagues. */
  isInternal?: boolean
}

export function keepQuote(reply: Quote | undefined, ticketId: string): void {
  storage.set(QUOTE, reply ?? false)
  storage.set(TICKET, ownKey(ticketId))
}

export function quoteFor(ticketId: string): Quote | undefined {
  const quote = storage.get<Quote | false>(QUOTE)
  const owner = storage.text(TICKET)
  return quote && quote.id && (!owner || owner === ownKey(ticketId)) ? quote : undefined
}

export const dropQuote = (): void => storage.set(QUOTE, { content: '', id: '' })
