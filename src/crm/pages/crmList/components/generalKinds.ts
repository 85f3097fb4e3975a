/** The kinds of records that the general list shows, by the name in its address. */
import { crmApi } from '@/api/crm'
import type { ReplyCall } from '@/api/factories'
import type { ListQuery, PageResult } from '@/common/reply'
import type { CardText } from '@/components/record/RecordCard.vue'
import { t } from '@/config/i18n'
import type { RecordName } from '@/config/records'
import { commonStatus, contractStatus, invoicingType, statusData } from '@/config/statuses'
import { lookup } from '@/config/vocabulary'
import type { Params } from '@/shell/address'
import type { FieldReader } from '@/util/defineForm/values'
import type { Chip, FilterSection } from '@/util/filters'
import { priceText } from '@/util/money'
import { delHtmlTag } from '@/util/richText'
import { orDash, timeText } from '@/util/shownText'

/** What any of the kinds may tell beside its own fields. */
export interface GeneralRecord {
  id: string
  name?: string
  nameInitial?: string
  customerName?: string | null
  contractName?: string | null
  generateNum?: string
  userVo?: { name?: string } | null
  lastFollowTime?: string | null
  type?: string | number
  isCancelled?: number
  money?: number | null
  creatorName?: string
  creatorUser?: { name?: string } | null
  approvalTemplateTypeName?: string
  followVo?: { content?: string; nextContactTime?: string } | null
}

/**
 * One entry tells the general list how to fetch, narrow and draw a kind of record. The optional
 * members are for kinds that differ from the plain case.
 */
export interface GeneralKind {
  title: () => string
  record: RecordName
  request: ReplyCall<[query: ListQuery], PageResult>
  /** What the request is told beside what all are told. */
  base?: object
  /** The form whose fields stand in the rows. */
  form?: 'customer' | 'contacts' | 'contract'
  isSearched?: boolean
  /** The right that creating one needs here, in place of the kind's own. */
  formRight?: string
  /**
   * Works out from a record what its detail screen is told in the address.
   */
  detailQuery?: (record: GeneralRecord) => Params
  /** What it can be narrowed by, beside its fields and the day of creation. */
  sections: () => FilterSection[]
  /**
   * Gets the record and a reader for its defined fields, and returns the texts of its card.
   */
  row?: (record: GeneralRecord, fields: FieldReader) => CardText
}

/**
 * Turns a table of names into chips, in the order of `ids`. Entries may be plain texts or objects
 * with a title. Passing `ids` picks a part of the table, and an id that the table lacks gives a
 * chip with an empty name.
 */
const chips = (
  table: Partial<Record<string, string | { title: string }>>,
  ids = Object.keys(table),
): Chip[] =>
  ids.map(id => {
    const entry = table[id] ?? ''
    return { id, name: typeof entry === 'string' ? entry : entry.title }
  })

const statusSection = (statuses: Chip[]): FilterSection => ({
  key: 'status',
  title: '状态',
  kind: 'several',
  asTapped: true,
  chips: statuses,
})
/**
 * One section shared by the contacts, invoices, approvals and follow-ups, so a change to it shows
 * in all four.
 */
const reviewed = statusSection(chips(commonStatus))

const SHORT = 'MM-DD HH:mm'

/**
 * The keys are the names used in the address, so renaming one breaks links to that list.
 * `satisfies` checks each entry while keeping the exact keys known to the type.
 */
export const generalKinds = {
  customer: {
    // A function, so the text is looked up when the title is shown and not when the module loads.
    title: () => t('crm.customer'),
    record: 'customer',
    request: crmApi.getCustomerList,
    form: 'customer',
    isSearched: true,
    // Just these three statuses are offered, whatever else the table holds.
    sections: () => [statusSection(chips(statusData, ['1', '3', '4']))],
    // Name and type are defined fields and go through the reader; the person in charge and the
    // last follow-up are plain members of the record.
    row: (customer, { text }) => ({
      title: text(customer, 'name'),
      lines: [
        `${t('crm.customerType')}: ${text(customer, 'type')}`,
        `${t('crm.personInCharge')}: ${customer.userVo?.name ?? ''}`,
        `${t('crm.lastTime')}: ${timeText(customer.lastFollowTime, SHORT)}`,
      ],
    }),
  },
  contacts: {
    title: () => t('crm.contacts'),
    record: 'contacts',
    request: crmApi.getContactsList,
    form: 'contacts',
    isSearched: true,
    sections: () => [reviewed],
    // The customer's name is a plain member that may be null, hence the empty text, while the role
    // is a defined field.
    row: (contact, { text }) => ({
      title: text(contact, 'name'),
      lines: [
        `${t('crm.belongCustomer')}: ${contact.customerName ?? ''}`,
        `${t('crm.role')}: ${text(contact, 'role')}`,
      ],
    }),
  },
  invoice: {
    title: () => t('crm.invoice'),
    record: 'invoice',
    request: crmApi.getInvoiceList,
    base: { type: [] },
    // The type sits beside the status here, and `base` gives it an empty list to start from.
    sections: () => [
      reviewed,
      { key: 'type', title: t('crm.billingType'), kind: 'several', chips: chips(invoicingType) },
    ],
    // The badge appears for the number 1 alone. An unknown type leaves its line with the label and
    // no value.
    row: invoice => ({
      title: invoice.customerName ?? '',
      badge: invoice.isCancelled === 1 ? t('crm.status') : undefined,
      lines: [
        `${t('crm.relatedFinalContract')}: ${invoice.contractName ?? ''}`,
        `${t('crm.billingType')}: ${lookup(invoicingType, invoice.type) ?? ''}`,
        priceText(invoice.money),
      ],
    }),
  },
  ReceiptInformation: {
    title: () => t('crm.ReceiptInformation'),
    record: 'arrival',
    request: crmApi.getArrivalList,
    base: { source: [] },
    sections: () => [
      {
        key: 'source',
        title: '导入方式',
        kind: 'several',
        chips: chips({ api: '接口导入', user: '手动导入' }),
      },
    ],
  },
  contract: {
    title: () => t('crm.contract'),
    record: 'contract',
    request: crmApi.getContractList,
    form: 'contract',
    isSearched: true,
    formRight: 'crm/contract/template:add',
    // Type 1 opens the detail plainly and any other type adds `pageType`. The comparison is
    // strict, so a type that came as the text '1' would count as another.
    detailQuery: ({ type }) => (type === 1 ? {} : { pageType: 'finally' }),
    sections: () => [statusSection(chips(contractStatus, ['1', '2', '3', '4']))],
    // A contract whose number field is empty shows its `generateNum` instead, and one without an
    // amount shows ￥0.
    row: (contract, { text }) => ({
      title: text(contract, 'name'),
      lines: [
        `${t('crm.contractNo')}: ${text(contract, 'number') || (contract.generateNum ?? '')}`,
        `${t('crm.belongCustomer')}: ${contract.customerName ?? ''}`,
        `${t('crm.contractPrice')}: ${text(contract, 'money') || '￥0'}`,
      ],
    }),
  },
  approvalForm: {
    title: () => t('crm.approvalFormTitle'),
    record: 'approval',
    request: crmApi.getApprovalList,
    base: { type: 1 },
    isSearched: true,
    sections: () => [reviewed],
    // This kind names no `form`, so the card is made from plain members of the record alone.
    row: approval => ({
      title: approval.name ?? '',
      lines: [
        `${t('crm.templateType')}: ${approval.approvalTemplateTypeName ?? ''}`,
        `${t('crm.creater')}: ${approval.creatorUser?.name ?? ''}`,
      ],
    }),
  },
  follow: {
    title: () => '跟进记录',
    record: 'follow',
    request: crmApi.getFollowPageList,
    sections: () => [reviewed],
    // Content is stored with markup, which is stripped for the title. If no text is left, as with
    // a lone picture, the title says [图片]; without a `followVo` it stays empty. A missing next
    // contact time goes through `orDash`.
    row: ({ followVo, customerName, creatorName }) => ({
      title: followVo ? delHtmlTag(followVo.content) || '[图片]' : '',
      lines: [
        `${t('crm.belongCustomer')}: ${customerName ?? ''}`,
        `${t('crm.creator')}: ${creatorName ?? ''}`,
        `${t('crm.contactTime')}: ${orDash(timeText(followVo?.nextContactTime, SHORT))}`,
      ],
    }),
  },
} satisfies Record<string, GeneralKind>
