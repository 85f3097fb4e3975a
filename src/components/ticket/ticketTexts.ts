/** What a ticket is called, and how it stands, in a few words. */
import type { TicketRecord } from '@/api/records'
import { t } from '@/config/i18n'
import { ticketStatusData } from '@/config/statuses'
import { lookup, type Code, type Vocabulary } from '@/config/vocabulary'

export const ticketCreator = ({ creatorName, creatorUser }: TicketRecord): string =>
  creatorName || creatorUser?.name || ''

/** Named by its type and number while nobody has given it a title. */
export const ticketTitle = ({ title, ticketTemplateTypeName = '', ticketNum }: TicketRecord): string =>
  title || ticketTemplateTypeName + (ticketNum ? `-${ticketNum}` : '')

interface TicketState {
  title: string
  style: string
}

const grey = (title: string): TicketState => ({ title, style: 'color: #909399; background: #f4f4f5' })

/** Of a ticket, or of a row of its sub-forms. */
export interface Standing extends Pick<TicketRecord, 'isClosed' | 'isSuspend'> {
  /** A key of `ticketStatusData`. */
  reviewStatus?: Code
}

type StatusTable = Vocabulary<{ title: string; style?: string }>

/** Closed or suspended, it is nothing else. */
export function ticketState(
  { isClosed, isSuspend, reviewStatus }: Standing,
  table: StatusTable = ticketStatusData,
): TicketState | undefined {
  if (Number(isClosed)) return grey('已关闭')
  if (Number(isSuspend)) return grey(t('ticket.pending'))
  const status = lookup(table, reviewStatus)
  return status?.title ? { title: status.title, style: status.style ?? '' } : undefined
}

/** In lists one that was completed before it was closed stays completed. */
export const listedState = (ticket: Standing, table?: StatusTable): TicketState | undefined =>
  ticketState(Number(ticket.reviewStatus) === 7 ? { ...ticket, isClosed: 0 } : ticket, table)
