/** The screens that open from a customer, with what they are told of it. */
import { financeForms } from '@/components/crm/finance'
import type { CustomerRecord } from '@/components/crm/customerRecord'
import type { RecordDetail } from '@/mixins/records/recordDetail'
import { useScreen } from '@/shell/screen'
import { navigateTo } from '@/util/navigate'
import { newTicket } from '@/components/ticket/newTicket'
import type { TicketTemplate } from '@/components/ticket/TemplateChooser.vue'

/** Where what hangs on a customer is created. */
const createRoutes = {
  contacts: '/crm/pages/newContact/newContact',
  opportunity: '/crm/pages/createCustomer/createOpportunity',
  quotation: '/crm/pages/createCustomer/createQuotation',
  contract: '/crm/pages/newContract/newContract',
  ...financeForms,
  invoiceInfo: '/crm/pages/newInvoiceInfo/newInvoiceInfo',
  addressee: '/crm/pages/newAddressee/newAddressee',
} as const

/**
 * Taken from the keys of the routes, so a new route widens the type by itself, including those
 * spread in from `financeForms`.
 */
export type Creatable = keyof typeof createRoutes

export function useCustomerForms(detail: RecordDetail<CustomerRecord>) {
  const { id } = detail
  const { pageType = '' } = useScreen().query
  // A function, not a constant, so that `detail.name` is read when a screen opens and not at
  // setup.
  const customer = () => ({ customerId: id, customerName: detail.name })

  return {
    async create(kind: Creatable): Promise<void> {
      // The record must be there before the form opens, as its agent may be passed on; without one
      // nothing happens. Waiting first also means that `customer()` reads the name afterwards.
      const record = await detail.now()
      if (!record) return
      const { agentId, agentName } = record
      // Spreading `false` adds nothing. `create('contract')` thus passes customerId, customerName,
      // agentId and agentName, `create('invoice')` the first two and type "2", and
      // `create('contacts')` just the first two.
      navigateTo(createRoutes[kind], {
        ...customer(),
        ...(kind === 'contract' && { agentId, agentName }),
        ...(kind === 'invoice' && { type: '2' }),
      })
    },
    // Waits for the record as `create` does, but uses it merely as a condition: the ticket is told
    // the customer's id and name.
    async createTicket(template: TicketTemplate): Promise<void> {
      if (await detail.now()) newTicket(template, customer())
    },
    writeFollowup: (): void =>
      navigateTo('/crm/pages/newFollowupRecord/newFollowupRecord', {
        ...customer(),
        dataType: 'customer',
        dataId: id,
        isTransferPlan: true,
      }),
    edit: (): void => navigateTo('/crm/pages/createCustomer/createCustomer', { id, pageType }),
    share: (): void => navigateTo('/crm/pages/customerDetail/share', { id }),
  }
}

export type CustomerForms = ReturnType<typeof useCustomerForms>
