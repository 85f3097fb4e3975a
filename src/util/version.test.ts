/*
 * Checks that versions compare number by number, by sign alone: '2.1.5' against '2.1.10' yields
 * -5.
 */
import { expect, it } from 'vitest'
import { compareVersions } from './version'

it.each([
  ['2.0', '1.9.9', 1],
  ['1.10.0', '2.0.0', -1],
  ['2.1.5', '2.1.10', -1],
  ['2.1', '2.1.0', 0],
  ['', '0.0.1', -1],
])('%s against %s', (first, second, sign) => {
  expect(Math.sign(compareVersions(first, second))).toBe(sign)
})
