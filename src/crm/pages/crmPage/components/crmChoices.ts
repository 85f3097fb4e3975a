/** The choices and the module menu of the CRM tab. */
import { contractText } from '@/config/businessTypes'
import { records, type RecordLook } from '@/config/records'
import type { Address } from '@/config/screens'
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

/** The kinds with a list of their own on the tab. */
type ListedKind = {
  [Kind in keyof typeof records]: (typeof records)[Kind] extends {
    list: Address
    right: string
    look: RecordLook
  }
    ? Kind
    : never
}[keyof typeof records]

export interface CrmModule {
  id: string
  name: string
  path: Address
  auth: string
  look: RecordLook
  /** On the menu of a user who has not arranged it. */
  show: boolean
}

export interface CrmCategory {
  cateId: string
  cate: string
  auth?: string
  modules: readonly CrmModule[]
}

/** The user's menu is stored by these ids, which are not always those of the kinds. */
function crmModule(kind: ListedKind, show = false, id: string = kind): CrmModule {
  const { name, list: path, right: auth, look } = records[kind]
  return { id, name, path, auth, look, show }
}

const SHOWN = true
const HIDDEN = false

export const crmModuleData: readonly CrmCategory[] = frozen([
  {
    cateId: 'clue',
    cate: '线索',
    auth: 'crm/clue',
    modules: [crmModule('clue', SHOWN), crmModule('cluePool')],
  },
  {
    cateId: 'customer',
    cate: '客户',
    auth: 'crm/customer',
    modules: [
      crmModule('customer', SHOWN),
      crmModule('contacts', SHOWN, 'contacter'),
      crmModule('customerPool'),
      crmModule('opportunity', SHOWN),
      crmModule('quotation'),
      crmModule('quotation_particular', HIDDEN, 'quotationParticular'),
    ],
  },
  {
    cateId: 'action',
    cate: '行动',
    auth: 'crm/production',
    modules: [crmModule('follow', SHOWN), crmModule('call', SHOWN), crmModule('sms')],
  },
  {
    cateId: 'channel',
    cate: '渠道',
    auth: 'crm/channel',
    modules: [crmModule('agent', SHOWN), crmModule('deputy', SHOWN)],
  },
  {
    cateId: 'contract',
    cate: contractText,
    auth: 'crm/contract',
    modules: [crmModule('contract', SHOWN)],
  },
  {
    cateId: 'finance',
    cate: '财务',
    modules: [crmModule('collection'), crmModule('plan'), crmModule('invoice')],
  },
])
