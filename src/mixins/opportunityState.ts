import { shallowRef } from 'vue'
import { coreApi } from '@/api/core'

export interface OpportunityChoice {
  id: string
  name?: string
  /** Stands in for a missing name. */
  content?: string
}

/** The opportunities of the customer that is chosen in a form. */
export function useOpportunityState() {
  const opportunityList = shallowRef<OpportunityChoice[]>([])
  let asked = 0

  async function getOpportunity(customerId?: string): Promise<void> {
    const number = ++asked
    opportunityList.value = []
    if (!customerId) return
    const reply = await coreApi
      .getCustomerOpportunityList<OpportunityChoice[]>({ customerId })
      .catch(() => null)
    if (number === asked) opportunityList.value = reply?.data.data ?? []
  }

  return { opportunityList, getOpportunity }
}
