/** What can be done with a contract. */
import { crmApi } from '@/api/crm'
import type { RecordAction } from '@/components/record/actions'
import { contractText } from '@/config/businessTypes'
import { records } from '@/config/records'
import type { RecordDetail } from '@/mixins/records/recordDetail'
import { jurisdiction } from '@/store/rights'
import { navigateTo } from '@/util/navigate'
import { isAgreed, type ContractDetail } from './contractRecord'

/**
 * Takes `id` and `start` once and returns a function that works the list out anew from the
 * contract it is given, so the actions follow its current state.
 */
export function useContractActions({ id, start }: RecordDetail<ContractDetail>, bindContacts: () => void) {
  return (contract: ContractDetail): RecordAction[] => {
    // With neither right nothing is offered at all. Following up names no authority of its own, so
    // this check alone guards it.
    if (!jurisdiction('crm/contract:update') && !jurisdiction('crm/contract:del')) return []
    const { customerId, isCancelled } = contract
    // Holds for every status but 1, and so also for a contract without a status.
    const isOpen = isAgreed(contract)
    return [
      {
        type: 'follow',
        text: '跟进',
        show: isOpen,
        run: () =>
          navigateTo(records.follow.form, {
            objectId: id,
            customerId,
            dataType: 'contract',
            isTransferPlan: 'true',
          }),
      },
      {
        type: 'void',
        text: '作废',
        icon: 'fangqi-01',
        authority: 'crm/contract:invalid',
        show: !isCancelled && contract.status === 2,
        // Offered in status 2 only, and no longer once the contract is cancelled.
        run: () =>
          start({
            ask: `确认作废${contractText}？`,
            send: () => crmApi.cancelCancelled({ id }),
            done: '作废成功',
          }),
      },
      {
        type: 'edit',
        authority: 'crm/contract:update',
        show: isOpen && !isCancelled,
        // A cancelled contract can no longer be edited, though it can still be followed up and
        // bound to contacts.
        run: () => navigateTo('/crm/pages/newContract/newContract', { id }),
      },
      {
        type: 'bind',
        text: '绑定联系人',
        icon: 'customer1',
        authority: 'crm/contract:update',
        show: isOpen,
        run: bindContacts,
      },
      {
        type: 'del',
        authority: 'crm/contract:del',
        // Without a `show` condition, so deleting does not depend on status or cancellation, only
        // on the right. The request takes a list of ids, hence the array around the single one.
        run: () =>
          start({
            ask: `确认删除该${contractText}？`,
            deletes: true,
            send: () => crmApi.deletContract([id]),
            done: '删除成功',
            leave: [{ key: 'getDataList' }],
          }),
      },
    ]
  }
}
