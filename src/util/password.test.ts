/*
 * Tries passwords at the edges of both rules, length and kinds.
 */
import { expect, it } from 'vitest'
import { isSoundPassword } from './password'

// 密码abcDE has three kinds but only 7 characters; 16 pass, 17 fail.
it.each([
  ['Abcdefg1', true],
  ['abc def1', true],
  ['密码abcDE', false],
  ['密码abcDEF', true],
  ['abcdefg1', false],
  ['ABCDEFG_', false],
  ['12345678', false],
  ['Abcdef1', false],
  ['Abcdefghijklmn12', true],
  ['Abcdefghijklmn123', false],
])('%s: %s', (text, sound) => {
  expect(isSoundPassword(text)).toBe(sound)
})
