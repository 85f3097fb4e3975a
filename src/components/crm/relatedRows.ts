/** What the records that hang on another one say of themselves there. */
import type {
  ContactsRecord,
  ContractRecord,
  OpportunityRecord,
  QuotationRecord,
  TicketRecord,
} from '@/api/records'
import { contractText } from '@/config/businessTypes'
import { records } from '@/config/records'
import { priorityData, ticketStatusData } from '@/config/statuses'
import { lookup } from '@/config/vocabulary'
import type { RecordValues } from '@/mixins/records/recordValues'
import type { Params } from '@/shell/address'
import { orDash, timeText } from '@/util/shownText'
import type { RelatedRow } from '../record/LinkRow.vue'

/**
 * Takes the field definitions first and returns the function that turns one contact into a row.
 * `query` is spread after `id`, so an `id` in it would replace the contact's own. A label falls
 * back to the fixed word when the field is unknown or its name is empty.
 */
export const contactRow =
  (fields: RecordValues, query?: Params) =>
  (contact: ContactsRecord): RelatedRow => ({
    title: fields.text(contact, 'name'),
    to: records.contacts.detail,
    query: { id: contact.id, ...query },
    lines: [
      `${fields.fieldOf('mobile')?.name || '手机'}: ${orDash(fields.text(contact, 'mobile'))}`,
      `${fields.fieldOf('phone')?.name || '电话'}: ${orDash(fields.text(contact, 'phone'))}`,
    ],
  })

/**
 * Keyed by the stage's shown name. `stageStatus` spreads an entry over its default, so 赢单 gets the
 * icon and green in place of blue, while a stage not listed here spreads `undefined` and stays
 * blue.
 */
const ends: Partial<Record<string, RelatedRow['status']>> = {
  赢单: { icon: 'success', style: { color: '#00C185' } },
  输单: { icon: 'cross', style: { color: '#F25847' } },
}

/** The sales stage of an opportunity: won, lost, or on its way. */
export const stageStatus = (text?: string): RelatedRow['status'] => ({
  text,
  style: { color: 'var(--blue)' },
  ...ends[text ?? ''],
})

/**
 * An opportunity without a `processName` still gets a status: blue, with no text.
 */
export const opportunityRow =
  (fields: RecordValues) =>
  (opportunity: OpportunityRecord): RelatedRow => ({
    title: fields.raw(opportunity, 'name'),
    to: records.opportunity.detail,
    query: { id: opportunity.id },
    status: stageStatus(opportunity.processName),
    lines: [`预算金额: ￥${fields.money(opportunity)}`, `创建时间: ${timeText(opportunity.createTime)}`],
  })

/**
 * The amount's label is built from `contractText`, so it follows the configured word for a
 * contract.
 */
export const contractRow =
  (fields: RecordValues) =>
  (contract: ContractRecord): RelatedRow => ({
    title: fields.text(contract, 'name'),
    to: records.contract.detail,
    query: { id: contract.id },
    lines: [`${contractText}金额: ￥${fields.money(contract)}`, `创建时间: ${timeText(contract.createTime)}`],
  })

/** Of an opportunity, which need not be named again. */
export const ownQuotationRow = (quotation: QuotationRecord): RelatedRow => ({
  ...quotationRow(quotation),
  lines: [
    `最后跟进时间: ${timeText(quotation.lastFollowTime, 'MM/DD HH:mm')}`,
    `创建时间: ${timeText(quotation.createTime)}`,
  ],
})

/**
 * `ownQuotationRow` starts from this row and replaces `lines` as a whole: a change to the title or
 * the target reaches both, a new line here does not.
 */
export const quotationRow = (quotation: QuotationRecord): RelatedRow => ({
  title: orDash(quotation.generateNum),
  to: records.quotation.detail,
  query: { id: quotation.id },
  lines: [`所属商机: ${orDash(quotation.opportunityName)}`, `创建时间: ${timeText(quotation.createTime)}`],
})

export function ticketRow(ticket: TicketRecord): RelatedRow {
  // The defaults apply to `undefined` only. With neither type name nor number the title is just "-
  // "; with 维修 and 12 it is "维修- 12".
  const { id, ticketTemplateTypeName = '', ticketNum = '', reviewStatus, priority, creatorUser } = ticket
  // A review status that the table lacks leaves both text and style undefined, and the row is
  // still built.
  const status = lookup(ticketStatusData, reviewStatus)
  return {
    title: `${ticketTemplateTypeName}- ${ticketNum}`,
    to: records.ticket.detail,
    query: { id },
    status: { text: status?.title, style: status?.style },
    lines: [`优先级：${lookup(priorityData, priority) ?? ''}`, `创建人：${orDash(creatorUser?.name)}`],
  }
}
