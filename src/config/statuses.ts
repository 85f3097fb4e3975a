/** The statuses and other codes of CRM, ticket and finance records. Look one up with `lookup`. */
import { getObjType, type ObjectType } from './businessTypes'
import { frozen, vocabulary } from './vocabulary'

interface Choice {
  title: string
  /** Set where the table serves as a list of choices. */
  checked?: number
}

interface ClassStatus extends Choice {
  /** Class of the tag. */
  color?: string
}

interface ColorStatus extends Choice {
  color: string
}

/** Of CRM records under review, and of customers. */
export const statusData = vocabulary<ClassStatus>({
  1: { title: '待审核', color: 'statusCol1', checked: 0 },
  2: { title: '已通过', color: 'statusCol2', checked: 0 },
  3: { title: '已驳回', color: 'statusCol3', checked: 0 },
  4: { title: '跟踪中', color: 'statusCol4', checked: 0 },
  5: { title: '试用中', color: 'statusCol5', checked: 0 },
  6: { title: '正式', color: 'statusCol6', checked: 0 },
  '': { title: '' },
})

export const contractStatus = vocabulary<ClassStatus>({
  1: { title: '待审核', color: 'statusCol1', checked: 0 },
  2: { title: '审核通过', color: 'statusCol2', checked: 0 },
  3: { title: '审核驳回', color: 'statusCol3', checked: 0 },
  4: { title: '已转终版', color: 'statusCol4', checked: 0 },
  5: { title: '待开通', color: 'statusCol5', checked: 0 },
  6: { title: '已开通', color: 'statusCol6', checked: 0 },
})

export const clueStatus = vocabulary<ClassStatus>({
  1: { title: '未跟进', color: 'statusCol1' },
  2: { title: '跟进中', color: 'statusCol4' },
  3: { title: '已转换', color: 'statusCol2' },
})

/** Of follow-ups, calls, SMS, invoices, collections, contacts and approval forms under review. */
export const commonStatus = vocabulary<ColorStatus>({
  1: { title: '待审核', color: '#b8d900', checked: 0 },
  2: { title: '审核通过', color: '#1dbaae', checked: 0 },
  3: { title: '审核驳回', color: '#ff7b62', checked: 0 },
})

/** Of invoices under review, drawn with a dot. */
export const circleStatus = vocabulary({
  1: { title: '待审核', bgcolor: '#FFAE00' },
  2: { title: '已通过', bgcolor: '#10C6B3' },
  3: { title: '已拒绝', bgcolor: '#FF3D3A' },
})

const inColor = (color: string) => `color: ${color} !important`
const tagStyle = (color: string, ground: string) => `${inColor(color)}; background: ${ground} !important`

export const subTicketStatusData = vocabulary({
  1: { title: '未处理', color: '#b8d900', style: tagStyle('#b8d900', 'rgba(184,217,0,0.08)') },
  2: { title: '处理中', color: '#3290f9', style: tagStyle('#3290f9', 'rgba(50,144,249,0.08)') },
  3: { title: '已完成', color: '#1dbaae', style: tagStyle('#1dbaae', 'rgba(29,186,174,0.08)') },
})

interface TicketStatus {
  title: string
  /** Style of the tag. */
  style?: string
  /** Style of the bare text. */
  color: string
  /** Colour of the dot, where there is one. */
  circle?: string
}

const ticketStatus = (title: string, color: string, ground: string, circle?: string): TicketStatus => ({
  title,
  style: tagStyle(color, ground),
  color: inColor(color),
  circle,
})

export const ticketStatusData = vocabulary<TicketStatus>({
  1: ticketStatus('待审核', '#FFB71D', 'rgba(255,183,29,0.1)', '#FFB71D'),
  2: ticketStatus('审核通过', '#10C6B3', 'rgba(16,198,179,0.1)', '#10C6B3'),
  3: ticketStatus('审核驳回', '#FF3D3A', 'rgba(255,61,58,0.1)', '#FF3D3A'),
  4: ticketStatus('无需审核', '#999', '#eee', '#999'),
  5: ticketStatus('待处理', '#16ABF1', 'rgba(22,171,241,0.1)', '#16ABF1'),
  6: ticketStatus('待领取', '#8F63D1', 'rgba(144,99,209,0.1)', '#8F63D1'),
  7: ticketStatus('已完成', '#10C6B3', 'rgba(16,198,179,0.1)', '#10C6B3'),
  8: ticketStatus('已关闭', '#909399', '#f4f4f5'),
  '': { title: '', color: '', circle: '' },
})

/** Of tickets. */
export const priorityData = vocabulary({ 1: '一般', 2: '紧急', 3: '高', 4: '低' })
export const priorityColor = vocabulary({ 1: '#5592ff', 2: '#ff7b62', 3: '#7a61e1', 4: '#39dae4' })

/** How a collection was entered. */
export const arrivalSource = vocabulary({ api: '接口导入', user: '手动导入' })

/** How often a batch plan invoices. */
export const makeInvoiceType = vocabulary({ year: '年', half_year: '半年', quarter: '季度', month: '月' })
/** The accounting period of a contract. */
export const contractTallyType = makeInvoiceType

export const makeInvoiceStatus = vocabulary({ 1: '待开票', 2: '已开票', 3: '已对账' })

/** Of service reports. */
export const reportType = vocabulary({
  failed: '故障报告',
  polling: '巡检报告',
  use: '使用报告',
  test: '测试报告',
})

export const customerContractType = vocabulary({ general: '普通客户', cmi: 'CMI', ct: 'CTG', pri: '私人' })

/** How a collection was paid. Records do carry the key `ohter`. */
export const arrivalWayType = vocabulary({
  check: '支票',
  cash: '现金',
  postal: '邮政汇款',
  wire: '点汇',
  online: '网上转账',
  alipay: '支付宝',
  wxpay: '微信',
  ohter: '其他',
})

export const invoicingType = vocabulary({
  general: '增值税普通发票',
  special: '增值税专用发票',
  receipt: '收据',
})

export const invoicingProject = vocabulary({ consult: '咨询费', service: '服务费', equipment: '设备费' })

export const invoiceType = vocabulary({ paper: '纸质类型', electronic: '电子' })

export const callTypes = vocabulary({ 1: '呼入', 2: '呼出', 3: '未接', 4: '未知', 5: '拒接' })

export const smsTypes = vocabulary({ 1: '接收', 2: '发出' })

const subjects: ObjectType[] = [
  'customer',
  'opportunity',
  'clue',
  'contract',
  'contacts',
  'agent',
  'deputy',
  'ticket',
  'quotation',
  'quotation_particular',
  'make_invoice',
]

/** What a record can be about. */
export const crmType = frozen(subjects.map(id => ({ id, name: getObjType('data')[id] })))

/** The actions that a record's timeline shows, by kind. */
export const journeyType = frozen({
  follow: [
    'follow',
    'call',
    'corp_message',
    'phone_follow',
    'call_center_follow',
    'sms_follow',
    'create_schedule',
    'wx_message',
  ],
  event: [
    'create',
    'modify',
    'assign',
    'deleted',
    'recover',
    'transfer',
    'merge',
    'transform',
    'transform_channel',
    'draw',
    'update_status',
    'abandon',
    'imp',
    'associate',
    'losed',
    'retrieve',
    'prompt',
    'cancelled',
    'bound_friends',
    'un_bound_friends',
    'bound_wx_friends',
    'un_bound_wx_friends',
  ],
  modify: ['modify', 'update_process'],
})

/** The groups into which the timeline's follow-ups fall. */
export const secondLevel = frozen([
  { id: '0', name: '全部', value: journeyType.follow },
  { id: '1', name: '跟进记录', value: ['follow'] },
  { id: '2', name: '聊天记录', value: ['corp_message', 'wx_message'] },
  { id: '3', name: '通话记录', value: ['phone_follow', 'call_center_follow'] },
  { id: '4', name: '短信记录', value: ['sms_follow'] },
  { id: '5', name: '工作计划', value: ['create_schedule'] },
])
