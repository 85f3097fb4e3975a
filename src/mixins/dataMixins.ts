/** The choices and the module menu of the CRM tab. */
import { contractText } from '@/config/businessTypes'
import { frozen } from '@/config/vocabulary'
import type { Period } from '@/util/periods'

interface PeriodChoice {
  text: string
  value: Period
}

export const timeData: readonly PeriodChoice[] = frozen([
  { text: '上月', value: 'lastMonth' },
  { text: '本月', value: 'month' },
  { text: '下月', value: 'nextMonth' },
  { text: '上季度', value: 'lastQuarter' },
  { text: '本季度', value: 'quarter' },
  { text: '下季度', value: 'nextQuarter' },
  { text: '今年', value: 'year' },
  { text: '上半年', value: 'lastYear' },
  { text: '下半年', value: 'nextYear' },
])

/** For what has happened already. */
export const timeDataLast = timeData.filter(({ value }) => !value.startsWith('next'))

/** What a sales target is measured by. */
export const indicatorsTypeList = frozen([
  { text: `${contractText}金额`, value: 'contractMenoy' },
  { text: '回款金额', value: 'arrivalMenoy' },
])

export const userTypeList = frozen([
  { text: '用户', value: 'user' },
  { text: '部门', value: 'branch' },
])

export interface CrmModule {
  id: string
  name: string
  path: string
  auth: string
  /** On the menu of a user who has not arranged it. */
  show: boolean
}

export interface CrmCategory {
  cateId: string
  cate: string
  auth?: string
  modules: readonly CrmModule[]
}

const crmModule = (id: string, name: string, list: string, auth: string, show = false): CrmModule => ({
  id,
  name,
  path: `/crm/pages/crmList/${list}`,
  auth: `crm/${auth}`,
  show,
})

const SHOWN = true

export const crmModuleData: readonly CrmCategory[] = frozen([
  {
    cateId: 'clue',
    cate: '线索',
    auth: 'crm/clue',
    modules: [
      crmModule('clue', '线索', 'clue?pageType=clue', 'clue/clue', SHOWN),
      crmModule('cluePool', '公海', 'clue?pageType=cluePool', 'clue/pool'),
    ],
  },
  {
    cateId: 'customer',
    cate: '客户',
    auth: 'crm/customer',
    modules: [
      crmModule('customer', '客户', 'customer?pageType=customer', 'customer/customer', SHOWN),
      crmModule('contacter', '联系人', 'contacts', 'customer/contacter', SHOWN),
      crmModule('customerPool', '客户池', 'customer?pageType=customerPool', 'customer/customerPool'),
      crmModule('opportunity', '商机', 'opportunity', 'customer/opportunity', SHOWN),
      crmModule('quotation', '报价单', 'quotation', 'customer/quotation'),
      crmModule('quotationParticular', '报价单明细', 'quotationParticular', 'customer/quotationParticular'),
    ],
  },
  {
    cateId: 'action',
    cate: '行动',
    auth: 'crm/production',
    modules: [
      crmModule('follow', '跟进记录', 'follow', 'production/follow', SHOWN),
      crmModule('call', '通话记录', 'call', 'production/call', SHOWN),
      crmModule('sms', '短信记录', 'sms', 'production/sms'),
    ],
  },
  {
    cateId: 'channel',
    cate: '渠道',
    auth: 'crm/channel',
    modules: [
      crmModule('agent', '代理商', 'agent', 'channel/agent', SHOWN),
      crmModule('deputy', '合伙人', 'deputy', 'channel/deputy', SHOWN),
    ],
  },
  {
    cateId: 'contract',
    cate: contractText,
    auth: 'crm/contract',
    modules: [crmModule('contract', contractText, 'contract', 'contract', SHOWN)],
  },
  {
    cateId: 'finance',
    cate: '财务',
    modules: [
      crmModule('collection', '回款', 'collection', 'finance/collection'),
      crmModule('plan', '回款计划', 'plan', 'finance/plan'),
      crmModule('invoice', '发票', 'invoice', 'finance/invoice'),
    ],
  },
])
