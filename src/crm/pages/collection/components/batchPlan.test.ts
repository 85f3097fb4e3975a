/*
 * Runs the arithmetic of batch plans through tables of cases: amounts split into parts, due days
 * counted from a first day, and the complaints about input that cannot be worked out. The same
 * small builder makes the input of both date tables. Those that give days must also pass without a
 * complaint.
 */
import { expect, it } from 'vitest'
import { cycleComplaint, cycleDates, splitMoney, type Cycle } from './batchPlan'

// Six parts of 100000: the share is 16660 and 40 are left over, so the first four parts get 10
// more each.
it.each([
  [100_000, 3, [33_330, 33_330, 33_340]],
  [100_000, 6, [16_670, 16_670, 16_670, 16_670, 16_660, 16_660]],
  [50, 3, [20, 20, 10]],
  [20, 3, [10, 10, 0]],
  [70, 2, [30, 40]],
  [290, 2, [140, 150]],
  // a third decimal, and a fourth, stay with the last part
  [10_005, 2, [5000, 5005]],
  [10_025, 4, [2510, 2510, 2500, 2505]],
  [12_345.6, 2, [6170, 6175.6]],
])('splits %d thousandths into %d parts that add up to it', (money, count, parts) => {
  expect(splitMoney(money, count)).toEqual(parts)
  expect(parts.reduce((sum, part) => sum + part * 100, 0)).toBe(money * 100)
})

const cycle = (time: string, date: string, type: Cycle['type'], num: string): Cycle => ({
  time,
  date,
  type,
  num,
})

// Each day is counted from the first, not from the one before: 31 January gives 29 February, then
// 31 March again.
it.each([
  [cycle('2024-02-28', '1', 'day', '3'), '2024-02-28 2024-02-29 2024-03-01'],
  [cycle('2024-12-25', '2', 'week', '2'), '2024-12-25 2025-01-08'],
  [cycle('2024-01-31', '1', 'month', '4'), '2024-01-31 2024-02-29 2024-03-31 2024-04-30'],
  [cycle('2024-12-15', '13', 'month', '3'), '2024-12-15 2026-01-15 2027-02-15'],
  [cycle('2024-02-29', '1', 'years', '5'), '2024-02-29 2025-02-28 2026-02-28 2027-02-28 2028-02-29'],
  [cycle('2024-05-01', '0', 'month', '2'), '2024-05-01 2024-05-01'],
  [cycle('2024-05-01', '1', 'month', '0'), ''],
])('finds the days of %o', (given, days) => {
  expect(cycleDates(given).join(' ')).toBe(days)
  expect(cycleComplaint(given)).toBe('')
})

// The cases follow the order of the checks, in which the first gap found is the one reported.
it.each([
  [cycle('', '', 'day', ''), '请填写计划回款日期'],
  [cycle('2024-05-01', '', 'day', ''), '请填写间隔时间'],
  [cycle('2024-05-01', '1', 'day', ''), '请填写计划回款条数'],
  [cycle('2024-05-01', '1', 'day', '100000'), '最多生成360期回款'],
  [cycle('2024-05-01', '9999', 'years', '9'), '计划回款日期过晚'],
])('does not work out %o', (given, complaint) => {
  expect(cycleComplaint(given)).toBe(complaint)
})
