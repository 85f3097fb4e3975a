/*
 * Runs small records through the choice of what a detail screen shows: which fields of a layout
 * appear, how groups nest, and what emptiness and rules take away. One list and one layout serve
 * the first two layout tests, so a change to either shifts the expected results of both.
 */
import { expect, it } from 'vitest'
import { detailPlaces, hasValue, webAddress, type DetailEntry, type DetailPlace } from './detail'
import { noRules, readRules } from './rules'

/**
 * One text serves as both id and identification, because places are looked up by identification
 * while rules ask for values by id.
 */
const entry = (id: string, defineFormContent: unknown, formType = 'text', more = {}): DetailEntry => ({
  defineFormContent,
  defineFormVo: { id, identification: id, name: id, formType },
  ...more,
})
/**
 * A box becomes a pair of its id and its children's ids, so nesting stays visible in the
 * comparison.
 */
const shape = (places: DetailPlace[]): unknown[] =>
  places.map(({ entry, children }) =>
    children ? [entry.defineFormVo.id, shape(children)] : entry.defineFormVo.id,
  )

/**
 * The values sit on the edge of emptiness: the text "[]" counts as empty, but "0" and "{}" are
 * texts that count as filled.
 */
const list = [
  entry('name', 'Li'),
  entry('header', 'x', 'text', { pageHide: true }),
  entry('owner', 'x', 'master'),
  entry('box', '', 'group'),
  entry('empty', ''),
  entry('tags', '[]', 'checkbox'),
  entry('zero', '0', 'number'),
  entry('place', '{}', 'location'),
  entry('price', '2500', 'amount'),
]
const group = (...ids: string[]) => ({
  identification: 'box',
  id: 'group',
  children: ids.map(identification => ({ identification })),
})
/**
 * "missing" has no entry in the list and is skipped; "place" stands both outside and inside the
 * group to show that only the outer one survives.
 */
const layout = [
  ...['name', 'header', 'owner', 'missing', 'place'].map(identification => ({ identification })),
  group('empty', 'tags', 'zero', 'place'),
]

it('shows the fields of the layout that the record has, and a place only outside groups', () => {
  expect(shape(detailPlaces({ layout, list, rules: noRules }))).toEqual([
    'name',
    'place',
    ['box', ['empty', 'tags', 'zero']],
  ])
})

it('leaves empty fields and groups out on demand', () => {
  const places = (items: typeof layout) =>
    shape(detailPlaces({ layout: items, list, rules: noRules, collapseToEmpty: true }))
  expect(places(layout)).toEqual(['name', 'place', ['box', ['zero']]])
  // A group whose fields are all empty goes as a whole, heading included.
  expect(places([group('empty', 'tags')])).toEqual([])
})

it('hides by the rules, which compare amounts in units', () => {
  const rules = readRules({
    dataJson: JSON.stringify({
      formLayoutRuleVoList: [
        {
          isEnable: 1,
          formConfigVo: {
            jsonDataList: [
              {
                condition: [{ field: 'price', formType: 'amount', symbol: 'EQ', defineFormContent: ['2.5'] }],
                operation: [{ childOperation: [{ operationType: 'show', field: 'name' }] }],
              },
            ],
          },
        },
      ],
    }),
  })
  const names = (price: string) =>
    shape(
      detailPlaces({
        layout: [{ identification: 'name' }],
        list: [entry('name', 'Li'), entry('price', price, 'amount')],
        rules,
      }),
    )
  // The rule wants 2.5 units. A stored 2500 is in thousandths and meets it, while a stored 2.5 is
  // far less than one unit, so the field to be shown stays hidden.
  expect([names('2500'), names('2.5')]).toEqual([['name'], []])
})

it.each([
  [undefined, false],
  [0, false],
  ['0', true],
  [{}, false],
  [['a'], true],
])('%j counts as a value: %s', (defineFormContent, expected) => {
  expect(hasValue({ defineFormContent })).toBe(expected)
})

it.each([
  ['example.com', 'https://example.com'],
  ['http://example.com', 'http://example.com'],
  ['javascript:alert(1)//http://x', 'https://javascript:alert(1)//http://x'],
])('%s opens %s', (text, address) => {
  expect(webAddress(text)).toBe(address)
})
