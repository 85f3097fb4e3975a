import type { Amount } from '@/util/money'
import { orDash } from '@/util/shownText'
import type { InfoBlock } from '../record/InfoRows.vue'

export interface InvoiceRecord {
  id: string
  contractId?: string
  contractName?: string
  generateNum?: string
  money?: Amount
  type?: string
  /** 2: the invoice is made out. */
  makeStatus?: number
}

export interface InvoiceGroup {
  contractId: string
  name: string
  list: InvoiceRecord[]
}

/** One group for each contract, in the order in which the contracts first appear. */
export function groupByContract(invoices: InvoiceRecord[]): InvoiceGroup[] {
  const groups = new Map<string, InvoiceGroup>()
  for (const invoice of invoices) {
    const { contractId = '', contractName: name = '' } = invoice
    const group = groups.get(contractId) ?? { contractId, name, list: [] }
    group.list.push(invoice)
    groups.set(contractId, group)
  }
  return [...groups.values()]
}

/** To whom a paper invoice is sent. */
export type InvoiceRecipient = Partial<Record<'name' | 'phone' | 'email' | 'address', string>>

export const recipientBlock = (recipient?: InvoiceRecipient | null): InfoBlock => ({
  title: '邮寄信息',
  rows: [
    ['收件人姓名', orDash(recipient?.name)],
    ['收件人电话', orDash(recipient?.phone)],
    ['收件人邮箱', orDash(recipient?.email)],
    ['收件人地址', orDash(recipient?.address)],
  ],
})
