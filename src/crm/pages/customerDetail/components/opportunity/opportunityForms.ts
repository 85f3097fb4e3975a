/** The screens that open from an opportunity, with what they are told of it. */
import { records } from '@/config/records'
import type { RecordDetail } from '@/mixins/records/recordDetail'
import { navigateTo } from '@/util/navigate'
import type { OpportunityDetail } from './opportunityRecord'

export function useOpportunityForms(detail: RecordDetail<OpportunityDetail>) {
  const { id } = detail

  // Waits for the record before it opens the form, because the new contract or quotation needs the
  // customer's id and name.
  async function create(kind: 'contract' | 'quotation') {
    const record = await detail.now()
    // Without a record nothing opens.
    if (!record) return
    const { customerId, customerName } = record
    // Both kinds must have an entry here, since the lookup below takes the kind as its key.
    const address = {
      contract: '/crm/pages/newContract/newContract',
      quotation: records.quotation.form,
    } as const
    navigateTo(address[kind], {
      opportunityId: id,
      opportunityName: detail.name,
      customerId,
      customerName,
    })
  }

  function writeFollowup() {
    // Takes the record as it stands and doesn't wait: before it has loaded, the screen still
    // opens, with the customer and the stage undefined.
    const { customerId, processId, processName } = detail.record ?? {}
    navigateTo('/crm/pages/newFollowupRecord/newFollowupRecord', {
      customerId,
      customerName: detail.name,
      processId,
      processName,
      dataType: 'opportunity',
      dataId: id,
      objectId: id,
      isTransferPlan: 'true',
    })
  }

  return { create, writeFollowup, edit: () => navigateTo(records.opportunity.form, { id }) }
}
