/** The kinds of record that the company keeps. What they share is told here once, by their columns. */

import type { Call } from '../call.ts'
import type { User } from '../company.ts'
import { UnknownPath } from '../reply.ts'

export interface Table {
  /** Stands in the paths, `/crm/quotationParticular`, and in the names of fields. */
  name: string
  /** Stands in forms, views and events: `quotation_particular`. */
  type: string
  label: string
  /** Whoever lacks it finds no such records. */
  right?: string
  /** Records are numbered, and their numbers begin so. */
  prefix?: string
  /** They are lines of another record, and stand in the order in which they were entered. */
  areLines?: boolean
}

const table = (name: string, label: string, more: Partial<Table> = {}): Table => ({
  name,
  type: name,
  label,
  ...more,
})

const list: Table[] = [
  table('clue', '线索', { right: 'crm/clue/clue' }),
  table('customer', '客户', { right: 'crm/customer/customer' }),
  table('contacts', '联系人', { right: 'crm/customer/contacter' }),
  table('opportunity', '商机', { right: 'crm/customer/opportunity', prefix: 'SJ' }),
  table('quotation', '报价单', { right: 'crm/customer/quotation', prefix: 'BJ' }),
  table('quotationParticular', '报价单明细', {
    right: 'crm/customer/quotationParticular',
    prefix: 'BM',
    type: 'quotation_particular',
    areLines: true,
  }),
  table('contract', '订单', { right: 'crm/contract', prefix: 'DD' }),
  table('arrival', '回款', { right: 'crm/finance/collection', prefix: 'HK' }),
  table('arrivalPlan', '回款计划', { right: 'crm/finance/plan', type: 'arrival_plan' }),
  table('makeInvoice', '发票', { right: 'crm/finance/invoice', prefix: 'FP', type: 'make_invoice' }),
  table('approval', '审批单', { prefix: 'SP' }),
  table('ticket', '工单', { right: 'ticket/ticketList', prefix: 'GD' }),
  table('module', '工单模块', { prefix: 'MK' }),
  table('ticketSon', '子工单', { prefix: 'ZG' }),
  table('ticketAutomatic', '待提交工单'),
  table('agent', '代理商', { right: 'crm/channel/agent' }),
  table('deputy', '合伙人', { right: 'crm/channel/deputy' }),
  table('rival', '竞争对手'),
  table('invoice', '开票信息'),
  table('invoiceRecipients', '开票收件人'),
  table('customerTurnover', '业绩预测'),
  table('pool', '公海', { right: 'crm/clue/pool' }),
  table('process', '阶段'),
  table('processBoost', '销售流程'),
  table('productType', '产品分类'),
  table('product', '产品'),
  table('followType', '沟通类型'),
  // they are kept in the journeys of other records
  table('follow', '跟进记录', { right: 'crm/production/follow' }),
  table('call', '通话记录', { right: 'crm/production/call' }),
  table('sms', '短信记录', { right: 'crm/production/sms' }),
]

export const tables: Record<string, Table> = Object.fromEntries(list.map(table => [table.name, table]))

/** By object type or by name; they differ in three cases. */
export const tableOf = (name: string): Table | undefined =>
  tables[name] ?? list.find(table => table.type === name)

/** Whether the user has to do with records of a kind at all. */
export function mayFind({ rights }: User, type: string): boolean {
  const right = tableOf(type)?.right
  return !right || rights.includes(right)
}

/** The table that a path names: `/crm/:table/…`. */
export function tableIn({ path }: Call): Table {
  const table = tables[path.table ?? '']
  if (!table) throw new UnknownPath()
  return table
}

/** Columns that hold the id of another record. Its name is sent along: `customerId` with `customerName`. */
export const references: Record<string, string> = {
  customerId: 'customer',
  opportunityId: 'opportunity',
  quotationId: 'quotation',
  contractId: 'contract',
  agentId: 'agent',
  deputyId: 'deputy',
  productId: 'product',
  processId: 'process',
  processBoostId: 'processBoost',
  poolId: 'pool',
  associateTicketId: 'ticket',
  parentTicketId: 'ticket',
}
