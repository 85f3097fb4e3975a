/*
 * Tests the wording of changes in three tables, from single values up to whole entries. The first
 * hands `modifyContent` one stored value with its field type; the second sends one field through
 * `eventLines` to see its name and format; the third sends entries of many types, whose lines
 * `told` flattens to strings. The rows share constants that nothing here alters, so their order
 * does not matter.
 */
import { expect, it } from 'vitest'
import { eventLines, modifyContent, type ChangePlace, type EventLine, type FieldChange } from './changes'
import type { CrmEvent } from './event'

const tree = [{ value: 1, label: '中国', children: [{ value: 2, label: '浙江' }] }]

// The region '"[1,9,2]"' is encoded twice: one parse yields a text and only the second an array,
// which is why `modifyContent` parses again before it decides. Id 9 is not in the tree and drops
// out, while 2 is still named. The 19 digits of the text row exceed what a number holds exactly,
// so they must come back as stored.
it.each<[stored: unknown, change: FieldChange, shown: string | number]>([
  ['["2026-01-01","2026-12-31"]', { formType: 'date_range' }, '2026-01-01~2026-12-31'],
  ['["A","B"]', { formType: 'checkbox' }, 'A|B'],
  ['A', { formType: 'checkbox' }, 'A'],
  ['[1,"2"]', { formType: 'radio', defineFormSystemField: 'region' }, '中国 | 浙江'],
  ['"[1,9,2]"', { formType: 'region', defineFormSystemField: 'region' }, '中国 | 浙江'],
  ['', { formType: 'region', defineFormSystemField: 'region' }, ''],
  ['[1,2]', { formType: 'region', defineFormSystemField: 'salesArea' }, '中国 | 浙江'],
  ['12500', { formType: 'amount' }, 12.5],
  ['', { formType: 'amount' }, 0],
  ['[{"fileName":"a.pdf"},{"fileName":"b.png"}]', { formType: 'upload' }, 'a.pdf,b.png'],
  ['', { formType: 'image' }, ''],
  ['{"id":"1","name":"郑立新"}', { formType: 'contacts' }, '郑立新'],
  ['郑立新', { formType: 'contacts' }, '郑立新'],
  ['{"id":"1","name":"一部"}', { formType: 'branch' }, '一部'],
  ['{"address":"文三路 1 号"}', { formType: 'location' }, '文三路 1 号'],
  ['1880000002017473692', { formType: 'text' }, '1880000002017473692'],
  ['{}', { formType: 'location' }, ''],
  ['0', { formType: 'number' }, '0'],
  [null, { formType: 'text' }, ''],
])('%j of %j is shown as %j', (updateContent, change, shown) => {
  // `toBe` also compares types: an amount of 12500 comes out as the number 12.5, but a number
  // field of '0' as text.
  expect(modifyContent({ ...change, updateContent }, 'updateContent', () => tree)).toBe(shown)
})

/**
 * A side that is undefined vanishes, but an empty one leaves its word behind. That tells a status,
 * which has no old value, from an owner who replaced nobody: '从  到 林晓彤' keeps two spaces.
 */
const told = ({ text, from, to }: EventLine) =>
  [text, from !== undefined && `从 ${from}`, to !== undefined && `到 ${to}`].filter(Boolean).join(' ')

// `content` is renamed and taken for rich text only on an approval; elsewhere the format comes
// from `formType` alone.
it.each<[change: FieldChange, objectType: string, text: string, format?: string]>([
  [{ systemField: 'name' }, 'customer', '名称'],
  [{ systemField: 'name' }, 'approval', '审批单名称'],
  [{ systemField: 'content' }, 'quotation', '名称'],
  [{ systemField: 'content' }, 'approval', '审批内容', 'rich'],
  [{ systemField: 'content', formType: 'textarea' }, 'ticket', '名称'],
  [{ systemField: 'plan', formType: 'rich_text' }, 'quotation', '名称', 'rich'],
])('%j of %s is told as %s', (change, objectType, text, format) => {
  const content = [{ systemFieldName: '名称', content: '', updateContent: 'A<B', ...change }]
  // `toEqual` treats an undefined member like a missing one, so rows without a fourth value expect
  // no format.
  expect(eventLines({ id: '1', type: 'modify', objectType, content })).toEqual([
    { text, from: '', to: 'A<B', format },
  ])
})

const stages = { content: '初访', updateContent: '报价' }
const change = { systemFieldName: '等级', formType: 'text', content: 'B', updateContent: 'A' }
const product = (operationType: string, objectName: string) => ({ operationType, objectName })
const modified = { ...product('modify', '相机'), systemField: 'count', content: 1, updateContent: 2 }
/**
 * The deletions stand first and last here, yet the lines expected below give deletions, then
 * additions, then changed values.
 */
const products = [product('deleted', '镜头'), modified, product('create', '光源'), product('deleted', '支架')]

// Product names are joined by `modifyObject` of the place, not by the `objectType` of the entry:
// the approval row gets '镜头、支架' in one line, the contract row without a place gets two.
it.each<[event: Partial<CrmEvent>, lines: string[], place?: ChangePlace]>([
  [{ type: 'modify', content: [change] }, ['等级 从 B 到 A']],
  [{ type: 'modify', content: [{ ...change, systemField: 'userId' }] }, ['负责人 从 B 到 A']],
  [{ type: 'assign', content: [{ content: '', updateContent: '林晓彤' }] }, ['负责人 从  到 林晓彤']],
  [
    { type: 'transfer', content: { content: '陈志远', updateContent: '林晓彤' } },
    ['负责人 从 陈志远 到 林晓彤'],
  ],
  [{ type: 'assign', content: '' }, []],
  [{ type: 'update_process', objectType: 'clue', content: stages }, ['线索阶段 从 初访 到 报价']],
  [{ type: 'restart', objectType: 'opportunity', content: stages }, ['商机阶段 从 初访 到 报价']],
  [
    { type: 'losed', objectType: 'opportunity', content: { content: stages, reason: '预算冻结' } },
    ['商机阶段 从 初访 到 报价', '原因：预算冻结'],
  ],
  [{ type: 'losed', content: { reason: '预算冻结' } }, ['商机阶段 从  到 ', '原因：预算冻结']],
  [{ type: 'modify_status', content: 7 }, ['状态 到 已完成']],
  [{ type: 'modify_status', content: '2' }, ['状态 到 处理中'], { isSubTicket: true }],
  [{ type: 'modify_priority', content: 2 }, ['优先级 到 紧急']],
  [
    { type: 'modify', objectType: 'approval', content: { approval: [change], product: products } },
    ['等级 从 B 到 A', '删除产品：镜头、支架', '添加产品：光源', '相机（数量） 从 1 到 2'],
    { modifyObject: 'approval' },
  ],
  [
    { type: 'modify', objectType: 'contract', content: { product: products } },
    ['删除产品：镜头', '删除产品：支架', '添加产品：光源', '相机（数量） 从 1 到 2'],
  ],
  // what is no change is told as it stands, once
  [{ type: 'abandon', objectType: 'clue', content: { reason: '空号' } }, ['空号']],
  [{ type: 'create', objectType: 'clue', content: '导入' }, []],
  [{ type: 'abandon', objectType: 'customer', content: [{ systemField: 'userId' }] }, []],
  [{ type: 'draw', objectType: 'customer', content: { poolId: '1' } }, []],
  [{ type: 'merge', objectType: 'clue', content: '合并了重复的线索' }, ['合并了重复的线索']],
  [{ type: 'bound_friends', content: '郑立新' }, ['郑立新']],
  [{ type: 'modify', content: '不是 JSON' }, ['不是 JSON']],
  [{ type: 'schedule', content: '<p>好</p>' }, []],
])('%j says %j', (event, lines, place) => {
  expect(eventLines({ id: '1', type: '', ...event }, place).map(told)).toEqual(lines)
})
