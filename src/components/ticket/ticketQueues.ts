/** The lists of tickets: what each is called, and where its rows come from. */
import { ticketApi } from '@/api/ticket'
import { t } from '@/config/i18n'
import type { RecordLook } from '@/config/records'
import { frozen, lookup } from '@/config/vocabulary'

/** What the desk counts for the tab. */
export interface TicketModuleCount {
  reviewStatusCount?: number
  suspendCount?: number
  completeCount?: number
  closedCount?: number
  archiveCount?: number
}

interface Queue {
  title: string
  request: typeof ticketApi.allTicketList
  /** Its button on the tab. */
  look?: RecordLook
  count?: keyof TicketModuleCount
  /** Completed tickets can be left out. */
  hasComplete?: boolean
}

const look = (glyph: RecordLook['glyph'], colour: string): RecordLook => ({ glyph, colour })

export const ticketQueues = frozen({
  allTicket: {
    title: t('ticket.allTicket'),
    request: ticketApi.allTicketList,
    look: look('gongdan1', '#3d78ff'),
    hasComplete: true,
  },
  myTicket: {
    title: t('ticket.myPublish'),
    request: ticketApi.myTicketList,
    look: look('horn', '#ff8f3a'),
    hasComplete: true,
  },
  partakeTicket: {
    title: t('ticket.partakeTicket'),
    request: ticketApi.partakeTicketList,
    look: look('people', '#15bfa8'),
    hasComplete: true,
  },
  collTicket: {
    title: t('ticket.myCollaborated'),
    request: ticketApi.collTicketList,
    look: look('share', '#7d6bf0'),
    hasComplete: true,
  },
  procTicket: {
    title: t('ticket.myProcessed'),
    request: ticketApi.procTicketList,
    look: look('editor', '#18b4dc'),
  },
  followedTicket: {
    title: t('ticket.myfollowed'),
    request: ticketApi.followedTicketList,
    look: look('favorites-fill', '#ffae00'),
    hasComplete: true,
  },
  pendingTicket: {
    title: t('ticket.waitReview'),
    request: ticketApi.pendingTicketList,
    look: look('time-fill', '#ff8f3a'),
    count: 'reviewStatusCount',
  },
  suspTicket: {
    title: t('ticket.suspTicket'),
    request: ticketApi.suspTicketList,
    look: look('pause', '#8f63d1'),
    count: 'suspendCount',
  },
  completeTicket: {
    title: '已完成的',
    request: ticketApi.completeTicketList,
    look: look('trust', '#10b8a5'),
    count: 'completeCount',
  },
  closedTicket: {
    title: t('ticket.closedTicket'),
    request: ticketApi.closedTicketList,
    look: look('error', '#8a92a6'),
    count: 'closedCount',
  },
  archivedTicket: {
    title: t('project.archived'),
    request: ticketApi.archivedTicketList,
    look: look('folder', '#5b8def'),
    count: 'archiveCount',
  },
  ticketPool: { title: t('ticket.ticketPool'), request: ticketApi.ticketPoolList },
  pendingReplyTicket: { title: t('ticket.waitReply'), request: ticketApi.pendingReplyTicketList },
  deparTicket: { title: t('ticket.branchTicket'), request: ticketApi.deparTicketList },
  visitTicket: { title: t('ticket.waitVisit'), request: ticketApi.visitTicketList },
  toutTicket: { title: t('ticket.toutTicket'), request: ticketApi.toutTicketList },
} satisfies Record<string, Queue>)

export type QueueName = keyof typeof ticketQueues

export const queueOf = (name: string): Queue | undefined => lookup<Queue>(ticketQueues, name)

/** A node of a template's flow, and how many tickets wait at it. */
export interface WaitingTask {
  taskKey: string
  taskName: string
  taskNumber?: number
}

export interface WaitingTemplate {
  id: string
  name: string
  flowTaskRuCountVoList?: WaitingTask[] | null
}
