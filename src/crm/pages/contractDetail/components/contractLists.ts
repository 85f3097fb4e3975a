/** What hangs on a contract. It is asked for once it is known that the contract can have any. */
import { watch } from 'vue'
import { crmApi } from '@/api/crm'
import type { ReplyCall } from '@/api/factories'
import type { ContactsRecord } from '@/api/records'
import type { ArrivalPlanRecord, ArrivalRecord } from '@/components/crm/CollectionLists.vue'
import type { InvoiceRecord } from '@/components/crm/invoices'
import type { RecordDetail } from '@/mixins/records/recordDetail'
import { loadable } from '@/mixins/server/loaded'
import type { Params } from '@/shell/address'
import { isAgreed, type ContractDetail } from './contractRecord'

export function useContractLists(detail: RecordDetail<ContractDetail>) {
  const under = <Row>(
    call: ReplyCall<[query?: Params]>,
    canHave: (contract?: ContractDetail) => boolean = isAgreed,
  ) =>
    loadable(
      async () => (canHave(detail.record) ? call<Row[]>({ contractId: detail.id }) : { code: 200, data: [] }),
      { keeps: true },
    )

  const lists = {
    contacts: under<ContactsRecord>(crmApi.getContactsByContract, contract => Boolean(contract?.customerId)),
    arrivals: under<ArrivalRecord>(crmApi.getContractArrivalList),
    plans: under<ArrivalPlanRecord>(crmApi.getContractArrivalPlanList),
    invoices: under<InvoiceRecord>(crmApi.getContractInvoiceList),
  }
  watch(
    // without an answer each of them says for itself that it could not be loaded
    () => detail.record ?? detail.state === 'failed',
    isAnswered => isAnswered && Object.values(lists).forEach(list => void list.load()),
  )
  return lists
}
