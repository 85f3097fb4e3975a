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

/**
 * Only a title and a request are required. The last five queues have nothing more, so code that
 * draws buttons or badges must expect `entry` and `count` to be absent.
 */
interface Queue {
  /**
   * A function, so that the text is looked up at each call. A string would keep the language that
   * was current when this module was loaded.
   */
  title: () => string
  /**
   * Typed by one of the requests, so that a list screen can call the request of whichever queue it
   * shows in the same way.
   */
  request: typeof ticketApi.allTicketList
  /** Its button on the tab, named so in every language. */
  entry?: RecordLook & { text: string }
  /**
   * Names a field of the counts instead of holding a number: the queue with 'suspendCount' reads
   * `counts.suspendCount`, which may be undefined.
   */
  count?: keyof TicketModuleCount
  /** The list has a strip of tabs. */
  hasTabs?: boolean
  /** Completed tickets can be left out. */
  hasComplete?: boolean
}

const entry = (text: string, glyph: RecordLook['glyph'], colour: string) => ({ text, glyph, colour })

/**
 * `satisfies` checks each queue but keeps the literal keys, from which `QueueName` is made.
 * Annotated as a record of strings, the table would turn `QueueName` into plain `string`. The keys
 * are also what `queueOf` searches by, so renaming one breaks whoever passes the old name.
 */
export const ticketQueues = frozen({
  allTicket: {
    title: () => t('ticket.allTicket'),
    request: ticketApi.allTicketList,
    entry: entry('所有工单', 'gongdan1', '#3d78ff'),
    hasTabs: true,
    hasComplete: true,
  },
  myTicket: {
    title: () => t('ticket.myPublish'),
    request: ticketApi.myTicketList,
    entry: entry('我发布的', 'horn', '#ff8f3a'),
    hasTabs: true,
    hasComplete: true,
  },
  partakeTicket: {
    title: () => t('ticket.partakeTicket'),
    request: ticketApi.partakeTicketList,
    entry: entry('我参与的', 'people', '#15bfa8'),
    hasComplete: true,
  },
  collTicket: {
    title: () => t('ticket.myCollaborated'),
    request: ticketApi.collTicketList,
    entry: entry('我协作的', 'share', '#7d6bf0'),
    hasComplete: true,
  },
  procTicket: {
    // The only queue with tabs that does not offer to leave out completed tickets.
    title: () => t('ticket.myProcessed'),
    request: ticketApi.procTicketList,
    entry: entry('我处理的', 'editor', '#18b4dc'),
    hasTabs: true,
  },
  followedTicket: {
    title: () => t('ticket.myfollowed'),
    request: ticketApi.followedTicketList,
    entry: entry('我关注的', 'favorites-fill', '#ffae00'),
    hasComplete: true,
  },
  pendingTicket: {
    // This queue and the next four each show a number from the desk's counts, and none of them has
    // tabs or the choice about completed tickets.
    title: () => t('ticket.waitReview'),
    request: ticketApi.pendingTicketList,
    entry: entry('待审核的', 'time-fill', '#ff8f3a'),
    count: 'reviewStatusCount',
  },
  suspTicket: {
    title: () => t('ticket.suspTicket'),
    request: ticketApi.suspTicketList,
    entry: entry('已挂起的', 'pause', '#8f63d1'),
    count: 'suspendCount',
  },
  completeTicket: {
    title: () => '已完成的',
    request: ticketApi.completeTicketList,
    entry: entry('已完成的', 'trust', '#10b8a5'),
    count: 'completeCount',
  },
  closedTicket: {
    title: () => t('ticket.closedTicket'),
    request: ticketApi.closedTicketList,
    entry: entry('已关闭的', 'error', '#8a92a6'),
    count: 'closedCount',
  },
  archivedTicket: {
    title: () => t('project.archived'),
    request: ticketApi.archivedTicketList,
    entry: entry('已归档的', 'folder', '#5b8def'),
    count: 'archiveCount',
  },
  ticketPool: { title: () => t('ticket.ticketPool'), request: ticketApi.ticketPoolList },
  pendingReplyTicket: { title: () => t('ticket.waitReply'), request: ticketApi.pendingReplyTicketList },
  deparTicket: { title: () => t('ticket.branchTicket'), request: ticketApi.deparTicketList },
  visitTicket: { title: () => t('ticket.waitVisit'), request: ticketApi.visitTicketList },
  toutTicket: { title: () => t('ticket.toutTicket'), request: ticketApi.toutTicketList },
} satisfies Record<string, Queue>)

export type QueueName = keyof typeof ticketQueues

/**
 * Takes any string, and a name without a queue gives undefined, which callers must handle. The
 * result is widened to `Queue`, so that optional fields can be read without knowing which queue it
 * is.
 */
export const queueOf = (name: string): Queue | undefined => lookup<Queue>(ticketQueues, name)

/** A node of a template's flow, and how many tickets wait at it. */
export interface WaitingTask {
  taskKey: string
  taskName: string
  taskNumber?: number
}

/**
 * Groups the waiting nodes by template. The list of nodes may be null or missing, and a node may
 * lack its number, so a sum over them needs a fallback for both.
 */
export interface WaitingTemplate {
  id: string
  name: string
  flowTaskRuCountVoList?: WaitingTask[] | null
}
