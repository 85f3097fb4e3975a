import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import {
  countDown,
  dateToTimestamp,
  formatTime_,
  get1MonthBefor,
  get3MonthBefor,
  getDay,
  s_to_HMS,
  timeDiff,
  timeOnDay,
  timestampToTimeM,
  type TimeInput,
} from './time'

/** A Wednesday. */
const NOW = new Date(2026, 6, 15, 10, 30, 45)

beforeEach(() => {
  vi.useFakeTimers({ now: NOW })
})

afterEach(() => {
  vi.useRealTimers()
})

describe('formatTime_ with a pattern', () => {
  const stamp = new Date(2026, 0, 5, 9, 8, 7).getTime()

  it.each<[TimeInput, string | undefined, string]>([
    [stamp, undefined, '2026-01-05 09:08:07'],
    [String(stamp), 'yyyy-MM-DD HH:mm', '2026-01-05 09:08'],
    ['2026-1-5 9:08', 'YYYY/M/DD HH:mm', '2026/1/05 09:08'],
    ['2026-01-05', 'yyyy年MM月DD日 HH:mm:ss', '2026年01月05日 00:00:00'],
    ['2026-01-05 09:08:07.0', 'HH:mm:ss', '09:08:07'],
    ['2026/01/05 09:08', '[yyyy] MM', 'yyyy 01'],
    ['2026-01-05T09:08:07', '', '2026-01-05 09:08:07'],
    [new Date(stamp).toISOString(), undefined, '2026-01-05 09:08:07'],
    [new Date(stamp).toISOString().replace('Z', '+0000'), undefined, '2026-01-05 09:08:07'],
    // what V8 would read as a date of 2001
    ['订单-1', undefined, ''],
    ['abc', undefined, ''],
    ['2026-02-30', undefined, ''],
    ['0000-00-00 00:00:00', undefined, ''],
    [null, 'yyyy-MM-DD', '2026-07-15'],
    [0, 'HH:mm', '10:30'],
  ])('writes %s as %s: %s', (time, pattern, text) => {
    expect(formatTime_(time, pattern)).toBe(text)
  })

  it('leaves a missing time empty on a page', () => {
    expect(formatTime_('', 'yyyy-MM-DD', 'page')).toBe('')
    expect(formatTime_(stamp, 'yyyy-MM-DD', 'page')).toBe('2026-01-05')
  })
})

it.each([
  ['as it was stored', '2026-01-05', '2026-01-05 16:03:32', '2026-01-05 16:03:32'],
  ['at midnight on another day', '2026-01-06', '2026-01-05 16:03:32', '2026-01-06 00:00:00'],
  ['at midnight where nothing was stored', '2026-01-06', undefined, '2026-01-06 00:00:00'],
  ['now without a day', '', '2026-01-05 16:03:32', '2026-07-15 10:30:45'],
])('sends a day %s', (_, day, stored, time) => {
  expect(timeOnDay(day, stored)).toBe(time)
})

describe('formatTime_ by mode', () => {
  it.each([
    ['2026-07-15 00:00:00', '今天 00:00', '今天 00:00', '今天 00:00', '今天'],
    ['2026-07-14 23:59:59', '昨天 23:59:59', '昨天 23:59:59', '昨天 23:59:59', '昨天 '],
    ['2026-07-16 08:00:00', '明天 08:00:00', '明天 08:00:00', '明天 08:00:00', '明天'],
    ['2026-07-09 08:00:01', '07月09日 08:00:01', '7月09日 08:00', '7月09日 08:00', '2026年 7月09日'],
    ['2026-07-21 08:00:01', '07月21日 08:00:01', '7月21日 08:00', '7月21日 08:00', '2026年 7月21日'],
    ['2026-07-08 23:59:59', '07月08日 23:59:59', '7月08日 23:59', '2026/07/08', '2026年 7月08日'],
    ['2026-07-22 00:00:00', '07月22日 00:00:00', '7月22日 00:00', '2026/07/22', '2026年 7月22日'],
    ['', 'Invalid Date', 'Invalid Date', 'Invalid Date', 'Invalid Date'],
  ])('shows %j on the calendars', (time, ...texts) => {
    const modes = ['calendar', 'calendar1', 'calendar2', 'calendar3']
    expect(modes.map(mode => formatTime_(time, mode))).toEqual(texts)
  })

  it('shows the full time in calendar4, and dashes for none', () => {
    expect(formatTime_('2026-07-15 08:05', 'calendar4')).toBe('2026-7-15 08:05')
    expect(formatTime_(null, 'calendar4')).toBe('--')
  })

  it.each([
    ['month', '2024-02-10', ['2024-02-01 00:00:00', '2024-02-29 23:59:59']],
    ['week', '2026-07-15 10:00', ['2026-07-13 00:00:00', '2026-07-19 23:59:59']],
    // a Sunday ends its week
    ['week', '2026-07-19', ['2026-07-13 00:00:00', '2026-07-19 23:59:59']],
    ['month', null, ['Invalid Date', 'Invalid Date']],
  ] as const)('gives the %s of %s', (mode, time, range) => {
    expect(formatTime_(time, mode)).toEqual(range)
  })

  it('writes a period with a pattern', () => {
    expect(formatTime_(NOW, 'week', 'MM/DD')).toEqual(['07/13', '07/19'])
  })

  it('finds a day of the week at the same time of day', () => {
    const sunday = new Date(2026, 6, 19, 8, 30)
    expect(formatTime_(sunday, 'weekday', 0)).toEqual(new Date(2026, 6, 13, 8, 30))
    expect(formatTime_(sunday, 'weekday', 6)).toEqual(sunday)
  })

  it('gives milliseconds, and does not take digits for a time there', () => {
    expect(formatTime_('2026-07-15 10:30:45', 'stamp')).toBe(NOW.getTime())
    expect(dateToTimestamp('2026-07-15')).toBe(new Date(2026, 6, 15).getTime())
    expect(formatTime_('1784082645000', 'stamp')).toBeNaN()
    expect(formatTime_(null, 'stamp')).toBeNaN()
  })
})

describe('durations', () => {
  const dayAndMore = 86_400 + 3_600 + 60 + 1

  it('drops whole days, but not from a countdown', () => {
    expect(formatTime_(String(dayAndMore), 'int')).toBe('01:01:01')
    expect(formatTime_(null, 'int')).toBe('00:00:00')
    expect(s_to_HMS(dayAndMore)).toBe('01:01:01')
    expect(s_to_HMS(61.7, 'arr')).toEqual(['00', '01', '01'])
    expect(countDown(dayAndMore)).toBe('25:01:01')
    expect(countDown(360_000)).toBe('100:00:00')
  })

  it('counts minutes between whole seconds, halves upwards', () => {
    const start = new Date(2026, 0, 1, 8, 0, 0, 900)
    expect(timeDiff(start, new Date(2026, 0, 1, 8, 1, 30, 100))).toBe(2)
    expect(timeDiff(start, new Date(2026, 0, 1, 8, 1, 29, 999))).toBe(1)
    expect(timeDiff('2026-01-01 09:00', '2026-01-01 08:00')).toBe(-60)
    expect(timeDiff(start, null)).toBeUndefined()
  })
})

describe('days and months from here', () => {
  it.each([
    ['2026-03-31', '2026-02-28 00:00:00', '2025-12-31 00:00:00'],
    ['2024-03-31', '2024-02-29 00:00:00', '2023-12-31 00:00:00'],
    ['2026-01-09', '2025-12-09 00:00:00', '2025-10-09 00:00:00'],
    ['2026-05-31', '2026-04-30 00:00:00', '2026-03-03 00:00:00'],
    ['2024-05-31', '2024-04-30 00:00:00', '2024-03-02 00:00:00'],
  ])('goes back from %s', (date, oneMonth, threeMonths) => {
    expect(get1MonthBefor(date)).toBe(oneMonth)
    expect(get3MonthBefor(date)).toBe(threeMonths)
  })

  it('counts days from today', () => {
    expect([getDay(-15), getDay(0), getDay(17)]).toEqual(['2026-06-30', '2026-07-15', '2026-08-01'])
    expect(timestampToTimeM(NOW.getTime() / 1000)).toBe('2026-07-15 10:30:45')
  })
})
