/*
 * Runs the style and colour helpers on literal inputs and compares whole results, so a stray key
 * fails too.
 */
import { expect, it } from 'vitest'
import { getFormStyle, getRandomColor, getTagcol } from './looks'

it('turns a label’s settings into a style', () => {
  const settings = '{"fontSize":14,"fontWeight":700,"color":"#f00","customWidth":50}'
  const style = { 'font-size': '14px', 'font-weight': '700', color: '#f00' }
  expect(getFormStyle(settings)).toEqual(style)
  expect(getFormStyle(settings, { width: 1 })).toEqual({ ...style, width: '50%' })
  expect(getFormStyle('')).toEqual({})
})

// No index counts as tag 1, and 9 runs past the list of eight.
it.each([
  [undefined, 'b8d900'],
  [8, '6c5ac9'],
  [9, undefined],
])('colours tag %s', (index, colour) => {
  expect(getTagcol(index)).toBe(colour)
})

// The last digit modulo 5 picks the colour: 7 gives index 2, and an id without digits counts as 0.
it.each([
  [7, '#6c5ac9'],
  [10, '#3093fd'],
  ['', '#3093fd'],
  ['张', '#3093fd'],
  // 2^53 is passed: as a number it would end in 800
  ['1234567890123456789', '#ff644c'],
])('colours the avatar of %j', (id, colour) => {
  expect(getRandomColor(id)).toBe(colour)
})
