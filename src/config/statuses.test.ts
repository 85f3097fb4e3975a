/*
 * Checks the status tables through `lookup` and the kinds of records through `getObjType`.
 * Missing, unknown and inherited keys are tried beside ordinary codes.
 */
import { expect, it } from 'vitest'
import { getObjType } from './businessTypes'
import { callTypes, clueStatus, commonStatus, crmType, statusData, ticketStatusData } from './statuses'
import { lookup } from './vocabulary'

// Missing values find the entry under the empty key, whereas 0 is a code like others and finds
// nothing. `constructor` must not reach what objects inherit.
it.each([
  [2, '已通过'],
  ['2', '已通过'],
  [undefined, ''],
  [null, ''],
  ['', ''],
  [0, undefined],
  ['constructor', undefined],
])('finds the status %o as "%s"', (status, title) => {
  expect(lookup(statusData, status)?.title).toBe(title)
})

it('knows "no status" only where a table has an entry for it', () => {
  expect(lookup(ticketStatusData, null)).toMatchObject({ title: '', circle: '' })
  expect(lookup(clueStatus, null)).toBeUndefined()
})

// JavaScript lists integer-like keys in ascending order before other strings, wherever they were
// written, so the empty key follows the numbers.
it('offers the entries in the order of their codes, "no status" last', () => {
  expect(Object.values(callTypes)).toEqual(['呼入', '呼出', '未接', '未知', '拒接'])
  expect(Object.keys(ticketStatusData).at(-1)).toBe('')
})

it('cannot be changed', () => {
  // The write goes to an entry inside the table, so freezing only the outer object would not pass.
  expect(() => Object.assign(commonStatus[1]!, { checked: 1 })).toThrow(TypeError)
})

it('names the kinds of records', () => {
  expect(getObjType().arrivalPlan).toBe('arrival_plan')
  expect(getObjType('data', 'make_invoice')).toBe('发票')
  expect(getObjType('data', 'unheard of')).toBeUndefined()
  // a reply may lack it
  expect(getObjType('data', undefined)).toBeUndefined()
  expect(crmType.find(({ id }) => id === 'contract')?.name).toBe('订单')
})

// Exclusion goes by key, not value: `arrivalPlan` removes `arrival_plan`. In the last row, blank
// and unknown names are skipped, and `ticket` appears although the default choice lacks it.
it.each([
  [
    '',
    '',
    'clue,customer,contacts,opportunity,agent,follow,contract,arrival,arrival_plan,make_invoice,quotation,quotation_particular',
  ],
  [
    'clue,follow,quotation,arrivalPlan',
    '',
    'customer,contacts,opportunity,agent,contract,arrival,make_invoice,quotation_particular',
  ],
  ['', 'ticket,,unheard of,clue', 'ticket,clue'],
])('offers kinds of records without "%s", only "%s"', (without, only, ids) => {
  const choices = getObjType('arr', '', without, only)
  expect(choices.map(({ value }) => value).join()).toBe(ids)
})
