/** Records while they are under review, as the server keeps them beside the flow. */

import { vocabulary } from '@/config/vocabulary'

/** What is to happen to the record. */
export const changeNames = vocabulary({
  create: '创建',
  modify: '编辑',
  deleted: '删除',
  transfer: '转移',
})

/** A record of the ticket desk. */
export interface TicketReview<Data = Partial<ReviewedTicket>> {
  /** "ticket", or the module of which the record is a row. */
  objectType?: string
  objectName?: string
  operationType?: string
  data?: Data | null
}

/** What others need to know of a ticket to open its forms. */
export interface ReviewedTicket {
  id: string
  ticketTemplateId?: string
  ticketTemplateName?: string
  ticketTemplateTypeId?: string
  contactsId?: string
  contactsName?: string
  customerId?: string
  customerName?: string
}

/** A row of a ticket's sub-form is reviewed on its own. */
export const isModule = (objectType?: string): boolean => Boolean(objectType) && objectType !== 'ticket'
