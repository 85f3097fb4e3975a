/** The contacts of the customer that is chosen in a form. */
import { crmApi } from '@/api/crm'
import { titleReader, type ListedRecord } from './businessRecords'
import { bodyOf } from './loaded'

export const contactsOf =
  (more: { isClueTo?: number } = {}) =>
  async (customerId: string) => {
    const [titleOf, reply] = await Promise.all([
      titleReader('contacts'),
      crmApi.getCustomerContactsList<ListedRecord[]>({ customerId, ...more }),
    ])
    const { data, ...envelope } = bodyOf(reply)
    return { ...envelope, data: data?.map(record => ({ id: record.id, name: titleOf(record) })) }
  }
