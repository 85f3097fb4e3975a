import { records } from '@/config/records'
import { navigateTo } from '@/util/navigate'
import type { TicketTemplate } from './TemplateChooser.vue'

/** Opens the form of a template, for a customer if there is one. */
export const newTicket = (
  { id: templateId, name: templateName, templateTypeId: typeId }: TicketTemplate,
  customer: { customerId?: string; customerName?: string } = {},
): void => navigateTo(records.ticket.form, { templateId, templateName, typeId, ...customer })
