/** The kinds of business records, and small tables that their screens share. */
import { frozen, lookup, vocabulary } from './vocabulary'

/** What a contract is called. */
export const contractText = '订单'

interface BusinessType {
  /** Stands for the kind in routes, requests and events. */
  id: string
  name: string
  /** Left out of choices, unless named. */
  hide?: true
}

export const businessType = frozen({
  clueUnAllot: { id: 'clueUnAllot', name: '待分配线索', hide: true },
  clue: { id: 'clue', name: '线索' },
  cluePool: { id: 'cluePool', name: '公海', hide: true },
  customer: { id: 'customer', name: '客户' },
  contacts: { id: 'contacts', name: '联系人' },
  opportunity: { id: 'opportunity', name: '商机' },
  agent: { id: 'agent', name: '代理商' },
  deputy: { id: 'deputy', name: '合伙人', hide: true },
  follow: { id: 'follow', name: '跟进记录' },
  contract: { id: 'contract', name: contractText },
  arrival: { id: 'arrival', name: '回款' },
  arrivalPlan: { id: 'arrival_plan', name: '回款计划' },
  makeInvoice: { id: 'make_invoice', name: '发票' },
  friends: { id: 'friends', name: '好友', hide: true },
  ticket: { id: 'ticket', name: '工单', hide: true },
  quotation: { id: 'quotation', name: '报价单' },
  quotationParticular: { id: 'quotation_particular', name: '报价单明细' },
} satisfies Record<string, BusinessType>)

export type BusinessKey = keyof typeof businessType
/** The `id` of a kind. */
export type ObjectType = (typeof businessType)[BusinessKey]['id']
export type BusinessChoice = BusinessType & { value: string }

const kinds: [string, BusinessType][] = Object.entries(businessType)
const ids = vocabulary(Object.fromEntries(kinds.map(([key, { id }]) => [key, id])))
const names = vocabulary(Object.fromEntries(kinds.map(([, { id, name }]) => [id, name])))

function choices(without: string[], only: string[]): BusinessChoice[] {
  const offered = only.length
    ? only.flatMap(wanted => kinds.filter(([key]) => key === wanted))
    : kinds.filter(([, { hide }]) => !hide)
  return offered.filter(([key]) => !without.includes(key)).map(([, kind]) => ({ ...kind, value: kind.id }))
}

const keysIn = (list: string) => list.split(',').filter(Boolean)

/** `val`: from key to id. */
export function getObjType(mode?: 'val'): Readonly<Record<BusinessKey, ObjectType>>
/** `data`: from id to name. */
export function getObjType(mode: 'data'): Readonly<Record<ObjectType, string>>
export function getObjType(mode: 'data', id: string | undefined): string | undefined
/** `arr`: choices, without the keys of `noKey` or with just those of `filKey`, which are joined by commas. */
export function getObjType(mode: 'arr', key?: '', noKey?: string, filKey?: string): BusinessChoice[]
export function getObjType(mode = 'val', ...args: (string | undefined)[]): unknown {
  const [id, noKey = '', filKey = ''] = args
  if (mode === 'arr') return choices(keysIn(noKey), keysIn(filKey))
  if (mode === 'val') return ids
  // a record may lack its type: that names nothing
  return args.length ? lookup(names, id) : names
}

/** Menu rights of the CRM; an operation's right adds a colon and its name. */
export const crm = frozen({ clue: 'crm/clue/clue', cluePool: 'crm/clue/pool', agent: 'crm/channel/agent' })

/** The icon of a file with this extension; `txt` stands in for any other. */
export const fileTypeIcons = vocabulary({
  xls: 'file_xls',
  xlsx: 'file_xls',
  ppt: 'file_ppt',
  pptx: 'file_ppt',
  zip: 'file_zip',
  rar: 'file_zip',
  '7z': 'file_zip',
  pdf: 'file_pdf',
  word: 'file_doc',
  doc: 'file_doc',
  docx: 'file_doc',
  jpg: 'file_img',
  png: 'file_img',
  gif: 'file_img',
  jfif: 'file_img',
  mp4: 'file_video',
  rmvb: 'file_video',
  flv: 'file_video',
  avi: 'file_video',
  mov: 'file_video',
  m4v: 'file_video',
  mp3: 'file_mp3',
  txt: 'txt',
})

/** The sign that stands with an amount, by currency. */
export const amountUnit = vocabulary({ CNY: '¥', USD: '$', EUR: '€', GBP: '￡', JPY: '￥' })
