/*
 * Checks how overdue records are marked and worded, how bare seconds are worded, and how linked
 * records are grouped. The overdue cases pass a fixed `now`, so the clock has no influence, and
 * they look at both the returned text and the record, which is changed in place.
 */
import { describe, expect, it } from 'vitest'
import { anModular, getTimeDiff, timeoutCalculation } from './schedule'

/**
 * Month 11 is December, as `Date` counts months from 0. The 700 milliseconds vanish when times are
 * floored to seconds, so an end at 12:00:00 equals now and is not overdue.
 */
const now = new Date(2026, 11, 22, 12, 0, 0, 700)

describe('a schedule', () => {
  it.each([
    ['2026-12-22 11:58:30', '超时1分30秒'],
    ['2026-12-22 11:58:00', '超时2分'],
    ['2026-12-22 11:59:59', '超时1秒'],
    ['2026-12-21 10:57:00', '超时1天1小时3分'],
    [now.getTime() - 3_600_000, '超时1小时0分'],
  ])('that ended at %s is overdue: %s', (endTime, text) => {
    const record = { endTime, isComplete: 0 }
    expect(timeoutCalculation(record, now)).toBe(text)
    expect(record).toMatchObject({ isComplete: 2, diffText: text })
  })

  it.each([
    ['ends this second', { endTime: '2026-12-22 12:00:00', isComplete: 0 }],
    ['has no end', { endTime: null, isComplete: 0 }],
    ['is complete', { endTime: '2026-12-01 12:00:00', isComplete: 1 }],
  ])('that %s is not overdue', (_, record) => {
    // The copy is taken first because the call may write to the record it is given.
    const before = { ...record }
    expect(timeoutCalculation(record, now)).toBeUndefined()
    expect(record).toEqual(before)
  })
})

// A single argument takes the branch without the prefix 超时, where negative seconds are raised to
// 0.
it.each([
  [45, '45秒'],
  [0, '0秒'],
  [-3, '0秒'],
  [3600, '1小时0分'],
])('says %d seconds as %s', (seconds, text) => {
  expect(getTimeDiff(seconds)).toBe(text)
})

it('groups linked records by kind, in order of appearance', () => {
  const groups = anModular([
    { modularType: 'follow', modularId: '1' },
    { modularType: 'contract', modularId: '2', name: '年度维保' },
    { modularType: 'follow', modularId: '3', name: '电话回访' },
  ])
  expect(groups).toMatchObject([
    {
      id: 'follow',
      name: '跟进记录',
      modularId: ['1', '3'],
      modularData: [{ name: '跟进记录' }, { name: '电话回访' }],
    },
    { id: 'contract', name: '订单', modularId: ['2'] },
  ])
})
