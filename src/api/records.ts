/** Records as the server lists them. The values of the company's own fields stand beside these. */
import type { Id } from './factories'

interface CrmRecord {
  id: string
  createTime?: string
  updateTime?: string
}

/** What the records of a customer tell of it. */
interface OfCustomer extends CrmRecord {
  customerName?: string
}

export interface ClueRecord extends CrmRecord {
  status?: number
  userName?: string
  lastFollowTime?: string
  drawTime?: string
  abandonTime?: string
}

export interface CustomerRow extends CrmRecord {
  /** 1: something was sold. */
  isMake?: number
  userVo?: { name?: string } | null
  lastFollowTime?: string
}

export interface ContactsRecord extends OfCustomer {
  /** 1: the customer's legal representative. */
  isLegalPerson?: number
}

export interface OpportunityRecord extends OfCustomer {
  processId?: string
  /** The sales stage. */
  processName?: string
  userName?: string
  lastFollowTime?: string
}

export interface QuotationRecord extends OfCustomer {
  generateNum?: string
  opportunityName?: string
  lastFollowTime?: string
}

export interface QuotationLineRecord extends CrmRecord {
  generateNum?: string
  quotationName?: string
  productName?: string
}

/** Agents and partners. */
export interface ChannelRecord extends CrmRecord {
  userName?: string
}

export interface ContractRecord extends OfCustomer {
  /** 3: rejected. */
  status?: number
  isCancelled?: number
  generateNum?: string
}

/** Money that came in or, with its number among those of its contract, is planned to. */
export interface CollectionRecord extends OfCustomer {
  /** 0: belongs to no customer record; then the imported name stands in. */
  isBound?: number
  impCustomerName?: string
  contractName?: string
  periodNum?: number
  /** 1: the plan was kept. */
  isArrival?: number
}

export interface MakeInvoiceRecord extends OfCustomer {
  money?: Id | null
  /** 2: the invoice is written. */
  makeStatus?: number
  status?: number
}

export interface FollowRecord extends CrmRecord {
  followVo?: { content?: string; followTypeName?: string } | null
  /** The record that the follow-up belongs to. */
  objectType?: string
  objectName?: string
  creatorName?: string
}

export interface TicketRecord {
  id: string
  title?: string
  ticketTemplateTypeName?: string
  ticketNum?: string
  reviewStatus?: number
  priority?: number
  isClosed?: number | boolean | null
  isSuspend?: number | boolean | null
  creatorName?: string
  creatorUser?: { id?: string; name?: string } | null
}
