/** A smaller task that was split off a ticket. */
import type { TicketRecord } from '@/api/records'
import type { DetailRecord } from '@/mixins/records/recordDetail'
import type { TimeInput } from '@/util/time'

export interface SubTicket extends Omit<DetailRecord, 'status'>, TicketRecord {
  /** 1: somebody has claimed it. */
  isDraw?: number
  /** A key of `subTicketStatusData`: it only goes up. */
  status?: number
  createTime?: TimeInput
  parentTicketId?: string
  parentTicketName?: string
  processorId?: string
  processorName?: string
  /** Rich text. */
  content?: string
  /** What the user may do with it: 1 where it is allowed. */
  ticketAuthVo?: Partial<
    Record<
      | 'isGetTicket'
      | 'isReplyTicket'
      | 'isModifyTicket'
      | 'isDeleteTicket'
      | 'isModifyStatus'
      | 'isModifyPriority'
      | 'isAssignTicket',
      number
    >
  > | null
}
