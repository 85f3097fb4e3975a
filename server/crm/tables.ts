/** The kinds of record that the company keeps. What they share is told here once, by their columns. */

import type { Call } from '../call.ts'
import { UnknownPath } from '../reply.ts'

export interface Table {
  /** Stands in the paths, `/crm/quotationParticular`, and in the names of fields. */
  name: string
  /** Stands in forms, views and events: `quotation_particular`. */
  type: string
  label: string
  /** Records are numbered, and their numbers begin so. */
  prefix?: string
}

const table = (name: string, label: string, prefix?: string, type = name): Table => ({
  name,
  type,
  label,
  prefix,
})

const list: Table[] = [
  table('clue', '线索'),
  table('customer', '客户'),
  table('contacts', '联系人'),
  table('opportunity', '商机', 'SJ'),
  table('quotation', '报价单', 'BJ'),
  table('quotationParticular', '报价单明细', 'BM', 'quotation_particular'),
  table('contract', '订单', 'DD'),
  table('arrival', '回款', 'HK'),
  table('arrivalPlan', '回款计划', undefined, 'arrival_plan'),
  table('makeInvoice', '发票', 'FP', 'make_invoice'),
  table('approval', '审批单', 'SP'),
  table('ticket', '工单', 'GD'),
  table('module', '工单模块', 'MK'),
  table('ticketSon', '子工单', 'ZG'),
  table('ticketAutomatic', '待提交工单'),
  table('agent', '代理商'),
  table('deputy', '合伙人'),
  table('rival', '竞争对手'),
  table('invoice', '开票信息'),
  table('invoiceRecipients', '开票收件人'),
  table('customerTurnover', '业绩预测'),
  table('pool', '公海'),
  table('process', '阶段'),
  table('processBoost', '销售流程'),
  table('productType', '产品分类'),
  table('product', '产品'),
  table('followType', '沟通类型'),
  table('call', '通话记录'),
  table('sms', '短信记录'),
]

export const tables: Record<string, Table> = Object.fromEntries(list.map(table => [table.name, table]))

/** By object type or by name; they differ in three cases. */
export const tableOf = (name: string): Table | undefined =>
  tables[name] ?? list.find(table => table.type === name)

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
