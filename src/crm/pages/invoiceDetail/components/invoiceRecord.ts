import type { InvoiceRecipient } from '@/components/crm/invoices'
import type { Attachment } from '@/components/record/AttachmentRow.vue'
import type { Code } from '@/config/vocabulary'
import type { InfoBlock } from '@/components/record/InfoRows.vue'
import { fieldsInOrder, type DetailRecord } from '@/mixins/records/recordDetail'
import type { DefineFormContentVo, DefineFormVo } from '@/util/defineForm/model'
import type { Amount } from '@/util/money'

/** A request for an invoice as its detail screen gets it. */
export interface InvoiceDetail extends DetailRecord {
  money?: Amount
  /** 2: the invoice has been written. */
  makeStatus?: number
  customerId?: string
  customerName?: string
  contractId?: string
  contractName?: string
  generateNum?: string
  /** When it was to be written, and when it was. */
  makeTime?: string
  realityMakeTime?: string
  makeItem?: Code
  invoiceType?: Code
  type?: Code
  makeNum?: string
  logisticNum?: string
  remark?: string
  userName?: string
  creatorUser?: { name?: string } | null
  createTime?: string
  updateTime?: string
  uploadFileList?: Attachment[] | null
  contractDetailVoList?: DefineFormContentVo[] | null
  defineFormVoList?: DefineFormVo[] | null
  invoice?: Partial<
    Record<
      'invoiceRise' | 'payTaxesNumber' | 'openingBank' | 'openingAccount' | 'phone' | 'openingAddress',
      string
    >
  > | null
  invoiceRecipients?: InvoiceRecipient | null
}

/** What the company wants to know of an invoice: values and definitions come apart, and without a layout. */
export function invoiceFields({ id, contractDetailVoList, defineFormVoList }: InvoiceDetail): InfoBlock[] {
  const values = (contractDetailVoList ?? []).flatMap(entry => {
    const defineFormVo = defineFormVoList?.find(field => field.id === entry.defineFormId)
    return defineFormVo ? { ...entry, defineFormVo } : []
  })
  return values.length ? [{ fields: fieldsInOrder(id, values) }] : []
}
