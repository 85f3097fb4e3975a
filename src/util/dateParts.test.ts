/*
 * Takes dates through the trip a part-by-part picker gives them: cut into parts, offered choices,
 * clamped to the month and joined to text again. Several cases join the parts back, so one
 * expected text checks both cutting and joining.
 */
import { expect, it } from 'vitest'
import { datePartOptions, datePartsOf, firstYearOf, joinDateParts, withinMonth } from './dateParts'

// A format without an entry in the table of part counts, such as Y/m/d, yields the three parts of
// a day.
it.each([
  ['2024-02-29 08:05:09', undefined, '2024-02-29'],
  ['2024-02-29 08:05:09', 'Y/m/d', '2024-02-29'],
  ['2024-02-29 08:05:09', 'Y-m-d H:i', '2024-02-29 08:05'],
  ['2024-02-29', 'Y-m-d H:i:s', '2024-02-29 00:00:00'],
])('takes %s by the format %s for %s', (date, format, text) => {
  expect(joinDateParts(datePartsOf(date, format))).toBe(text)
})

it.each(['', 'soon'])('starts from now without a date: "%s"', date => {
  const now = new Date()
  expect(datePartsOf(date).map(Number)).toEqual([now.getFullYear(), now.getMonth() + 1, now.getDate()])
})

// Day 0 of the following month is the last of this one: 2024 and month 2 give 29.
it.each([
  ['2024-02-01', 29],
  ['2023-02-01', 28],
  ['2023-12-01', 31],
])('offers the days of %s', (date, days) => {
  expect(datePartOptions(datePartsOf(date))[2]).toHaveLength(days)
})

// Without a day there is no third part to lower, so 2026-11 passes unchanged.
it.each([
  ['2026-11-31', '2026-11-30'],
  ['2023-02-29 08:05:09', '2023-02-28 08:05:09'],
  ['2026-12-31', '2026-12-31'],
  ['2026-11', '2026-11'],
])('keeps %s within its month, at %s', (turned, date) => {
  const [day = '', time] = turned.split(' ')
  expect(joinDateParts(withinMonth([...day.split('-'), ...(time?.split(':') ?? [])]))).toBe(date)
})

// The earlier of both years wins: 2019 against 2021 starts the list at 2019.
it.each([
  ['2024-02-01', undefined, '1900'],
  ['2024-02-01', 2021, '2021'],
  ['2019-02-01', 2021, '2019'],
])('for %s offers the years from %s on, and that of the date', (date, given, first) => {
  const parts = datePartsOf(date)
  const [years] = datePartOptions(parts, firstYearOf(parts, given))
  expect([years![0]!.value, years!.at(-1)!.value]).toEqual([first, '2100'])
})
