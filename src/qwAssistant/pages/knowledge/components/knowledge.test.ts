import { expect, it, vi } from 'vitest'
import { byAge } from './knowledge'

it.each([
  ['2026-03-10', { '2026-03-10': '今日', '2026-03-05': '最近一周', '2026-03-02': '更早以前' }],
  ['2026-03-10', { '2026-01-10': '更早以前', '2026-02-28': '更早以前', '2025-03-10': '更早以前' }],
  ['2026-03-03', { '2026-02-28': '最近一周', '2026-02-24': '更早以前' }],
  ['2026-01-02', { '2025-12-30': '最近一周', '2025-06-30': '更早以前' }],
])('on %s the days %o', (today, days) => {
  vi.useFakeTimers({ now: new Date(`${today}T12:00:00`) })
  const groups = byAge(Object.keys(days).map(id => ({ id, recordTime: `${id} 08:00:00` })))
  vi.useRealTimers()
  const found = groups.flatMap(({ name, list }) => list.map(({ id }) => [id, name]))
  expect(Object.fromEntries(found)).toEqual(days)
})
