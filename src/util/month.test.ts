/*
 * Checks the calendar grid and the steps between months and weeks, mostly where a year or month
 * ends.
 */
import { expect, it } from 'vitest'
import { monthFrom, weekFrom, weekOf, weeksOfMonth } from './month'

// August 2026 starts on a Saturday: 5 leading days and 31 make 36, hence six weeks.
it.each([
  // month, weeks, first cell, last cell
  ['2026-12-22', 5, '2026-11-30', '2027-01-03'],
  ['2027-02-01', 4, '2027-02-01', '2027-02-28'],
  ['2026-08-15', 6, '2026-07-27', '2026-09-06'],
])('%s has %i weeks from %s to %s', (date, count, first, last) => {
  const weeks = weeksOfMonth(date)
  const cells = weeks.flat()
  expect([weeks.length, cells[0]!.date, cells.at(-1)!.date]).toEqual([count, first, last])
  expect(cells.filter(({ type }) => type === 'month')[0]!.day).toBe(1)
})

it('steps over the ends of a year', () => {
  // Steps land on the first, so January 31 can't overflow.
  expect([monthFrom('2026-12-31', 1), monthFrom('2026-01-31', -1)]).toEqual(['2027-01-01', '2025-12-01'])
  expect(weekFrom('2026-12-31', 1)).toBe('2027-01-07')
  expect(weekOf('2027-01-01')[0]!.date).toBe('2026-12-28')
})
