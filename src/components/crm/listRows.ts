/** What each kind of record says of itself in a list, and among the results of a search. */
import type {
  ChannelRecord,
  ClueRecord,
  CollectionRecord,
  ContactsRecord,
  ContractRecord,
  CustomerRow,
  FollowRecord,
  MakeInvoiceRecord,
  OpportunityRecord,
  QuotationLineRecord,
  QuotationRecord,
} from '@/api/records'
import { contractText } from '@/config/businessTypes'
import { t } from '@/config/i18n'
import { records, type RecordKind } from '@/config/records'
import { circleStatus, clueStatus } from '@/config/statuses'
import { lookup } from '@/config/vocabulary'
import type { FieldReader } from '@/util/defineForm/values'
import { priceText } from '@/util/money'
import { delHtmlTag } from '@/util/richText'
import { orDash, timeText } from '@/util/shownText'
import type { CardText } from '../record/RecordCard.vue'
import { stageStatus } from './relatedRows'

/**
 * The reader gives a field's text and its label. Where a label may be missing, the rows below fall
 * back on a fixed or translated one.
 */
type Describe<Row> = (record: Row, fields: FieldReader) => CardText

const SHORT = 'MM/DD HH:mm'
/** As it has always read here. */
const SPACED = 'MM/DD HH: mm'
const LONG = 'yyyy-MM-DD HH:mm:ss'

const owner = (name = '') => `${t('crm.personInCharge')}: ${name}`
/**
 * Most rows take the short pattern; customers pass their own, with a dash in the date.
 */
const lastFollow = (time?: string, pattern = SHORT) => `${t('crm.lastTime')}: ${timeText(time, pattern)}`

/**
 * Only these two states have a colour of their own; clueRow shows the others in blue.
 */
const clueColors: Partial<Record<number, string>> = { 1: '#ffb71e', 3: '#06c47a' }

const clueRow: Describe<ClueRecord> = (clue, { text }) => {
  // A status that the table does not know has no title, and the card then shows no status at all
  // rather than an empty one. The colour is looked up only once a title is found, so the status is
  // there by then.
  const title = lookup(clueStatus, clue.status)?.title
  return {
    title: text(clue, 'name'),
    status: title ? { text: title, style: { color: clueColors[clue.status!] ?? 'var(--blue)' } } : undefined,
    lines: [
      owner(clue.userName),
      lastFollow(clue.lastFollowTime),
      `领取时间: ${timeText(clue.drawTime, SPACED)}`,
    ],
  }
}

/**
 * Unlike clueRow it names no owner and no status, and tells when the clue was given up instead of
 * when it was taken.
 */
const pooledClueRow: Describe<ClueRecord> = (clue, { text }) => ({
  title: text(clue, 'name'),
  lines: [lastFollow(clue.lastFollowTime), `放弃时间: ${timeText(clue.abandonTime, SPACED)}`],
})

/**
 * Anything but 1 reads as 未成交, a missing isMake included.
 */
const customerRow: Describe<CustomerRow> = (customer, { text, label }) => ({
  title: text(customer, 'name'),
  status:
    customer.isMake === 1
      ? { text: '已成交', style: { color: 'var(--text-second)' } }
      : { text: '未成交', style: { color: 'var(--blue)' } },
  lines: [
    `${label('grade') ?? t('crm.customerGrade')}: ${orDash(text(customer, 'grade'))}`,
    owner(customer.userVo?.name),
    lastFollow(customer.lastFollowTime, 'MM-DD HH:mm'),
  ],
})

/**
 * A label is replaced only when it is missing, the number also when it is empty: a contact without
 * one reads 暂无.
 */
const contactRow: Describe<ContactsRecord> = (contact, { text, label }) => ({
  title: text(contact, 'name'),
  badge: contact.isLegalPerson === 1 ? '法人' : undefined,
  lines: [
    `${t('crm.belongCustomer')}: ${contact.customerName ?? ''}`,
    `${label('mobile') ?? '手机'}：${text(contact, 'mobile') || '暂无'}`,
  ],
})

const opportunityRow: Describe<OpportunityRecord> = (opportunity, { text }) => ({
  title: text(opportunity, 'name'),
  status: stageStatus(opportunity.processName),
  lines: [
    `所属客户: ${opportunity.customerName ?? ''}`,
    owner(opportunity.userName),
    lastFollow(opportunity.lastFollowTime),
  ],
})

/**
 * Read from the record alone, without the field reader. A missing opportunity goes through orDash,
 * while a missing customer leaves the line empty after its label.
 */
const quotationRow: Describe<QuotationRecord> = quotation => ({
  title: quotation.generateNum ?? '',
  lines: [
    `所属客户: ${quotation.customerName ?? ''}`,
    `所属商机: ${orDash(quotation.opportunityName)}`,
    `创建时间: ${timeText(quotation.createTime, SHORT)}`,
  ],
})

const channelRow: Describe<ChannelRecord> = (channel, { text }) => ({
  title: text(channel, 'name'),
  lines: [owner(channel.userName), `${t('crm.createTime')}: ${timeText(channel.createTime, SHORT)}`],
})

/**
 * Text and colour by status. A number that is not here gives a contract no status on its card.
 */
const contractStatuses: Partial<Record<number, [text: string, color: string]>> = {
  1: ['待审核', '#FFAE00'],
  2: ['审核通过', '#8748E4'],
  3: ['审核驳回', '#FF3D3A'],
  4: ['已转终版', '#10C6B3'],
  5: ['待开通', '#39dae4'],
  6: ['已开通', '#337AB7'],
}

const contractRow: Describe<ContractRecord> = (contract, fields) => {
  // Being cancelled goes before any status: a cancelled contract with status 2 reads 已作废 in grey,
  // not 审核通过. A missing status is looked up as 0, which the table lacks, so the empty list leaves
  // the text undefined and the card without a status.
  const [text, color] = contract.isCancelled
    ? ['已作废', '#6f737e']
    : (contractStatuses[contract.status ?? 0] ?? [])
  return {
    title: fields.text(contract, 'name'),
    status: text ? { text, style: { color } } : undefined,
    lines: [
      `${t('crm.contractNo')}: ${contract.generateNum ?? ''}`,
      `${t('crm.belongCustomer')}: ${contract.customerName ?? ''}`,
      `${t('crm.contractPrice')}: ${fields.text(contract, 'money')}`,
    ],
  }
}

/** Of a plan, its number among those of its contract stands with it. */
const collectionRow: Describe<CollectionRecord> = collection => {
  // Both must hold: the record is marked as unbound with exactly 0, and it has no customer. One
  // with isBound 0 and a customer's name is shown like any other. An imported one takes the name
  // that came with the import, in red.
  const isImported = collection.isBound === 0 && !collection.customerName
  // The line with the number is spread in, so that a record without periodNum has no empty line in
  // its place. Only undefined leaves it out: a 0 is shown as 期数：0.
  return {
    title: (isImported ? collection.impCustomerName : collection.customerName) ?? '',
    titleStyle: isImported ? { color: 'var(--red)' } : undefined,
    lines: [
      `所属${contractText}：${collection.contractName ?? ''}`,
      ...(collection.periodNum === undefined ? [] : [`期数：${collection.periodNum}`]),
      `创建时间：${timeText(collection.createTime, LONG)}`,
      `最后修改时间：${timeText(collection.updateTime, LONG)}`,
    ],
  }
}

const invoiceRow = (invoice: MakeInvoiceRecord): CardText => {
  // Whether the invoice is made out is told apart from its review: the first is the card's status,
  // the second its state below.
  const isMade = invoice.makeStatus === 2
  const review = lookup(circleStatus, invoice.status)
  // The review is shown once: a known one as the coloured state, an unknown one as a plain line
  // with dashes. Changing one of the two conditions without the other would show both or neither.
  return {
    title: priceText(invoice.money),
    status: { text: isMade ? '已开票' : '未开票', style: { color: isMade ? '#07CC9D' : '#6F737E' } },
    lines: [`所属客户: ${orDash(invoice.customerName)}`, ...(review ? [] : ['状态: --'])],
    state: review && { name: '状态', title: review.title, color: review.bgcolor },
  }
}

/**
 * A follow whose content has no text left without its tags reads [图片]; one that has no followVo at
 * all reads as nothing. The name of the record it belongs to comes from the table of records, and
 * is empty for a type that is not there.
 */
const followRow = (follow: FollowRecord): CardText => ({
  text: delHtmlTag(follow.followVo?.content).trim() || (follow.followVo ? '[图片]' : ''),
  lines: [
    `所属${lookup<RecordKind>(records, follow.objectType)?.name ?? ''}: ${follow.objectName ?? ''}`,
    `沟通类型 : ${orDash(follow.followVo?.followTypeName)}`,
    `${t('crm.creator')}: ${follow.creatorName ?? ''}`,
    `创建时间:${timeText(follow.createTime, 'yyyy/MM/DD HH:mm')}`,
  ],
})

/**
 * The row of a collection with a status added, so a change to collectionRow shows in plans too.
 * Only an isArrival of 1 reads as 已回款.
 */
const planRow: Describe<CollectionRecord> = (plan, fields) => {
  const isKept = plan.isArrival === 1
  return {
    ...collectionRow(plan, fields),
    status: { text: isKept ? '已回款' : '未回款', style: { color: isKept ? '#07CC9D' : '#6F737E' } },
  }
}

/**
 * Its own number and its product may be missing and then go through orDash; a missing quotation
 * leaves its line empty.
 */
const quotationLineRow: Describe<QuotationLineRecord> = line => ({
  title: orDash(line.generateNum),
  lines: [
    `所属报价单: ${line.quotationName ?? ''}`,
    `关联产品: ${orDash(line.productName)}`,
    `创建时间: ${timeText(line.createTime, SHORT)}`,
  ],
})

/**
 * Each entry keeps the type of record that its function takes, since the object has no wider type.
 * Both agent and deputy use channelRow. The rows of invoices and follows take the record alone,
 * the others are typed to take the field reader as well.
 */
export const listRows = {
  clue: clueRow,
  cluePool: pooledClueRow,
  customer: customerRow,
  contacts: contactRow,
  opportunity: opportunityRow,
  quotation: quotationRow,
  quotation_particular: quotationLineRow,
  agent: channelRow,
  deputy: channelRow,
  contract: contractRow,
  collection: collectionRow,
  plan: planRow,
  invoice: invoiceRow,
  follow: followRow,
}
