/** Money that a customer paid, or is to pay, as its detail screens get it. */
import { contractText } from '@/config/businessTypes'
import type { Code } from '@/config/vocabulary'
import type { DetailRecord } from '@/mixins/records/recordDetail'
import type { Amount } from '@/util/money'
import { orDash, timeText } from '@/util/shownText'
import type { CardLine } from '../record/CardRow.vue'
import type { InfoRow } from '../record/InfoRows.vue'

/** Whose it is. */
export interface Payment extends DetailRecord {
  customerId?: string
  customerName?: string
  contractId?: string
  contractName?: string
  money?: Amount
  generateNum?: string
  /** The day on which it came in, or is to. */
  arrivalTime?: string
  arrivalWay?: Code
  /** The company's own account. */
  companyInvoiceId?: string
  companyInvoiceName?: string
  remark?: string
  userName?: string
  creatorName?: string
  createTime?: string
  updateTime?: string
}

type Owned = Pick<Payment, 'customerId' | 'customerName' | 'contractId' | 'contractName'>

export const ownerLines = (payment?: Owned): CardLine[] => [
  { label: '所属客户', text: payment?.customerName, type: 'customer', id: payment?.customerId },
  { label: `所属${contractText}`, text: payment?.contractName, type: 'contract', id: payment?.contractId },
]

export const writerRows = ({ userName, creatorName, createTime, updateTime }: Payment): InfoRow[] => [
  ['负责人', orDash(userName)],
  ['创建人', creatorName],
  ['创建时间', timeText(createTime, 'MM/DD HH:mm')],
  ['最后更新时间', timeText(updateTime, 'MM/DD HH:mm:ss')],
]
