/** What an invoice is made out with, and where it is sent: typed, or taken from what the customer has stored. */
import { shallowReactive, watch } from 'vue'
import { crmApi } from '@/api/crm'
import type { Reply } from '@/common/reply'
import type { InvoiceRecipient } from '@/components/crm/invoices'
import { useFixedForm, type FixedField } from '@/mixins/forms/fixedForm'
import { useLoadedFor } from '@/mixins/server/loaded'

interface Source {
  customerId: () => string | undefined
  /** The only set that a customer has stored is taken at once. */
  fillsIn: () => boolean
}

interface Kind<Texts, Stored> {
  blank: Texts
  fields: readonly FixedField<Texts>[]
  request: (query: { customerId: string }) => Promise<Reply<Stored[]>>
  /** The texts that go by other names there. */
  read?: (stored: Stored) => Partial<Texts>
}

function useTexts<Texts extends object, Stored extends { id: string }>(
  { customerId, fillsIn }: Source,
  { blank, fields, request, read }: Kind<Texts, Stored>,
) {
  const texts = shallowReactive({ ...blank }) as Texts
  const form = useFixedForm(texts, fields)

  function take({ id: _id, ...stored }: Stored): void {
    Object.assign(texts, blank, read?.(stored as Stored), stored)
  }

  /** What is typed while the customer's are on their way stands. */
  let before = { ...texts }
  watch(customerId, () => (before = { ...texts }), { flush: 'sync' })
  const isUntouched = () => fields.every(({ key }) => texts[key] === before[key])

  const stored = useLoadedFor(customerId, id => request({ customerId: id }))
  watch(
    () => stored.value.data,
    list => fillsIn() && list?.length === 1 && isUntouched() && take(list[0]!),
  )
  return { texts, form, stored, take }
}

/** Any number will do: only the office reads it. */
const phone = { key: 'phone', kind: 'phone', check: (): false => false } as const

const noTitle = {
  invoiceRise: '',
  payTaxesNumber: '',
  openingBank: '',
  openingAccount: '',
  phone: '',
  openingAddress: '',
}

export const useInvoiceTitle = (source: Source) =>
  useTexts(source, {
    blank: noTitle,
    fields: [
      { key: 'invoiceRise', label: '抬头', hint: '请输入抬头' },
      { key: 'payTaxesNumber', label: '纳税识别号', hint: '请输入纳税识别号' },
      { key: 'openingBank', label: '开户行', hint: '请输入开户行' },
      { key: 'openingAccount', label: '开户行账号', hint: '请输入开户行账号' },
      { ...phone, label: '电话', hint: '请输入电话' },
      { key: 'openingAddress', label: '地址', hint: '请输入地址' },
    ],
    request: crmApi.getCustomerInvoiceList<
      (Partial<typeof noTitle> & { id: string; customerName?: string })[]
    >,
    read: ({ customerName }) => ({ invoiceRise: customerName }),
  })

export const useInvoiceRecipient = (source: Source) =>
  useTexts(source, {
    blank: { name: '', phone: '', email: '', address: '' },
    fields: [
      { key: 'name', label: '收件人姓名', hint: '请输入收件人姓名' },
      { ...phone, label: '收件人电话', hint: '请输入收件人电话' },
      { key: 'email', label: '收件人邮箱', hint: '请输入收件人邮箱' },
      { key: 'address', label: '收件人地址', hint: '请输入收件人地址' },
    ],
    request: crmApi.getInvoiceRecipientsList<(InvoiceRecipient & { id: string })[]>,
  })
