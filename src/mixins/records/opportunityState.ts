import { coreApi } from '@/api/core'
import { readRows, useLoadedFor } from '@/mixins/server/loaded'
import { delHtmlTag } from '@/util/richText'

export interface OpportunityChoice {
  id: string
  name: string
  /** The stage that it has reached. */
  processId?: string
  /** In thousandths. */
  money?: number | null
}

/** Some go by their content alone. */
type Listed = Partial<OpportunityChoice> & { id: string; content?: string | null }

const opportunitiesOf = (customerId: string) =>
  readRows(
    coreApi.getCustomerOpportunityList<Listed[]>({ customerId }),
    ({ name, content, ...row }): OpportunityChoice => ({ ...row, name: name || delHtmlTag(content) }),
  )

/** The opportunities of the customer that is chosen in a form. */
export const useOpportunityState = (customerId: () => string | undefined) =>
  useLoadedFor<OpportunityChoice[]>(customerId, opportunitiesOf)
