/*
 * Checks which months, seconds and days a period covers, with a fixed day passed in place of
 * today. Many of the days lie at the end of a month or year, where date arithmetic slips most
 * easily.
 */
import { expect, it } from 'vitest'
import { cycle, getTimeDataMonth, periodRange, type Period } from './periods'

// Types matter here: a year other than this one is a number, and 11 is a text only for 'month'.
// For lastQuarter in January the first month is 0 - 3 = -3, which Date turns into October of 2025.
it.each<[Period, string, string | number, (string | number)[]]>([
  ['month', '2026-01-15', '2026', ['01']],
  ['month', '2026-11-15', '2026', ['11']],
  ['lastMonth', '2026-01-15', 2025, [12]],
  ['lastMonth', '2026-03-31', '2026', ['02']],
  ['lastQuarter', '2026-01-15', 2025, [10, 11, 12]],
  ['lastQuarter', '2026-06-30', '2026', ['01', '02', '03']],
  ['quarter', '2026-12-15', '2026', [10, 11, 12]],
  ['nextMonth', '2026-12-15', 2027, ['01']],
  ['nextQuarter', '2026-12-15', 2027, ['01', '02', '03']],
  ['year', '2026-12-31', '2026', ['01', '02', '03', '04', '05', '06', '07', '08', '09', 10, 11, 12]],
  ['lastYear', '2026-12-31', '2026', ['01', '02', '03', '04', '05', '06']],
  ['nextYear', '2026-01-01', '2026', ['07', '08', '09', 10, 11, 12]],
])('%s on %s is in %j the months %j', (period, day, year, month) => {
  // A time without a zone is read as local, so the day holds wherever the test runs.
  expect(getTimeDataMonth(period, new Date(`${day}T12:00:00`))).toEqual({ year, month })
})

it.each<[Period, string, string, string]>([
  ['lastMonth', '2027-01-31', '2026-12-01', '2026-12-31'],
  ['month', '2028-02-10', '2028-02-01', '2028-02-29'],
  ['nextQuarter', '2026-12-22', '2027-01-01', '2027-03-31'],
  ['year', '2026-12-22', '2026-01-01', '2026-12-31'],
])('%s on %s lasts from %s to %s', (period, day, first, last) => {
  expect(periodRange(period, new Date(`${day}T12:00:00`))).toEqual({
    beginTime: `${first} 00:00:00`,
    endTime: `${last} 23:59:59`,
  })
})

it('starts a week on Monday, also for a Sunday', () => {
  const week = cycle('2027-01-03')
  expect([week[0], week[6], week.length]).toEqual(['2026-12-28', '2027-01-03', 7])
})
