/*
 * Two tables of cases pin down the helpers of a customer's form. The first cuts the second name
 * off a stored name and, where something was cut, joins it on again to get back the stored text.
 * The second feeds lists of fields into the completion figure and compares whole per cents.
 */
import { describe, expect, it } from 'vitest'
import type { DefineFormContentVo } from '@/util/defineForm/model'
import { getInformationCompletion, withoutSecondName, withSecondName } from './customerValues'

it.each([
  ['ABCxyz', 'xyz', 'ABC'],
  ['ABCxyzxyz', 'xyz', 'ABCxyz'],
  ['ABC/*($1', '/*($1', 'ABC'],
  ['xyzABC', 'xyz', 'xyzABC'],
  ['ABC', '', 'ABC'],
  ['ABC', undefined, 'ABC'],
])('a customer stored as %j with the second name %j is edited as %j', (stored, second, name) => {
  expect(withoutSecondName(stored, second)).toBe(name)
  // Where nothing was cut there is nothing to restore: 'xyzABC' keeps its leading 'xyz', and
  // joining would give 'xyzABCxyz'.
  if (name !== stored) expect(withSecondName(name, second)).toBe(stored)
})

describe('the information of a customer', () => {
  const filled: DefineFormContentVo = { formType: 'text', defineFormContent: 'x' }
  const empty: DefineFormContentVo = { formType: 'text', defineFormContent: '' }
  const times = (count: number, entry: DefineFormContentVo) => Array<DefineFormContentVo>(count).fill(entry)

  // 199 of 200 is 99.5, which is held at 99 so that 100 stays reserved for a complete form. An
  // amount of 0 counts as filled because its text is '0', and an empty list gives 100 before any
  // division by zero.
  it.each([
    ['3 of 3', times(3, filled), 100],
    ['2 of 3', [...times(2, filled), empty], 67],
    ['199 of 200', [...times(199, filled), empty], 99],
    ['0 of 4', times(4, empty), 0],
    ['an amount of 0', [{ ...filled, defineFormContent: 0 }], 100],
    ['a list without an entry', [filled, { ...empty, defineFormContent: '[]' }], 50],
    ['boxes', [filled, { formType: 'group' }, { formType: 'region_location' }], 100],
    ['a hidden field', [filled, { ...empty, show: false }], 100],
    ['a field of a hidden address', [filled, { ...empty, waived: true }], 100],
    ['nothing at all', [], 100],
  ])('%s', (_case, entries, percent) => expect(getInformationCompletion(entries)).toBe(percent))
})
