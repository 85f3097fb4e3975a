/*
 * Pins down how amounts are scaled on their way out and back, and how a price is written.
 */
import { expect, it } from 'vitest'
import { getMoney, multiplyNum, priceText, setMoney, type Amount } from './money'

// With no factor the default of 1000 applies. '1,200' is no number for Number(), so it comes back
// untouched.
it.each<[Amount, number | undefined, Amount]>([
  ['12.5', undefined, 12500],
  [-3, undefined, -3000],
  [64.1, undefined, 64100],
  ['0.12345', undefined, 123.45],
  [1.2345, 1, 1.23],
  [1.005, 1, 1.01],
  [0, undefined, 0],
  ['', undefined, 0],
  [null, undefined, 0],
  ['***', undefined, '***'],
  ['1,200', undefined, '1,200'],
])('multiplies %j', (value, factor, product) => {
  expect(multiplyNum(value, factor)).toBe(product)
})

it('leaves empty and masked amounts as they are', () => {
  // toBe keeps '', null and undefined apart; multiplyNum alone would turn them into 0.
  for (const value of ['', null, undefined, '***']) {
    expect(setMoney(value)).toBe(value)
    expect(getMoney(value)).toBe(value)
  }
  expect(getMoney('12500')).toBe(12.5)
  expect(getMoney(12_345.6)).toBe(12.3456)
})

// Zero is a known amount and must not read as "--".
it.each([
  [0, '￥0'],
  [12500, '￥12.5'],
  ['***', '￥***'],
  [undefined, '￥--'],
  ['', '￥--'],
])('the price of %j reads %s', (stored, text) => expect(priceText(stored)).toBe(text))
