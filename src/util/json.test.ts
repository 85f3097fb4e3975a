/*
 * Tables feed `parseJson` raw texts and `withoutNull` ready values, and compare the complete
 * results.
 */
import { expect, it } from 'vitest'
import { parseJson, withoutNull } from './json'

// 9007199254740991 has 16 digits and so matches the pattern, but is still a safe integer and stays
// a number. In the last row the text ends after two backslashes: an even count leaves the
// quotation mark unescaped, so `n` behind it is converted.
it.each([
  ['an id at the top', '1234567890123456789', '1234567890123456789'],
  [
    'ids at any depth',
    '{"id":1234567890123456789,"list":[ {"a":[-1234567890123456789]} ]}',
    {
      id: '1234567890123456789',
      list: [{ a: ['-1234567890123456789'] }],
    },
  ],
  ['numbers that are kept whole', '[9007199254740991,0,-12.5,1e3]', [9007199254740991, 0, -12.5, 1000]],
  [
    'long fractions stay numbers',
    '[1234567890123456789,31.230416123456789012]',
    ['1234567890123456789', 31.230416123456789],
  ],
  [
    'digits inside texts are left alone',
    '{"ids":"1,1234567890123456789","said":"\\"a\\":1234567890123456789,\\\\","n":1234567890123456789}',
    { ids: '1,1234567890123456789', said: '"a":1234567890123456789,\\', n: '1234567890123456789' },
  ],
])('reads %s', (_, json, value) => {
  expect(parseJson(json)).toEqual(value)
})

it('refuses what is not JSON', () => {
  // The digits follow a word, not the start, a colon, comma or bracket, so the text reaches
  // `JSON.parse` unchanged.
  expect(() => parseJson('order 1234567890123456789')).toThrow(SyntaxError)
})

it.each([
  ['alone', null, undefined],
  ['as a member, at any depth', { a: null, b: { c: null } }, { a: undefined, b: { c: undefined } }],
  ['among records', [null, { id: '1', list: [null] }, null], [{ id: '1', list: [] }]],
  ['among plain values, which keep their places', ['a', null, 0, null], ['a', undefined, 0, undefined]],
  ['in a text, which stays as it is', { text: '{"a":null}' }, { text: '{"a":null}' }],
])('`null` is nothing: %s', (_, sent, read) => {
  // `toEqual` would treat a member that is undefined like an absent one; the strict form tells
  // them apart.
  expect(withoutNull(sent)).toStrictEqual(read)
})
