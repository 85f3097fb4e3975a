/** The contacts of the customer that is chosen in a form. */
import { crmApi } from '@/api/crm'
import { titleReader, type ListedRecord } from '@/mixins/records/businessRecords'
import { readRows } from '@/mixins/server/loaded'

export const contactsOf =
  (more: { isClueTo?: number } = {}) =>
  async (customerId: string) => {
    const titleOf = await titleReader('contacts')
    return readRows(crmApi.getCustomerContactsList<ListedRecord[]>({ customerId, ...more }), record => ({
      id: record.id,
      name: titleOf(record),
    }))
  }
