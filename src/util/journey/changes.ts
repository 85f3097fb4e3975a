/** What an entry says in plain lines: above all which values have changed. */
import { regionData, type RegionCodeNode } from '@/config/regions'
import { priorityData, subTicketStatusData, ticketStatusData } from '@/config/statuses'
import { lookup, type Code } from '@/config/vocabulary'
import { isEmpty, JSONparse } from '../data'
import { kindNamed, type FieldKind } from '../defineForm/fieldKinds'
import type { CrmEvent } from './event'
import type { JourneyPlace } from './wording'

export interface FieldChange {
  systemField?: string
  systemFieldName?: string
  formType?: string
  /** "region" for the region of an address, whatever its type. */
  defineFormSystemField?: string | null
  /** The old value as it was stored, and the new one. */
  content?: unknown
  updateContent?: unknown
}

/** A change among the products of a record. */
export interface ProductChange extends FieldChange {
  operationType?: 'create' | 'deleted' | 'modify'
  /** The product. */
  objectName?: string
}

export interface ChangePlace extends JourneyPlace {
  isSubTicket?: boolean
  /** Called once a change speaks of a region. */
  regions?: () => readonly RegionCodeNode[]
}

export interface EventLine {
  /** What has changed; of a line without values all that it says. */
  text: string
  /** The old value and the new one; of some changes only the new one is told. */
  from?: string | number
  to?: string | number
  /** How the values are written, when it is not plain text. */
  format?: FieldKind['format']
}

const approvalFieldNames = new Map([
  ['name', '审批单名称'],
  ['content', '审批内容'],
])
const productFieldNames = new Map([
  ['count', '（数量）'],
  ['totalPrice', '（总价）'],
])

export function modifyField({ systemField = '', systemFieldName = '' }: FieldChange, kind?: string): string {
  if (systemField === 'userId') return '负责人'
  return (kind === 'approval' && approvalFieldNames.get(systemField)) || systemFieldName
}

export const modifyProductField = ({ systemField = '' }: FieldChange): string =>
  productFieldNames.get(systemField) ?? '（售价）'

const asText = (value: unknown): string =>
  typeof value === 'object' && value ? JSON.stringify(value) : String(value ?? '')

const member = (value: unknown, key: string): string | undefined =>
  typeof value === 'object' && value ? (value as Record<string, string | undefined>)[key] : undefined

/** The old value or the new one, as it is shown; what can't be read is shown as it is stored. */
export function modifyContent(
  { formType = '', defineFormSystemField, ...change }: FieldChange,
  side: 'content' | 'updateContent',
  regions: () => readonly RegionCodeNode[] = () => [],
): string | number {
  const stored = change[side]
  const value = JSONparse(stored)
  const isRegion =
    formType === 'region' ||
    (defineFormSystemField === 'region' && formType !== 'date_range' && formType !== 'checkbox')
  if (isRegion && Array.isArray(JSONparse(value))) return regionData(value, regions()).join(' | ')
  const told = kindNamed(formType).tell(value)
  // an emptied place is stored as a record without members
  return told ?? (typeof value === 'object' && isEmpty(value) ? '' : asText(stored))
}

type Reader = (content: unknown, event: CrmEvent, place: ChangePlace) => EventLine[]

const statusLine: Reader = (code, _, { isSubTicket }) => {
  const status = isSubTicket
    ? lookup(subTicketStatusData, code as Code)
    : lookup(ticketStatusData, code as Code)
  return [{ text: '状态', to: status?.title ?? asText(code) }]
}

const priorityLine: Reader = code => [
  { text: '优先级', to: lookup(priorityData, code as Code) ?? asText(code) },
]

const ownerLines: Reader = changes =>
  [changes as FieldChange | FieldChange[]].flat().map(change => ({
    text: '负责人',
    from: modifyContent(change, 'content'),
    to: modifyContent(change, 'updateContent'),
  }))

const stageLine: Reader = (stages, { objectType }) => [
  {
    text: objectType === 'clue' ? '线索阶段' : '商机阶段',
    from: member(stages, 'content') ?? '',
    to: member(stages, 'updateContent') ?? '',
  },
]

const lossLines: Reader = (loss, event, place) => {
  const { content: stages, reason } = loss as { content?: unknown; reason?: string }
  return [...stageLine(stages, event, place), ...(reason ? [{ text: `原因：${reason}` }] : [])]
}

/** The kind of record that has changed. */
const kindOf = ({ objectType }: CrmEvent, { modifyObject }: ChangePlace) => modifyObject || objectType

/** Beside the fields that are made for it, what an approval form says is rich text. */
function formatOf({ formType = '', systemField }: FieldChange, kind?: string): FieldKind['format'] {
  const isSaid = systemField === 'content' && kind === 'approval'
  return kindNamed(formType).format ?? (isSaid ? 'rich' : undefined)
}

function fieldLine(change: FieldChange, text: string, { regions }: ChangePlace, kind?: string): EventLine {
  const format = formatOf(change, kind)
  const valueOf = (side: 'content' | 'updateContent') =>
    format ? asText(change[side]) : modifyContent(change, side, regions)
  return { text, from: valueOf('content'), to: valueOf('updateContent'), format }
}

const tellsProductsTogether = ['approval', 'contract', 'opportunity']

/** Products that came or went are told together, where the place wants that. */
function productLines(changes: ProductChange[], place: ChangePlace): EventLine[] {
  const namesOf = (operation: string) =>
    changes
      .filter(({ operationType }) => operationType === operation)
      .map(({ objectName }) => objectName ?? '')
  const together = (names: string[]) =>
    tellsProductsTogether.includes(place.modifyObject ?? '') && names.length ? [names.join('、')] : names
  return [
    ...together(namesOf('deleted')).map(names => ({ text: `删除产品：${names}` })),
    ...together(namesOf('create')).map(names => ({ text: `添加产品：${names}` })),
    ...changes
      .filter(({ operationType }) => operationType !== 'deleted' && operationType !== 'create')
      .map(change => fieldLine(change, `${change.objectName ?? ''}${modifyProductField(change)}`, place)),
  ]
}

/** Changes come as a list, or in groups: the record's own, and those of its products. */
const modifyLines: Reader = (content, event, place) => {
  const kind = kindOf(event, place)
  const groups = Array.isArray(content) ? { fields: content } : (content as Record<string, unknown>)
  return Object.entries(groups).flatMap(([group, changes]) => {
    if (!Array.isArray(changes)) return []
    if (group === 'product') return productLines(changes, place)
    return changes.map((change: FieldChange) => fieldLine(change, modifyField(change, kind), place, kind))
  })
}

const lineReaders: Partial<Record<string, Reader>> = {
  modify_status: statusLine,
  modify_priority: priorityLine,
  transfer: ownerLines,
  assign: ownerLines,
  restart: stageLine,
  update_process: stageLine,
  losed: lossLines,
  modify: modifyLines,
}

/** Beside their changes, entries of clues tell why the clue was given up, and nothing else. */
const isSilent = ({ type, objectType }: CrmEvent) =>
  type === 'schedule' || (objectType === 'clue' && !['abandon', 'merge', 'be_merge'].includes(type))

export function eventLines(event: CrmEvent, place: ChangePlace = {}): EventLine[] {
  const content = JSONparse(event.content)
  const read = lineReaders[event.type]
  if (isEmpty(content)) return []
  if (read && typeof content !== 'string') return read(content, event, place)
  if (!read && !place.isPortal && isSilent(event)) return []
  // what nobody here can read is program text
  const text = member(content, 'reason') ?? (typeof content === 'object' ? '' : asText(content))
  return text ? [{ text }] : []
}
