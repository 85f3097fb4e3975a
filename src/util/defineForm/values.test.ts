/*
 * Takes stored values through decoding, sending and showing, using field definitions built on one
 * shared option list. The decoded value is passed on to be sent, while the page text is read from
 * the stored value again, so the steps are checked against each other. Further tests cover
 * defaults, hidden fields, deleted options, the places where a record keeps its values, and the
 * preparing of definitions.
 */
import { describe, expect, it } from 'vitest'
import { prepareFields, type DefineFormVo } from './model'
import { getOptions } from './options'
import {
  getDefineFormContent,
  getFindFormVal,
  getFindFormValById,
  handleDefineFormContent,
  setFormContent,
} from './values'

/**
 * The first identification has 19 digits, more than a JavaScript number holds exactly, so decoding
 * it as a number would change it. The third option is deleted: stored values may still name it,
 * but a new form may not start with it.
 */
const options = [
  { identification: '1234567890123456789', id: '1', value: '展会' },
  { identification: 'b', id: '2', value: '官网' },
  { identification: 'c', id: '3', value: '转介绍', isDeleted: 1 as const },
]

const field = (formType: string, more: Partial<DefineFormVo> = {}): DefineFormVo => ({
  id: 'f',
  name: '字段',
  formType,
  formOptionVoList: options,
  ...more,
})

/**
 * One switch is the number 1, the other the text "1". The rows below expect both ¥ and %, so both
 * spellings must count as on.
 */
const priced = '{"showAmount":{"isEnable":1,"amountType":"CNY"},"showSign":{"isEnable":"1","sign":"%"}}'

/**
 * `setFormContent` overwrites the value inside the item, so each call builds its own item and
 * reads it back.
 */
function send(filedData: DefineFormVo, defineFormContent: unknown, show?: boolean): unknown {
  const item = { filedData, defineFormContent, show }
  setFormContent(item)
  return item.defineFormContent
}

const record = '{"id":"1234567890123456789","name":"华东机电"}'
const place = '{"lng":"121.4","lat":"31.2","address":"南京西路1号","name":"静安中心"}'

describe('a stored value is edited, sent and shown', () => {
  // After the kind come the stored, edited, sent and shown values. An amount is stored in
  // thousandths: '12500' is edited as '12.5', goes back as the number 12500 and shows as ¥12.5,
  // while a masked '***' passes unconverted. Lists are sent as JSON text.
  it.each<[string, unknown, unknown, unknown, string]>([
    ['checkbox', '["b","c"]', ['b', 'c'], '["b","c"]', '官网 | 转介绍'],
    ['checkbox', '', [], '[]', ''],
    ['checkbox', '1234567890123456789', ['1234567890123456789'], '["1234567890123456789"]', '展会'],
    ['radio', '1234567890123456789', '1234567890123456789', '1234567890123456789', '展会'],
    ['radio', '已删除的选项', '已删除的选项', '已删除的选项', '已删除的选项'],
    [
      'date_range',
      '["2026-01-01","2026-02-01"]',
      ['2026-01-01', '2026-02-01'],
      '["2026-01-01","2026-02-01"]',
      '2026-01-01  ~  2026-02-01',
    ],
    [
      'region',
      '["1000000","1100000"]',
      ['1000000', '1100000'],
      '["1000000","1100000"]',
      '["1000000","1100000"]',
    ],
    ['amount', '12500', '12.5', 12500, '¥12.5'],
    ['amount', 0, '0', '0', ''],
    ['amount', '', '', '', ''],
    ['amount', '***', '***', '***', '¥***'],
    ['percent', '30', '30', '30', '30%'],
    ['percent', '', '', '', '0%'],
    ['image', '[]', [], '[]', '[]'],
    ['upload', '[{"id":"5"}]', [{ id: '5' }], '[{"id":"5"}]', '[{"id":"5"}]'],
    ['customer', record, { id: '1234567890123456789', name: '华东机电' }, '1234567890123456789', '华东机电'],
    // a value that the server has not resolved must survive the next save
    ['customer', 'c8', 'c8', 'c8', 'c8'],
    [
      'user',
      '[{"id":"1","name":"李雷"},{"id":"2","name":"韩梅梅"}]',
      [
        { id: '1', name: '李雷' },
        { id: '2', name: '韩梅梅' },
      ],
      '[{"id":"1","name":"李雷"},{"id":"2","name":"韩梅梅"}]',
      '李雷、韩梅梅',
    ],
    ['location', place, JSON.parse(place), place, '南京西路1号 静安中心'],
    [
      'location',
      '{"address":"南京西路1号"}',
      { address: '南京西路1号' },
      '{"address":"南京西路1号"}',
      '南京西路1号',
    ],
    ['location', '', '', '', ''],
    ['country', '{"adcode":"100000","name":"中国"}', '100000', '100000', '中国'],
    ['city', '310100', '310100', '310100', '310100'],
    ['text', ' 两端空白 ', ' 两端空白 ', '两端空白', ' 两端空白 '],
    ['textarea', ' 两端空白 ', ' 两端空白 ', ' 两端空白 ', ' 两端空白 '],
    ['some_new_kind', null, '', '', ''],
  ])('%s %j', (formType, stored, edited, sent, shown) => {
    const definition = field(formType, { attributes: priced })
    const value = getDefineFormContent({ defineFormContent: stored }, definition)
    expect(value).toEqual(edited)
    expect(send(definition, value)).toBe(sent)
    expect(getFindFormVal({ defineFormContent: stored, defineFormVo: definition })).toBe(shown)
  })

  // `systemField` outranks the radio type here, so the JSON text comes out as a list.
  it('treats a field as a region for its role, whatever its type', () => {
    const region = field('radio', { systemField: 'region' })
    expect(getDefineFormContent({ defineFormContent: '["1000000"]' }, region)).toEqual(['1000000'])
  })
})

// Whether the value is a list is noted before it is emptied, so a hidden checkbox still sends '[]'
// and not an empty text.
it.each([
  ['text', '写过的字', ''],
  ['checkbox', ['b'], '[]'],
  ['customer', { id: '1' }, ''],
  ['amount', 5, ''],
])('sends a hidden %s empty', (formType, value, sent) => {
  expect(send(field(formType), value, false)).toBe(sent)
})

// A choice may only start with an option on offer: 'c' is deleted and 'gone' unknown, so both give
// the empty value. An amount's default is not divided as a stored one is: 20 stays 20. A default
// of 0 counts as given.
it.each([
  ['radio', 'b', 'b'],
  ['radio', 'c', ''],
  ['checkbox', 'b', ['b']],
  ['checkbox', 'gone', []],
  ['amount', 20, 20],
  ['number', 0, 0],
  ['date_range', undefined, ''],
])('a new %s with default %j starts as %j', (formType, defaultValue, value) => {
  const definition = field(formType, { attributes: { defaultValue } })
  expect(getDefineFormContent(undefined, definition)).toEqual(value)
  // An existing record never falls back to the default. Its empty text is decoded instead, which
  // gives a date range a list, though a new one starts as ''.
  expect(getDefineFormContent({ defineFormContent: '' }, definition)).toEqual(
    formType === 'checkbox' ? [] : formType === 'date_range' ? [] : '',
  )
})

describe('options', () => {
  it('offer a deleted one only where the value names it, and tick what it names', () => {
    const offered = (value?: unknown) =>
      getOptions(field('checkbox'), value).map(({ id, name, checked }) => [id, name, checked])
    expect(offered()).toEqual([
      ['1234567890123456789', '展会', false],
      ['b', '官网', false],
    ])
    expect(offered(['b', 'c']).slice(1)).toEqual([
      ['b', '官网', true],
      ['c', '转介绍', true],
    ])
  })

  it('come from the older list when there is no other', () => {
    const old = field('radio', { formOptionVoList: [], formOption: '[{"value":"甲"},"乙"]' })
    // Entries of the older list have no identification, so their text serves as the id, whether
    // plain or inside an object.
    expect(getOptions(old, '乙').map(({ id, checked }) => [id, checked])).toEqual([
      ['甲', false],
      ['乙', true],
    ])
  })

  it('that a shown value names stand beside its text', () => {
    const item = handleDefineFormContent({ defineFormContent: '["b","x"]', defineFormVo: field('checkbox') })
    // 'x' matches no option: it stays in the text as written but adds nothing to the list.
    expect(item).toMatchObject({ defineFormContent: '官网 | x', defineFormContentList: [options[1]] })
  })
})

it('finds a record’s value in its map, or else in its list', () => {
  const name = field('text', { id: '7' })
  const customerDetailVoList = [{ defineFormId: '7', defineFormContent: '列表' }]
  expect(getFindFormValById('customerDetailVoList', { customerDetailVoList }, name)).toBe('列表')
  const mapped = { customerDetailVoList, detailMap: { 7: '映射' } }
  expect(getFindFormValById('customerDetailVoList', mapped, name)).toBe('映射')
  // An empty map still counts as a map, so the list is not searched.
  expect(getFindFormValById('customerDetailVoList', { detailMap: {}, customerDetailVoList }, name)).toBe('')
  expect(getFindFormValById('customerDetailVoList', {}, name)).toBe('')
})

it('prepares definitions: settings parsed, a region told by its role, a country the head of its address', () => {
  const level = (formType: string, name: string) => field(formType, { name, parentSystemField: 'address' })
  const [country, province, , region] = prepareFields([
    level('country', '国家'),
    level('province', '省'),
    level('text', '门牌'),
    field('radio', { systemField: 'region', attributes: '{"isMust":1}' }),
  ])
  // The country takes in the name and type of the province behind it; the text field of the same
  // address adds nothing.
  expect(country).toMatchObject({ name: '国家/省', oldName: '国家', formTypes: ['country', 'province'] })
  expect(province!.name).toBe('省')
  expect(region).toMatchObject({ formType: 'region', attributes: { isMust: 1 } })
})
