/** One ticket as the server tells it whole. */
import type { TicketRecord } from '@/api/records'
import type { Person } from '@/components/common/people/Faces.vue'
import type { DetailRecord } from '@/mixins/records/recordDetail'
import type { DetailEntry } from '@/util/defineForm/detail'
import type { TimeInput } from '@/util/time'

export interface TicketProduct {
  typeName?: string
  productName?: string
}

/** What the user may do with it: 1 where it is allowed. */
interface TicketRights {
  isReplyTicket?: number
  isReplyCooperate?: number
  isGetTicket?: number
  isSuspendTicket?: number
  isUnSuspendTicket?: number
  isCloseTicket?: number
  isModifyTicket?: number
  isDeleteTicket?: number
  isModifyPriority?: number
}

/** The records that a ticket is about. */
export interface TicketLinks {
  customerId?: string
  customerName?: string
  contractId?: string
  contractName?: string
  opportunityId?: string
  opportunityName?: string
  associateTicketId?: string
  associateTicketName?: string
  associateTicketNum?: string
}

export interface TicketDetail extends DetailRecord, TicketRecord, TicketLinks {
  ticketTemplateId?: string
  ticketTemplateName?: string
  ticketTemplateTypeId?: string
  createTime?: TimeInput
  assistUserList?: Person[] | null
  /** The node at which it stands, the task there, and who has it in hand. */
  taskName?: string
  taskId?: string
  processInstanceId?: string
  processorId?: string
  /** 1: somebody has claimed it. */
  isDraw?: number
  isFollow?: number
  ticketDetailVoList?: DetailEntry[] | null
  productVoList?: TicketProduct[] | null
  ticketAuthVo?: TicketRights | null
}
