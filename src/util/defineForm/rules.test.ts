/*
 * These tests pin three answers the rules give: whether a condition holds for a value, which state
 * each field of a layout gets, and which options a dependent choice keeps. Small helpers build
 * fields, layout places and rules, and `rulesOf` turns the rules into the server's JSON text, so
 * nearly every scenario passes through `readRules` before `evaluate`, `isOffered` or
 * `offeredBelow` sees it. Values come from plain records or fixed answers, and nothing is shared
 * that one test could change for another.
 */
import { describe, expect, it } from 'vitest'
import { equalValue } from './compare'
import type { FormStyleItem } from './layout'
import type { DefineFormVo } from './model'
import { evaluate, isOffered, offeredBelow, readRules, type FormRules, type Operation } from './rules'

describe('a condition', () => {
  // The kind decides how two values are compared. "10" is greater than "9" as a number, though it
  // sorts lower as text, and the amounts 100.004 and 100 are equal. For a checkbox, LIKE needs
  // only one shared key: a, b against b, c holds through b. For a region it also accepts a longer
  // path that begins with the expected one. A province is compared by the `adcode` inside its JSON
  // text. A symbol that is not known does not hold.
  it.each([
    // value, symbol, expected, kind, holds
    ['5', 'EQ', ['5'], 'text', true],
    [5, 'EQ', ['5'], 'number', true],
    ['', 'EQ', [''], 'text', false],
    ['', 'N', ['5'], 'text', true],
    ['0', 'EQ', ['0'], 'number', false],
    ['100', 'EQ', ['100.00'], 'amount', true],
    ['100.004', 'EQ', ['100'], 'amount', true],
    ['0', 'EQ', ['0'], 'amount', true],
    ['0', 'LT', ['5'], 'amount', false],
    ['10', 'GT', ['9'], 'number', true],
    ['10', 'DGT', ['9'], 'number', true],
    ['10', 'LTE', ['10'], 'number', true],
    ['5', 'GT', ['0'], 'number', false],
    ['2026-05-01', 'GT', ['2026-04-30'], 'date', true],
    ['', 'GT', ['2026-04-30'], 'date', false],
    [['a', 'b'], 'LIKE', ['b', 'c'], 'checkbox', true],
    [['a', 'b'], 'NLIKE', ['b', 'c'], 'checkbox', false],
    ['ab', 'LIKE', ['a'], 'radio', false],
    ['Shanghai', 'LIKE', ['hai'], 'text', true],
    [['1000000', '1100000'], 'EQ', [['1000000', '1100000']], 'region', true],
    [['1000000', '1100000', '1110000'], 'LIKE', [['1000000', '1100000']], 'region', true],
    [JSON.stringify({ adcode: '330000', name: '浙江' }), 'EQ', ['330000'], 'province', true],
    ['2.10', 'STARTWITH', ['2.10'], 'text', true],
    ['2.10', 'LIKE', ['.10'], 'number', true],
    ['2.10', 'ENDWITH', ['0'], 'amount', true],
    ['abc', 'STARTWITH', ['ab'], 'text', true],
    ['abab', 'ENDWITH', ['ab'], 'text', true],
    [[], 'IS', [], 'checkbox', true],
    [{ id: '7', name: 'Li' }, 'ISN', [], 'contacts', true],
    ['x', 'SOMETHING', ['x'], 'text', false],
  ])('%j %s %j (%s): %s', (value, symbol, expected, formType, holds) => {
    // The rows read as value, symbol, expected, while the function takes the expected list before
    // the symbol.
    expect(equalValue(value, expected, symbol, formType)).toBe(holds)
  })
})

/**
 * The id and the identification differ on purpose. Layout items find their field by
 * identification, whereas rules, dependencies and `valueOf` use the id, so mixing the two up would
 * make tests fail.
 */
const field = (id: string, more: Partial<DefineFormVo> = {}): DefineFormVo => ({
  id,
  identification: `key-${id}`,
  name: id,
  formType: 'text',
  ...more,
})
/**
 * The `id` of a layout item is not a field's id: "group" there marks a box that takes its fields
 * along when it is hidden.
 */
const place = (id: string, more: Partial<FormStyleItem> = {}): FormStyleItem => ({
  identification: `key-${id}`,
  ...more,
})
const is = (id: string, value: string) => ({
  field: id,
  formType: 'text',
  symbol: 'EQ',
  defineFormContent: [value],
})

type Condition = ReturnType<typeof is>
/**
 * Each alternative is split: its first condition goes to the outer `condition`, the others to
 * `childCondition`. `readRules` has to join both again, so [a is 1, c is 1] applies only if both
 * parts were read. An empty alternative leaves both lists empty.
 */
const rule = (type: Operation, ids: string | string[], ...alternatives: Condition[][]) => ({
  isEnable: 1,
  formConfigVo: {
    jsonDataList: alternatives.map(([first, ...others]) => ({
      condition: first ? [first] : [],
      operation: [{ childCondition: others, childOperation: [{ operationType: type, field: ids }] }],
    })),
  },
})
const rulesOf = (formLayoutRuleVoList: object[], formDependVoList: object[] = []): FormRules =>
  readRules({ id: '1', dataJson: JSON.stringify({ formLayoutRuleVoList, formDependVoList }) })

/**
 * Unless a layout is given, the five fields stand side by side. The result has entries only for
 * fields that the layout places, so a test with its own layout can ask only for those.
 */
function statesOf(rules: FormRules, values: Record<string, unknown>, layout?: FormStyleItem[]) {
  const ids = ['a', 'b', 'c', 'd', 'box']
  return evaluate({
    rules,
    fields: ids.map(id => field(id)),
    layout: layout ?? ids.map(id => place(id)),
    // A field without a given value reads as undefined.
    valueOf: id => values[id],
  })
}

describe('layout rules', () => {
  it('show a field while one of their alternatives holds altogether', () => {
    const rules = rulesOf([rule('show', 'b', [is('a', '1'), is('c', '1')], [is('a', '2')])])
    const shown = (values: object) => statesOf(rules, { ...values }).get('b')!
    // The first alternative also needs c, and the second needs a to be 2, so neither holds and b
    // is hidden. Being hidden makes it mute as well.
    expect(shown({ a: '1' })).toMatchObject({ show: false, mute: true })
    expect(shown({ a: '1', c: '1' })).toMatchObject({ show: true, mute: false })
    expect(shown({ a: '2' }).show).toBe(true)
    // No rule names d, so it gets the defaults: shown, neither required nor read-only.
    expect(statesOf(rules, {}).get('d')).toMatchObject({ show: true, required: false, readonly: false })
  })

  it('hide what they show without a condition, and stay silent when switched off', () => {
    // An alternative without conditions never applies, yet the rule still names b, and a named
    // field is shown only while an alternative holds.
    expect(statesOf(rulesOf([rule('show', 'b', [])]), {}).get('b')).toMatchObject({ show: false, mute: true })
    // `readRules` drops the rule that is switched off, so b is not named at all and stays visible.
    const off = { ...rule('show', 'b', [is('a', '1')]), isEnable: 0 }
    expect(statesOf(rulesOf([off]), {}).get('b')!.show).toBe(true)
  })

  it('let what they lock count as empty on new records, and require what they name', () => {
    const rules = rulesOf([
      rule('readonly', 'b', [is('a', '1')]),
      rule('required', ['c', 'd'], [is('a', '1')]),
    ])
    const states = statesOf(rules, { a: '1' })
    // A locked field stays in sight but counts as empty, because `keepsLocked` is left at its
    // default of false.
    expect(states.get('b')).toMatchObject({ readonly: true, mute: true, show: true })
    expect([...states].filter(([, state]) => state.required).map(([id]) => id)).toEqual(['c', 'd'])
  })

  it('take the fields of a hidden group along at any depth, over the fields’ own rules', () => {
    const rules = rulesOf([rule('show', 'box', [is('a', '1')]), rule('show', 'c', [is('b', '1')])])
    const layout = [
      place('box', {
        id: 'group',
        children: [place('c'), place('x', { id: 'group', children: [place('d')] })],
      }),
    ]
    // With a empty the box is hidden. That outweighs c's own rule, which b satisfies, and it
    // reaches d through the inner group. No field belongs to x, so x adds no group of its own, but
    // its children are still walked.
    const hidden = statesOf(rules, { b: '1' }, layout)
    expect([hidden.get('c')!.show, hidden.get('d')!.show, hidden.get('d')!.mute]).toEqual([
      false,
      false,
      true,
    ])
    // An open box does not show c by itself: b is empty now, so c's own rule keeps it hidden.
    const shown = statesOf(rules, { a: '1' }, layout)
    expect([shown.get('c')!.show, shown.get('d')!.show]).toEqual([false, true])
  })

  it('only spare the fields of a hidden address the question', () => {
    const rules = rulesOf([rule('show', 'box', [is('a', '1')])])
    // A box whose item id is not "group" is treated as an address. Its fields are then marked as
    // waived rather than hidden, and their values keep counting.
    const states = statesOf(rules, {}, [place('box', { id: 'region_location', children: [place('c')] })])
    expect(states.get('c')).toMatchObject({ show: true, mute: false, waived: true })
  })

  it('read a field as empty when others hide it, and in a circle as it stands', () => {
    // d hides c, which hides b
    const chain = rulesOf([rule('show', 'b', [is('c', '1')]), rule('show', 'c', [is('d', '1')])])
    const shown = (rules: FormRules, values: object) =>
      [...statesOf(rules, { ...values })].filter(([, { show }]) => show).map(([id]) => id)
    expect(shown(chain, { c: '1', d: '1' })).toEqual(['a', 'b', 'c', 'd', 'box'])
    // c still holds 1, but with d empty it is hidden and therefore read as empty, which hides b
    // too.
    expect(shown(chain, { c: '1' })).toEqual(['a', 'd', 'box'])

    const circle = rulesOf([rule('show', 'a', [is('b', '1')]), rule('show', 'b', [is('a', '1')])])
    expect(shown(circle, { a: '1', b: '1' })).toEqual(['a', 'b', 'c', 'd', 'box'])
    // To decide on a, the rule of b is read while a is still open, so a's 1 is taken as it stands
    // and b is shown. As b itself holds nothing, a is then hidden. Without the set of open fields
    // the two rules would call each other endlessly.
    expect(shown(circle, { a: '1' })).toEqual(['b', 'c', 'd', 'box'])
  })

  it('take a choice along with the one that it hangs on, also where two hang on each other', () => {
    const links = [
      { parentFormId: 'a', formId: 'b' },
      { parentFormId: 'b', formId: 'a' },
    ]
    // Only a has a rule; b can become mute solely through its parent a. Since a hangs on b in
    // turn, the search has to remember the fields it has passed, or it would not end once c shows
    // a.
    const rules = rulesOf([rule('show', 'a', [is('c', '1')])], links)
    const isMute = (values: object) => statesOf(rules, { ...values }).get('b')!.mute
    expect([isMute({}), isMute({ c: '1' })]).toEqual([true, false])
  })

  it('do nothing to the fields of a box that they lock or require', () => {
    // Both conditions hold here, so the states stay false only because boxes are exempt and
    // because locks and requirements are not passed down to children.
    const rules = rulesOf([rule('readonly', 'box', [is('a', '1')]), rule('required', 'box', [is('a', '1')])])
    const layout = [place('box', { id: 'group', children: [place('c')] })]
    for (const id of ['box', 'c'])
      expect(statesOf(rules, { a: '1' }, layout).get(id)).toMatchObject({
        readonly: false,
        required: false,
        mute: false,
      })
  })

  it('find an option by its key, its id or its label', () => {
    const options = [{ identification: 'k1', id: '900', value: '重点客户' }]
    for (const name of ['k1', '900', '重点客户']) {
      // The field holds k1 each time. Whatever the condition calls the option, it is translated to
      // the option's identification before the comparison.
      const condition = { field: 'a', formType: 'radio', symbol: 'EQ', defineFormContent: [name] }
      const states = evaluate({
        rules: rulesOf([rule('show', 'b', [condition])]),
        fields: [field('a', { formType: 'radio', formOptionVoList: options }), field('b')],
        layout: [place('b')],
        valueOf: () => 'k1',
      })
      expect(states.get('b')!.show).toBe(true)
    }
  })

  // Absent or unusable settings end in empty rules, so the defaults apply.
  it.each([undefined, null, {}, { dataJson: 'no json' }, { dataJson: '""' }])('%j: no rules', settings => {
    expect(statesOf(readRules(settings), {}).get('a')).toMatchObject({ show: true, required: false })
  })
})

describe('dependent options', () => {
  const options = (...keys: string[]) => keys.map(key => ({ identification: key, value: `label ${key}` }))
  const fields = [
    field('parent', { formType: 'checkbox', formOptionVoList: options('p1', 'p2', 'p3', 'p4') }),
    field('child', { formType: 'checkbox', formOptionVoList: options('c1', 'c2', 'c3') }),
  ]
  // p2 names its child option by label. The list under p4 is empty, so the one under its label is
  // used instead. p3 is listed only by label, which does not count for an option that has a key,
  // so it offers nothing.
  const jsonData = { p1: ['c1'], p2: ['label c2'], p4: [], 'label p4': ['c3'], 'label p3': ['c3'] }
  const rules = rulesOf([], [{ formId: 'child', parentFormId: 'parent', formConfigVo: { jsonData } }])
  // `valueOf` ignores which field is asked for, as only the parent's value is read.
  const offered = (held: unknown, given = fields) =>
    fields[1]!
      .formOptionVoList!.filter(option => isOffered(option, 'child', rules, given, () => held))
      .map(option => option.identification)

  it.each([
    [['p1'], ['c1']],
    [
      ['p1', 'p2'],
      ['c1', 'c2'],
    ],
    ['p2', ['c2']],
    ['p3', []],
    ['p4', ['c3']],
    ['', []],
    [[], []],
  ])('%j offers %j', (held, expected) => {
    expect(offered(held)).toEqual(expected)
  })

  it('offer nothing when the field above is not part of the form, and everything without a dependency', () => {
    // Without the parent's definition the held key p1 names no option, so nothing can be allowed.
    expect(offered(['p1'], [fields[1]!])).toEqual([])
    expect(isOffered({ value: 'x' }, 'parent', rules, fields, () => '')).toBe(true)
  })

  it('follow a chain as far as something changes, even when it leads back', () => {
    // Each option allows only its equal below, so a child keeps its value just when it matches its
    // parent's.
    const link = (parentFormId: string, formId: string) => ({
      parentFormId,
      formId,
      formConfigVo: { jsonData: { 1: ['1'], 2: ['2'] } },
    })
    const chain = rulesOf(
      [],
      [link('a', 'b'), link('b', 'c'), link('c', 'a'), link('a', 'd'), link('d', 'e')],
    )
    const choices = [...'abcde'].map(id => ({
      id,
      name: id,
      formType: 'radio',
      formOptionVoList: ['1', '2'].map(identification => ({ identification, value: identification })),
    }))
    const below = (values: Record<string, string>) =>
      Object.fromEntries(offeredBelow(['a'], chain, choices, id => values[id]))
    // b does not fit a's 2 and is emptied, which empties c; a is where the search began and is
    // left alone. d fits and stays, so e below it is not looked at, although 1 would not fit 2.
    expect(below({ a: '2', b: '1', c: '1', d: '2', e: '1' })).toEqual({ b: '', c: '' })
    expect(below({ a: '2', b: '1', c: '1', d: '1', e: '1' })).toEqual({ b: '', c: '', d: '', e: '' })
  })
})
