/*
 * Checks that orNothing turns every failure into undefined, yet passes real mistakes in the code
 * on to reportError.
 */
import { expect, it, vi } from 'vitest'
import { memberRequest } from '@/common/clients'
import { orNothing } from './requests'

/**
 * Gives back a function, so the rejection arises only when a case calls it and is caught at once.
 */
const breakWith = (error: Error) => () => Promise.reject(error)

it.each([
  ['a mistake in the code', breakWith(new TypeError('rows.map is not a function')), 1],
  ['a refusal', breakWith(new Error('无权限访问')), 0],
  [
    'a part of the app that is out of reach',
    breakWith(new TypeError('Failed to fetch dynamically imported module: https://example.com/part.js')),
    0,
  ],
  ['a lost line', () => memberRequest.get('/any'), 0],
])('does without what %s has kept back, and reports mistakes alone', async (_, work, reports) => {
  vi.stubGlobal('fetch', breakWith(new TypeError('Failed to fetch')))
  const report = vi.fn()
  vi.stubGlobal('reportError', report)
  for (const onLine of [true, false]) {
    vi.stubGlobal('navigator', { onLine })
    expect(await orNothing(work())).toBeUndefined()
  }
  // Each case runs twice, online and offline, so one expected report counts as two.
  expect(report).toHaveBeenCalledTimes(2 * reports)
})
