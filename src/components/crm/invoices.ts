import type { Amount } from '@/util/money'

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
