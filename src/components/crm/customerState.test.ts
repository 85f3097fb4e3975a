/*
 * Checks the text that is shown for one registry field at a time: codes of types, known and
 * unknown, times, plain texts and missing values.
 */
import { expect, it } from 'vitest'
import { getBusinessVal, type BusinessField } from './customerState'

it.each<[BusinessField, string | number | null | undefined, string]>([
  ['type', 1, '公司'],
  ['type', '2', '个人'],
  ['type', 3, ''],
  ['estiblishTime', '2019-04-01 00:00:00', '2019-04-01 00:00:00'],
  ['estiblishTime', null, ''],
  ['regCapital', '500万人民币', '500万人民币'],
  ['base', undefined, ''],
])('shows the %s %o as "%s"', (field, value, text) => {
  expect(getBusinessVal(field, { [field]: value })).toBe(text)
})
