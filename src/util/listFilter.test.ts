/*
 * These tests follow a list request from its views to its parameters. Views are merged with the
 * user's settings and one is picked to start with; fields are sorted out by what they can be used
 * for; then scope, keyword, conditions and order are put together. The last group shares one set
 * of choices between its tests.
 */
import { describe, expect, it } from 'vitest'
import type { DefineFormVo } from './defineForm/model'
import {
  effectiveScope,
  fieldSorts,
  filterFields,
  keywordFields,
  listFilterParams,
  mergeViews,
  presetsOf,
  startingView,
  type ListChoices,
  type ViewConfig,
} from './listFilter'

/**
 * The cast lets a test give members values of other types than `ViewConfig` declares, such as a
 * sort number as text.
 */
const view = (id: string, more: object = {}): ViewConfig =>
  ({ id, name: id, isDefault: 0, isEnable: 1, sort: 0, ...more }) as ViewConfig

it('orders views by their number, with the user’s own settings over the company’s', () => {
  // These count as 3, 3, 0, 0 and 0. The sort is stable, so equal numbers keep their order and the
  // ids come out as 2, 3, 4, 0, 1.
  const sorts = ['3', 3, '-1', 'abc', undefined]
  const views = sorts.map((sort, index) => view(String(index), { sort }))
  expect(mergeViews(views).map(({ id }) => id)).toEqual(['2', '3', '4', '0', '1'])

  // The numeric id still finds view '2', since ids are compared as text.
  const own = [
    { id: 2 as unknown as string, isEnable: 0 },
    { id: '4', isDefault: '1' as unknown as number },
  ]
  const merged = mergeViews(views, own)
  expect(merged[0]).toMatchObject({ id: '2', isEnable: 0 })
  // View 2 comes first but is switched off, and 3 is the first one enabled; 4 wins because it is
  // the default.
  expect(startingView(merged)!.id).toBe('4')
  // Being the default does not help a view that is switched off.
  expect(startingView(merged.map(item => ({ ...item, isEnable: 0 })))).toBeUndefined()
})

it('offers a view of which nothing else is told', () => {
  expect(startingView(mergeViews([view('1', { isEnable: undefined })]))?.id).toBe('1')
})

it('a saved view that holds `null` leaves what the company has set', () => {
  // The null entry drops out of the list, and the null name becomes undefined, which `settingsOf`
  // leaves out, so it cannot cover the company's name.
  const own = [null, { id: '1', name: null, isEnable: 0, queryJson: [null] }]
  const merged = mergeViews([view('1', { name: '我的' })], own as unknown as Partial<ViewConfig>[])
  expect(merged).toMatchObject([{ name: '我的', isEnable: 0, queryJson: [] }])
  // `withoutNull` changes its argument in place; the null survives here because `mergeViews` works
  // on a deep copy.
  expect(own[1]).toHaveProperty('name', null)
})

// An empty choice counts like "all": both leave the decision to the view.
it.each([
  ['self', 'all', 'self'],
  ['self', 'branch', 'branch'],
  ['all', '', 'all'],
  ['', 'self', 'self'],
  [undefined, undefined, 'all'],
])('view scope %s with %s chosen asks for %s', (own, chosen, scope) => {
  expect(effectiveScope(own, chosen)).toBe(scope)
})

it('is searched, sorted and narrowed by the fields that are made for it', () => {
  const kinds = [
    'text',
    'phone',
    'amount',
    'date',
    'date_range',
    'radio',
    'region',
    'city',
    'group',
    'unheard_of',
  ]
  // The kind doubles as the id, so the expected lists read as kinds.
  const fields = kinds.map((formType): DefineFormVo => ({ id: formType, name: formType, formType }))
  const name = { ...fields[0]!, id: 'name', systemField: 'name' }
  const ids = (found: DefineFormVo[]) => found.map(({ id }) => id)
  expect(ids(keywordFields([name, ...fields]))).toEqual([
    'name',
    'text',
    'phone',
    'amount',
    'city',
    'unheard_of',
  ])
  // Without a `systemField` the id becomes the sort field.
  expect(fieldSorts(fields).map(({ sortField }) => sortField)).toEqual(['phone', 'amount', 'date'])
  // The name field has a searchable kind but is left out here for its fixed role.
  expect(ids(filterFields([name, ...fields]))).toEqual(kinds.filter(kind => kind !== 'group'))
})

describe('the request of a list', () => {
  const fields = [
    { id: 'f1', name: '姓名', formType: 'text', systemField: 'name' },
    { id: 'f2', name: '金额', formType: 'amount', systemField: null },
  ] as DefineFormVo[]
  // The filter holds a `dataPermission` of its own to show that the computed scope, spread later,
  // replaces it.
  const choices: ListChoices = {
    permission: { dataPermission: 'all', dataPermissions: 'u1,u2' },
    sort: { name: '', sortField: 'f2', formType: 'amount', orderType: 'asc' },
    filter: { isMake: ['1'], dataPermission: 'panel' },
    conditions: fields.map(field => ({ ...field, defineFormId: field.id, defineFormContent: '' })),
    keyword: '李',
    keywordField: fields[0],
  }

  it('carries the keyword as a condition on its field, and only conditions with a value', () => {
    // This changes the shared choices for later tests too; the next one passes no `fieldDataKey`,
    // so these conditions are not read there.
    choices.conditions[1]!.defineFormContent = ['5']
    const params = listFilterParams(choices, 'contactsDetailList')
    expect(params).toMatchObject({
      isMake: ['1'],
      dataPermission: 'all',
      permission: { dataPermission: '', typeDataPermission: 'all', dataPermissions: 'u1,u2' },
      sortField: 'f2',
      isForm: 1,
      contactsDetailList: [
        { defineFormId: 'f2', defineFormContent: ['5'] },
        { likeQuery: true, defineFormId: 'f1', systemField: 'name', defineFormContent: ['李'] },
      ],
    })
    expect(params).not.toHaveProperty('q')
    // With a data key but no keyword field the keyword is dropped, and only the condition on f2
    // remains.
    expect(listFilterParams({ ...choices, keywordField: undefined }, 'x').x).toHaveLength(1)
    expect(listFilterParams(choices).q).toBe('李')
  })

  it('takes a view’s scope, template and presets; the one on the keyword’s field fills the keyword', () => {
    const preset = (name: string, ...defineFormContent: string[]) => ({ name, defineFormContent })
    // The presets arrive as JSON text and name their fields by `name` rather than `defineFormId`.
    const own = view('v', {
      dataPermissions: 'self',
      templateId: 't1',
      queryJson: JSON.stringify([{ children: [preset('f1', '张'), preset('f2', '9')] }]),
    })
    // The choices ask for "all", so the view's "self" decides.
    expect(listFilterParams({ ...choices, view: own })).toMatchObject({
      ticketTemplateId: 't1',
      permission: { dataPermission: 'self', typeDataPermission: 'self' },
    })
    const { conditions, keyword } = presetsOf(own, fields, 'f1')
    expect(keyword).toBe('张')
    // Each field gets a condition in field order; the one for f1 stays empty because its preset
    // went into the keyword.
    expect(conditions.map(({ defineFormContent }) => defineFormContent)).toEqual(['', ['9']])
  })
})
