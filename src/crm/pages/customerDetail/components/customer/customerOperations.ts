/*
 * Describes the requests that change a customer or its invoice data, and hands them with the
 * general `reload` to `useRecordActions`. What an operation needs beyond the customer's id, such
 * as a colleague or a reason, arrives as the argument of its `send`. Deleting an invoice title or
 * a recipient names the `load` of its own list, so the lists have to exist before this is called.
 */
import { crmApi } from '@/api/crm'
import { useRecordActions } from '@/mixins/recordActions'
import type { CustomerLists } from './customerLists'

export interface Colleague {
  id: string
  name: string
}

/** What is done to a customer, and to whom its invoices name, in one request. */
export const useCustomerOperations = (id: string, lists: CustomerLists, reload: () => void) =>
  useRecordActions(
    {
      delete: {
        ask: '确认删除客户？',
        // The endpoint expects an array of ids, even for one customer.
        send: () => crmApi.deletCustomer([id]),
        done: '删除成功',
        leave: [{ key: 'getDataList' }],
      },
      get: { ask: '确认领取客户？', send: () => crmApi.drawCustomer({ id }), done: '领取成功' },
      deal: { ask: '确认成交？', send: () => crmApi.customerMake({ id }) },
      transfer: {
        ask: ({ name }: Colleague) => `确认将客户转移到【${name}】？`,
        send: (user: Colleague) => crmApi.moveCustomerUser({ id, userId: user.id }),
        done: '转移成功',
        isSilent: true,
      },
      allocation: {
        ask: ({ name }: Colleague) => `确认将客户分配到【${name}】？`,
        send: (user: Colleague) => crmApi.customerAssign({ id, userId: user.id }),
        done: '分配成功',
        isSilent: true,
      },
      giveup: {
        // Has no question of its own; the reason is handed in as text and sent as it comes.
        send: (reason: string) => crmApi.abandonCustomer({ id, reason }),
        done: '操作成功',
        isSilent: true,
      },
      invoiceInfo: {
        ask: '确认删除开票信息？',
        // Takes the id of the invoice title, not that of the customer.
        send: (titleId: string) => crmApi.delInvoiceInfo(titleId),
        done: '删除成功',
        reload: lists.invoiceTitles.load,
      },
      invoiceRecipients: {
        ask: '确认删除开票收件人？',
        send: (recipientId: string) => crmApi.delInvoiceRecipients(recipientId),
        done: '删除成功',
        reload: lists.recipients.load,
      },
    },
    reload,
  )

export type CustomerOperations = ReturnType<typeof useCustomerOperations>
