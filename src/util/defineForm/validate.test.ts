/*
 * Here the messages of `defineValidate` are pinned for single fields and for a list, together with
 * the patterns for phone numbers, numbers and email addresses and the filter for conditions. An
 * empty message means that nothing is wrong. Most cases are table rows that `entry` turns into a
 * record value with its definition, so a row states only what differs from an optional text field.
 */
import { describe, expect, it } from 'vitest'
import { emailReg, isEmail, isPhone, numberReg, phoneReg } from '../patterns'
import type { DefineFormContentVo, DefineFormVo, FieldAttributes } from './model'
import { defineValidate, filterCondition } from './validate'

/**
 * Settings are given as objects here, not as the JSON text that a definition may also carry, so
 * the compiler checks the rows.
 */
interface Field extends Omit<Partial<DefineFormVo>, 'attributes'> {
  attributes?: FieldAttributes
}

/**
 * Later spreads win: a row's definition overrides the default id, name and kind, and `more` can
 * set what the form's rules say, such as `show` or `required`. The default name is what appears in
 * brackets in the messages.
 */
function entry(value: unknown, filedData: Field, more: DefineFormContentVo = {}): DefineFormContentVo {
  return {
    defineFormContent: value,
    filedData: { id: '1', name: '字段', formType: 'text', ...filedData },
    ...more,
  }
}

describe('a mandatory field', () => {
  const attributes = { isMust: '1' } as const
  const missing = '[字段]不能为空'

  // Zero and blanks count as filled in, while an empty list, an empty record and two empty dates
  // do not. A prompt replaces the whole message, name included. Hiding a field outweighs both its
  // own setting and a rule that requires it, and a picture is enough for a rich text without
  // words.
  it.each<[string, DefineFormContentVo, string]>([
    ['number 0', entry(0, { formType: 'number', attributes }), ''],
    ['the text 0', entry('0', { formType: 'number', attributes }), ''],
    ['an empty list', entry([], { formType: 'checkbox', attributes }), missing],
    ['two missing dates', entry(['', ''], { formType: 'date_range', attributes }), missing],
    ['an empty record', entry({}, { formType: 'location', attributes }), missing],
    ['blanks', entry('  ', { attributes }), ''],
    ['nothing, with a prompt', entry('', { attributes, prompt: '请填写' }), '请填写'],
    ['nothing, hidden', entry('', { attributes }, { show: false }), ''],
    ['nothing, deleted', entry('', { attributes, isDeleted: 1 }), ''],
    ['nothing, as a second name', entry('', { attributes, systemField: 'secondName' }), ''],
    ['nothing, by a rule alone', entry('', {}, { required: true }), missing],
    ['nothing, by a rule but hidden', entry('', {}, { required: true, show: false }), ''],
    ['other fields', entry('', { formType: 'group' }, { required: true }), ''],
    ['a picture', entry('', { formType: 'rich_text', attributes }, { richImgContent: ['<img>'] }), ''],
    [
      'no text and no picture',
      entry('', { formType: 'rich_text', attributes }, { richImgContent: [] }),
      missing,
    ],
  ])('that holds %s', (_, value, message) => {
    expect(defineValidate([value])).toBe(message)
  })
})

describe('the form of a value', () => {
  // One bound is a number and the other is text, as both may arrive. The lower bound of 0 is a
  // real bound: the message reads 0~100, not just the upper limit.
  const hundred = { limitRange: { isEnable: 1, minNumber: 0, maxNumber: '100' } } as const
  const twoDecimals = { allowDecimals: { isEnable: 1, decimalsLength: 2 } } as const

  // An empty or null bound leaves that side open, and the message then names only the other one.
  // The same range setting limits the length of a number but the size of a percentage: 123456
  // fails 1~5 for its six digits, 150 fails 0~100 for its value. Without a setting for decimals,
  // numbers and percentages must be whole, while an amount may be 1.555. For 150abc a percentage
  // reports the format, an amount the range.
  it.each<[string, unknown, FieldAttributes, string]>([
    ['phone', 'abc', {}, '[字段]格式不正确'],
    ['phone', '138****0000', { isMasked: 1 }, ''],
    ['email', 'li@corvell', {}, '[字段]格式不正确'],
    [
      'text',
      '很长的名字',
      { limitWords: { isEnable: 1, minWordsNumber: 1, maxWordsNumber: 4 } },
      '[字段]字段长度 1~4',
    ],
    ['text', '很长的名字', { limitWords: { isEnable: 1, minWordsNumber: 1, maxWordsNumber: '' } }, ''],
    [
      'text',
      '很长的名字',
      { limitWords: { isEnable: 1, minWordsNumber: null, maxWordsNumber: 3 } },
      '[字段]字段长度 最多3',
    ],
    ['percent', '1', { limitRange: { isEnable: 1, minNumber: 2, maxNumber: '' } }, '[字段]范围 最少2'],
    ['number', '1.5', { allowDecimals: { isEnable: 1, decimalsLength: null } }, ''],
    ['amount', '1.5', { allowDecimals: { isEnable: 0, decimalsLength: '' } }, ''],
    ['checkbox', [], { limitWords: { isEnable: 1, minWordsNumber: 1, maxWordsNumber: 4 } }, ''],
    ['number', '1.', {}, '[字段]格式不正确'],
    ['number', '123456', { limitRange: { isEnable: 1, minNumber: 1, maxNumber: 5 } }, '[字段]字段长度 1~5'],
    ['number', '1.5', {}, '[字段] 请输入整数'],
    ['number', '1.555', twoDecimals, '[字段] 最多为 2 位小数'],
    ['percent', '150abc', hundred, '[字段]格式不正确'],
    ['percent', '150', hundred, '[字段]范围 0~100'],
    ['percent', '1.5', {}, '[字段] 请输入整数'],
    ['amount', '150abc', hundred, '[字段]范围 0~100'],
    ['amount', '50abc', hundred, '[字段]格式不正确'],
    ['amount', '1.555', {}, ''],
    ['amount', '1.555', { allowDecimals: { isEnable: 0, decimalsLength: 2 } }, ''],
    ['amount', '1.555', twoDecimals, '[字段] 最多为 2 位小数'],
    ['amount', '1.555', { ...twoDecimals, isFormula: 1 }, ''],
    ['amount', '1.5', { allowDecimals: { isEnable: 0, decimalsLength: 0 } }, '[字段] 请输入整数'],
  ])('%s %j with %j: %s', (formType, value, attributes, message) => {
    expect(defineValidate([entry(value, { formType, attributes })])).toBe(message)
  })

  it('is tested for a masked phone number once it was typed anew, and never while hidden', () => {
    const masked = { formType: 'phone', attributes: { isMasked: 1 } } as const
    // Once a new number was typed, the masked setting no longer excuses it, so the short 138
    // fails.
    expect(defineValidate([entry('138', masked, { defineFormContentNew: true })])).toBe('[字段]格式不正确')
    expect(defineValidate([entry('138', masked, { defineFormContentNew: true, show: false })])).toBe('')
  })

  it('is told for the first field that fails', () => {
    // The first entry has no definition and the second is valid, so both are passed over. The
    // phone number and the email address are both wrong, but only the earlier one is reported.
    const entries = [
      { defineFormContent: '' },
      entry('x', {}),
      entry('a', { name: '电话', formType: 'phone' }),
    ]
    expect(defineValidate([...entries, entry('a', { formType: 'email' })])).toBe('[电话]格式不正确')
  })
})

// Each row holds a name, a test, texts to accept and texts to refuse. The two checks for phone
// numbers differ in strictness: `phoneReg` accepts 12345678901, while `isPhone` refuses
// 12800000000. Likewise `emailReg` allows a hyphen in the domain and the ending info, and
// `isEmail` refuses both.
it.each<[string, (text: string) => boolean, string[], string[]]>([
  [
    'phoneReg',
    text => phoneReg.test(text),
    [
      '12345678901',
      '021-1234 5678',
      '0512 123-4567',
      '(021) 1234-5678',
      '400-123-4567',
      '8001234567',
      '1234567',
    ],
    ['10345678901', '123456', '021--12345678', '138 0000 0000', '13800000000 '],
  ],
  ['isPhone', isPhone, ['13800000000', '19800000000'], ['12800000000', '138,0000000']],
  ['numberReg', text => numberReg.test(text), ['-1', '+1.50', '007'], ['.5', '1.', '1e5', '']],
  ['emailReg', text => emailReg.test(text), ['a+b@c-d.info', 'A.B@C.CN'], ['a@b', 'a@b.c', 'a b@c.cn']],
  [
    'isEmail',
    isEmail,
    ['li.lei_1@mail.corvell.com'],
    ['li@c-d.com', 'li@corvell.info', 'li..lei@a.cn', '_li@a.cn', 'li@a'],
  ],
])('%s', (_, accepts, good, bad) => {
  // Comparing lists instead of single answers makes a failure show which texts were judged
  // wrongly.
  expect(good.filter(text => !accepts(text))).toEqual([])
  expect(bad.filter(accepts)).toEqual([])
})

it('tells long texts that are no address at once', () => {
  const start = performance.now()
  // The texts fail late: one has no @, one no dot after it, and one ends in a dot. A pattern that
  // retries every split of such a text would need time that grows much faster than its length.
  for (const text of ['a'.repeat(50_000), `a@${'a'.repeat(50_000)}`, `a@${'a.'.repeat(25_000)}`]) {
    // Both checks run, since the second is reached only when the first answers false.
    expect(isEmail(text) || emailReg.test(text)).toBe(false)
  }
  expect(performance.now() - start).toBeLessThan(500)
})

it('filters by what holds a value, as lists', () => {
  // A zero is dropped here, although it satisfies a mandatory field, and so is a record such as {
  // id: 1 }.
  const conditions = ['', 0, [], { id: 1 }, null, '华东', ['a'], true].map(defineFormContent => ({
    defineFormId: '1',
    defineFormContent,
  }))
  // Single values come back wrapped in a list, and what is a list already is not wrapped again.
  expect(filterCondition(conditions).map(condition => condition.defineFormContent)).toEqual([
    ['华东'],
    ['a'],
    [true],
  ])
  // The wrapping must not reach the conditions passed in: the sixth still holds plain text.
  expect(conditions[5]!.defineFormContent).toBe('华东')
})
