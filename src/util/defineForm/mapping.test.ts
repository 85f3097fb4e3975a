/*
 * Fills target fields from one source record through a shared table of mappings, and compares what
 * the form would then edit. Plain fields get the stored value decoded by the target's kind; choice
 * fields get it translated option by option, then reduced to options that the target still offers.
 */
import { expect, it } from 'vitest'
import { getMappingValue, sourceValues, type FieldMapping } from './mapping'
import type { DefineFormVo } from './model'

const option = (identification: string, isDeleted: 0 | 1 = 0) => ({
  identification,
  value: identification,
  isDeleted,
})
const field = (systemField: string, formType: string, options: object[] = []): DefineFormVo => ({
  id: systemField,
  name: systemField,
  systemField,
  formType,
  formOptionVoList: options as DefineFormVo['formOptionVoList'],
})

/**
 * Values are given as stored: amounts in thousandths, lists as JSON text. The last entry has its
 * role only in its definition, which is the fallback for the key.
 */
const source = sourceValues([
  { systemField: 'phone', defineFormContent: '0571-88001234' },
  { systemField: 'money', defineFormContent: '2500' },
  { systemField: 'grade', defineFormContent: 'a' },
  { systemField: 'needs', defineFormContent: '["x","y","z"]' },
  { defineFormVo: field('region', 'region'), defineFormContent: '[1000000]' },
])

const map = (systemField: string, toSystemField: string, ...options: [string, string | string[]][]) => ({
  systemField,
  toSystemField,
  valueJson: options.map(([from, to]) => ({ systemField: from, toSystemField: to })),
})
/**
 * For "wishes", x, y and z lead to 1, 2, 2 and gone; the repeat and the deleted option drop out,
 * which leaves 1 and 2.
 */
const mappings: FieldMapping[] = [
  map('phone', 'mobile'),
  map('money', 'budget'),
  map('region', 'area'),
  map('grade', 'level', ['a', 'old'], ['a', 'A']),
  map('grade', 'closed', ['a', 'gone']),
  map('needs', 'wishes', ['x', ['1', '2']], ['y', '2'], ['z', 'gone']),
  map('grade', 'tags', ['a', ['1']]),
  map('nothing', 'remark'),
]
const options = [option('1'), option('2'), option('gone', 1), option('A')]

// For "level" the later row for "a" replaces the earlier one. Were the first kept, "old" would not
// be among the options and the result would be empty.
it.each([
  ['a text', field('mobile', 'phone'), '0571-88001234'],
  ['an amount, in units', field('budget', 'amount'), '2.5'],
  ['a list', field('area', 'region'), [1000000]],
  ['the option that is named last', field('level', 'radio', options), 'A'],
  ['no deleted option', field('closed', 'radio', options), ''],
  ['each option once', field('wishes', 'checkbox', options), ['1', '2']],
  ['a single option as a list', field('tags', 'checkbox', options), ['1']],
  ['nothing where the source holds nothing', field('remark', 'text'), ''],
  ['nothing where no mapping leads', field('other', 'text'), ''],
  ['an empty list', field('others', 'checkbox', options), []],
])('gives %s', (_, target, value) => {
  expect(getMappingValue(mappings, target, source)).toEqual(value)
})
