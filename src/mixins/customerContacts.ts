/** The contacts of the customer that is chosen in a form. */
import { crmApi } from '@/api/crm'
import { titleReader, type ListedRecord } from './businessRecords'
import { readRows } from './loaded'

export const contactsOf =
  (more: { isClueTo?: number } = {}) =>
  async (customerId: string) => {
    const titleOf = await titleReader('contacts')
    return readRows(crmApi.getCustomerContactsList<ListedRecord[]>({ customerId, ...more }), record => ({
      id: record.id,
      name: titleOf(record),
    }))
  }
