/*
 * Checks the way of the company's own fields through the filter panel: which are offered, what
 * section each becomes, and how a view's conditions turn into choices and back. One set of fields
 * serves all the tests, and expected lists follow its order.
 */
import { expect, it } from 'vitest'
import type { DefineFormVo } from '@/util/defineForm/model'
import type { ViewConfig } from '@/util/listFilter'
import { conditionsOf, fieldSections, offeredFields, presetChoices } from './fieldSections'

/**
 * The id doubles as the name, so a condition that a view gives by name turns up below under the
 * same word as key.
 */
const field = (id: string, formType: string, more: Partial<DefineFormVo> = {}): DefineFormVo => ({
  id,
  formType,
  name: id,
  ...more,
})
/**
 * Country and city share this parent, and together they make one address section, under the key of
 * the country.
 */
const address = { parentSystemField: 'home' }
const fields = [
  field('grade', 'radio', {
    formOptionVoList: [
      { identification: 'a', value: 'A' },
      { identification: 'b', value: 'B', isDeleted: 1 },
    ],
  }),
  field('region', 'region', { systemField: 'region' }),
  field('founded', 'date'),
  field('country', 'country', address),
  field('city', 'city', address),
  field('revenue', 'amount'),
  field('site', 'text'),
]

// Revenue and site get a section only for tickets, where they are typed in; other lists leave them
// out.
it.each([
  [false, ['grade several', 'region region', 'founded days', 'country address']],
  [
    true,
    ['grade several', 'region region', 'founded days', 'country address', 'revenue inputs', 'site inputs'],
  ],
])('offers the fields with a choice, and those to type in for tickets (%s)', (isTicket, offered) => {
  const sections = fieldSections(fields, isTicket)
  expect(sections.map(({ key, kind }) => `${key} ${kind}`)).toEqual(offered)
  // Option b is marked as deleted, so a single chip is left.
  expect(sections[0]).toMatchObject({ chips: [{ id: 'a', name: 'A' }] })
})

// Only the keys of the map count: `site` is offered although its value is null, and `gone` matches
// no field. Without a map nothing is offered.
it.each([
  ['all' as const, 7],
  [{ site: null, gone: null }, 1],
  [{}, 0],
  [undefined, 0],
])('offers the fields that %j names', (queryMap, count) => {
  expect(offeredFields(fields, queryMap)).toHaveLength(count)
})

it("keeps a view's conditions as they are, those on unseen fields too", () => {
  const preset = (name: string, ...defineFormContent: unknown[]) => ({ name, defineFormContent })
  const view: Pick<ViewConfig, 'queryJson'> = {
    queryJson: [{ children: [preset('revenue', 3000), preset('founded', '2020-01-01', '2020-12-31')] }],
  }
  const chosen = presetChoices(view as ViewConfig, fields)
  // An amount of 3000 thousandths is shown as 3. The two dates are no money and pass unchanged.
  expect(chosen).toMatchObject({ revenue: ['3'], founded: ['2020-01-01', '2020-12-31'], site: [] })

  const sent = conditionsOf(fields, { ...chosen, site: [''] })
  // Each field gets a condition, in the order of `fields`, also when nothing is chosen. The 3 goes
  // back to 3000, and the empty text typed for the site is dropped.
  expect(sent.map(({ defineFormContent }) => defineFormContent)).toEqual([
    [],
    [],
    ['2020-01-01', '2020-12-31'],
    [],
    [],
    [3000],
    [],
  ])
})
