import { shallowRef } from 'vue'
import { coreApi } from '@/api/core'
import { latestOnly, orNothing } from '@/util/requests'

export interface OpportunityChoice {
  id: string
  name?: string
  /** Stands in for a missing name. */
  content?: string
}

/** The opportunities of the customer that is chosen in a form. */
export function useOpportunityState() {
  const opportunityList = shallowRef<OpportunityChoice[]>([])
  const newRequest = latestOnly()

  async function getOpportunity(customerId?: string): Promise<void> {
    const isLatest = newRequest()
    opportunityList.value = []
    if (!customerId) return
    const reply = await orNothing(coreApi.getCustomerOpportunityList<OpportunityChoice[]>({ customerId }))
    if (isLatest()) opportunityList.value = reply?.data.data ?? []
  }

  return { opportunityList, getOpportunity }
}
