/** All that hangs on a customer. */
import { computed } from 'vue'
import { crmApi } from '@/api/crm'
import type { ReplyCall } from '@/api/factories'
import type {
  ContactsRecord,
  ContractRecord,
  OpportunityRecord,
  QuotationRecord,
  TicketRecord,
} from '@/api/records'
import { ticketApi } from '@/api/ticket'
import type { ArrivalPlanRecord, ArrivalRecord } from '@/components/crm/CollectionLists.vue'
import type { InvoiceRecord } from '@/components/crm/invoices'
import type { ShareRecord } from '@/components/crm/ShareRow.vue'
import { knownAmount, useRecordValues } from '@/mixins/records/recordValues'
import { rowsOf, useLoaded } from '@/mixins/server/loaded'
import type { Params } from '@/shell/address'

/** Whom an invoice names. */
export interface InvoiceTitle {
  id: string
  customerName?: string
  payTaxesNumber?: string
  openingBank?: string
  openingAddress?: string
  createTime?: string
}

export interface InvoiceRecipient {
  id: string
  name?: string
  phone?: string
  email?: string
  address?: string
  createTime?: string
}

/**
 * As much of an opportunity's stage as the sum below needs.
 */
interface Stage {
  id: string
  /** 1: opportunities are lost here. */
  isLose?: number
}

/**
 * Sets up the lists of one customer. The id is fixed at setup, so another customer needs another
 * call. The amounts are computed from the lists and follow them when they load again.
 */
export function useCustomerLists(customerId: string) {
  // Wraps an endpoint that takes the customer's id as its query. `Row` is a promise to the type
  // checker; nothing compares the reply with it at run time.
  const under = <Row>(call: ReplyCall<[query?: Params]>) => useLoaded(() => call<Row[]>({ customerId }))

  // what the card shows comes first
  const stages = useLoaded(() => crmApi.getOpportunityProcessFormList<Stage[]>())
  const opportunities = under<OpportunityRecord>(crmApi.getCustometOpportunityList)
  const contracts = under<ContractRecord>(crmApi.getCustomerContractList)
  const opportunityFields = useRecordValues('opportunity')
  const contractFields = useRecordValues('contract')

  // The callback reads the stages too, so they are named as a source beside the opportunities and
  // their fields.
  const opportunityAmount = computed(() =>
    knownAmount([opportunities, opportunityFields, stages], () => {
      // If several stages have `isLose` 1, the last one counts. Without stages or without such a
      // stage, `lost` is undefined.
      const lost = stages.data?.filter(({ isLose }) => isLose === 1).at(-1)
      // Opportunities in the lost stage are left out of the sum. If that stage has id "9", one
      // with processId "9" is dropped and one with "4" stays; with no lost stage every opportunity
      // counts.
      const counted = rowsOf(opportunities).filter(({ processId }) => !lost || processId !== lost.id)
      return opportunityFields.sum(counted)
    }),
  )

  // Contracts with status 3 are left out of the sum, though they remain in the list itself.
  const contractAmount = computed(() =>
    knownAmount([contracts, contractFields], () =>
      contractFields.sum(rowsOf(contracts).filter(({ status }) => status !== 3)),
    ),
  )

  // The lists created here, unlike the opportunities and contracts above, feed no amount. Tickets
  // come from another API and are loaded with the right `ticket` named.
  return {
    opportunities,
    contracts,
    opportunityFields,
    contractFields,
    opportunityAmount,
    contractAmount,
    contacts: under<ContactsRecord>(crmApi.getCustomerContactsList),
    quotations: under<QuotationRecord>(crmApi.getCustometQuotationList),
    shares: useLoaded(() => crmApi.getDataSharelist<ShareRecord[]>({ customerId })),
    arrivals: under<ArrivalRecord>(crmApi.getCustometArrivalList),
    plans: under<ArrivalPlanRecord>(crmApi.getCustomerArrivalPlanList),
    invoices: under<InvoiceRecord>(crmApi.getInvoiceListByID),
    invoiceTitles: under<InvoiceTitle>(crmApi.getCustomerInvoiceList),
    recipients: under<InvoiceRecipient>(crmApi.getInvoiceRecipientsList),
    tickets: useLoaded(() => ticketApi.getTicketListInCustomer<TicketRecord[]>({ customerId }), {
      right: 'ticket',
    }),
  }
}

export type CustomerLists = ReturnType<typeof useCustomerLists>
