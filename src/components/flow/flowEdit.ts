/** The forms in which the record of a task is filled in or put right, as part of its review. */
import type { Address } from '@/config/screens'
import type { FlowOperation, FlowTaskRef } from '@/util/flow'
import { navigateTo } from '@/util/navigate'
import { isModule, type TicketReview } from '@/util/review'

/** A letter is handed in, and no form filled in. */
export const isPressMoney = ({ id }: FlowOperation): boolean => id.includes('addPressMoney')

const idsOf = ({ taskId, procInsId, taskDefKey }: FlowTaskRef) => ({ taskId, procInsId, taskDefKey })

export function editTicket({ objectType, data }: TicketReview, task: FlowTaskRef): void {
  if (isModule(objectType))
    return navigateTo('/tallwick/pages/addTicket/editModule', { id: data?.id, objectType, ...idsOf(task) })
  navigateTo('/tallwick/pages/addTicket/addTicket', {
    id: data?.id,
    templateId: data?.ticketTemplateId,
    templateName: data?.ticketTemplateName,
    typeId: data?.ticketTemplateTypeId,
    ...idsOf(task),
  })
}

const crmForms: Partial<Record<string, Address>> = {
  customer: '/crm/pages/createCustomer/createCustomer',
  contract: '/crm/pages/newContract/newContract',
  approval: '/crm/pages/newApprovalForm/newApprovalForm',
}

export interface ReviewedRecord {
  id?: string
  /** What its form asks for beside the id. */
  formQuery?: Record<string, string | undefined>
}

/** Records of other kinds have no form inside a review. */
export function editCrmRecord(type: string, { id, formQuery }: ReviewedRecord, task: FlowTaskRef): void {
  const form = crmForms[type]
  if (id && form) navigateTo(form, { id, ...formQuery, ...idsOf(task) })
}
