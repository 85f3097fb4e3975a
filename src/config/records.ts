/**
 * The kinds of records: what each is called, where it is shown, listed and created, which rights that needs, and its
 * picture. Which of them open from a place, and what journeys and menus call them, is the place's own affair.
 */
import type { Params } from '@/shell/address'
import { contractText } from './businessTypes'
import type { GlyphName } from './glyphs'
import type { Address, Route } from './screens'
import { frozen, lookup } from './vocabulary'

/**
 * How a kind is drawn. The buttons of the ticket queues extend this same shape with a text, so a
 * change here reaches them too.
 */
export interface RecordLook {
  glyph: GlyphName
  colour: string
}

/**
 * Only the name and the detail screen are certain. A kind may be listed but not created, as `call`
 * is, or created but not listed here, as `ticket` is, so check a field before offering what it
 * leads to.
 */
export interface RecordKind {
  /**
   * For display only, since it does not identify a kind: `contract` and `finallyContract` share
   * one name, and so do `collection` and `arrival`. Tell kinds apart by their key.
   */
  name: string
  /** One record; its id is added. */
  detail: Address
  /**
   * May already carry a query, because a kind and its pool share one page: `clue` and `cluePool`
   * both open 'crmList/clue' and differ only in `pageType`. Further parameters must be joined to
   * that query and not begin a second one. The same holds for `detail`, as `finallyContract` and
   * `friends` show.
   */
  list?: Address
  /** Creates one. */
  form?: Route
  /** What the form is told when it was opened from no place in particular. */
  formQuery?: Params
  /** Of the list. */
  right?: string
  /** Of creating; that of the list with ":add" unless told. */
  formRight?: string
  /**
   * Missing for kinds such as `approval`, `ticket` and `schedule`, so whatever draws a menu from
   * these must cope without a picture.
   */
  look?: RecordLook
}

/**
 * Keeps the table short and has the compiler check each picture's name against `GlyphName`.
 */
const look = (glyph: GlyphName, colour: string): RecordLook => ({ glyph, colour })

/**
 * `recordAddress` searches by these keys, so a key has to be spelled like the type that links
 * carry, underscore included, as in `quotation_particular`. A pool's key is its kind's key plus
 * 'Pool': `recordAddress` cuts that off, so 'customerPool' is looked up as 'customer' and the
 * pool's own `detail` is not read there. `satisfies` checks each entry against `RecordKind` and
 * still leaves the literal keys for `RecordName`.
 */
export const records = frozen({
  clue: {
    name: '线索',
    detail: '/crm/pages/customerDetail/clueDetail',
    list: '/crm/pages/crmList/clue?pageType=clue',
    form: '/crm/pages/createCustomer/createClue',
    formQuery: { pageType: 'clue' },
    right: 'crm/clue/clue',
    look: look('bulb', '#ff8f3a'),
  },
  cluePool: {
    name: '公海',
    detail: '/crm/pages/customerDetail/clueDetail',
    list: '/crm/pages/crmList/clue?pageType=cluePool',
    right: 'crm/clue/pool',
    look: look('waves', '#18b4dc'),
  },
  customer: {
    name: '客户',
    detail: '/crm/pages/customerDetail/customerDetail',
    list: '/crm/pages/crmList/customer?pageType=customer',
    form: '/crm/pages/createCustomer/createCustomer',
    formQuery: { pageType: 'customer' },
    right: 'crm/customer/customer',
    look: look('company', '#3d78ff'),
  },
  customerPool: {
    name: '客户池',
    detail: '/crm/pages/customerDetail/customerDetail',
    list: '/crm/pages/crmList/customer?pageType=customerPool',
    right: 'crm/customer/customerPool',
    look: look('people', '#5b8def'),
  },
  contacts: {
    name: '联系人',
    detail: '/crm/pages/contactsDetail/contactsDetail',
    list: '/crm/pages/crmList/contacts',
    form: '/crm/pages/newContact/newContact',
    right: 'crm/customer/contacter',
    look: look('contact-card', '#15bfa8'),
  },
  opportunity: {
    name: '商机',
    detail: '/crm/pages/customerDetail/opportunityDetail',
    list: '/crm/pages/crmList/opportunity',
    form: '/crm/pages/createCustomer/createOpportunity',
    right: 'crm/customer/opportunity',
    look: look('gem', '#f7617b'),
  },
  quotation: {
    name: '报价单',
    detail: '/crm/pages/customerDetail/quotationDetail',
    list: '/crm/pages/crmList/quotation',
    form: '/crm/pages/createCustomer/createQuotation',
    right: 'crm/customer/quotation',
    look: look('baojiadan', '#8a6cf2'),
  },
  quotation_particular: {
    name: '报价单明细',
    detail: '/crm/pages/customerDetail/quotationParticularDetail',
    list: '/crm/pages/crmList/quotationParticular',
    form: '/crm/pages/createCustomer/createQuotationParticular',
    right: 'crm/customer/quotationParticular',
    look: look('rows', '#a57af5'),
  },
  follow: {
    name: '跟进记录',
    detail: '/crm/pages/followUpRecordDetails/followUpRecordDetails',
    list: '/crm/pages/crmList/follow',
    form: '/crm/pages/newFollowupRecord/newFollowupRecord',
    right: 'crm/production/follow',
    look: look('editor', '#2fa4f7'),
  },
  call: {
    name: '通话记录',
    detail: '/crm/pages/callDetail/callDetail',
    list: '/crm/pages/crmList/call',
    right: 'crm/production/call',
    look: look('call', '#23bd76'),
  },
  sms: {
    name: '短信记录',
    detail: '/crm/pages/smsDetail/smsDetail',
    list: '/crm/pages/crmList/sms',
    right: 'crm/production/sms',
    look: look('message-comments', '#f9ac26'),
  },
  agent: {
    name: '代理商',
    detail: '/crm/pages/customerDetail/agentDetail',
    list: '/crm/pages/crmList/agent',
    form: '/crm/pages/createCustomer/createAgent',
    right: 'crm/channel/agent',
    look: look('shop', '#6a78f5'),
  },
  deputy: {
    name: '合伙人',
    detail: '/crm/pages/customerDetail/deputyDetail',
    list: '/crm/pages/crmList/deputy',
    form: '/crm/pages/createCustomer/createDeputy',
    right: 'crm/channel/deputy',
    look: look('dailishang', '#22b8c4'),
  },
  contract: {
    name: contractText,
    detail: '/crm/pages/contractDetail/contractDetail',
    list: '/crm/pages/crmList/contract',
    form: '/crm/pages/newContract/newContract',
    formQuery: { pageType: 'template' },
    right: 'crm/contract',
    look: look('clipboard', '#4a80ff'),
  },
  /** A contract that has passed its approvals. */
  finallyContract: {
    name: contractText,
    detail: '/crm/pages/contractDetail/contractDetail?pageType=finally',
  },
  collection: {
    name: '回款',
    detail: '/crm/pages/collection/collectionDetail',
    list: '/crm/pages/crmList/collection',
    form: '/crm/pages/collection/editCollection',
    right: 'crm/finance/collection',
    look: look('money-tax-rebate', '#f5993d'),
  },
  plan: {
    name: '回款计划',
    detail: '/crm/pages/collection/planDetail',
    list: '/crm/pages/crmList/plan',
    form: '/crm/pages/collection/batchAdd',
    right: 'crm/finance/plan',
    formRight: 'crm/finance/plan:batchAdd',
    look: look('money-quick-refund-plan', '#ee6f92'),
  },
  /** Money as it came in, yet to be bound to a contract. */
  arrival: {
    name: '回款',
    detail: '/crm/pages/receiptDetail/receiptDetail',
    list: '/crm/pages/crmList/arrival',
  },
  invoice: {
    name: '发票',
    detail: '/crm/pages/invoiceDetail/invoiceDetail',
    list: '/crm/pages/crmList/invoice',
    form: '/crm/pages/newInvoice/newInvoice',
    formQuery: { type: 2 },
    right: 'crm/finance/invoice',
    look: look('gongdan1', '#7390f7'),
  },
  approval: {
    name: '审批单',
    detail: '/crm/pages/approvalFormDetail/approvalFormDetail',
    list: '/crm/pages/crmList/approval',
    form: '/crm/pages/newApprovalForm/newApprovalForm',
    formRight: 'crm/checkmenu:add',
  },
  ticket: {
    name: '工单',
    detail: '/tallwick/pages/ticketDetail/ticketDetail',
    form: '/tallwick/pages/addTicket/addTicket',
    right: 'ticket/ticketList',
  },
  schedule: { name: '待办', detail: '/pages/schedule/detail' },
  workTasks: { name: '任务', detail: '/pages/workTasks/detail' },
  friends: { name: '好友', detail: '/qwAssistant/pages/goodFriend/friendDetails?typeId=friend' },
} satisfies Record<string, RecordKind>)

/**
 * Follows the table, so a new kind is accepted by `formRight` as soon as it has an entry.
 * `recordAddress` takes any string instead, and gives undefined for a type that is not in the
 * table.
 */
export type RecordName = keyof typeof records

/** The screen of a record that something links to. Records of a pool open as those that have left it. */
export const recordAddress = (type = ''): Address | undefined =>
  lookup<RecordKind>(records, type.replace('Pool', ''))?.detail

/** The right to create a record of this kind. */
export function formRight(name: RecordName): string {
  // The order matters: the default of `formRight` is built from `right`, which must be read first.
  // `clue` has no right of its own for creating and gives 'crm/clue/clue:add'; `plan` names one,
  // so 'crm/finance/plan:batchAdd' is used as it stands; `approval` has no right for its list but
  // still gives 'crm/checkmenu:add'. With neither, as for `schedule`, the result is a bare ':add'.
  // The annotation as `RecordKind` is needed because many entries lack these fields, and their
  // literal types would not let them be read.
  const { right = '', formRight = `${right}:add` }: RecordKind = records[name]
  return formRight
}
