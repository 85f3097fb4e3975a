/*
 * Checks that `shareRows` gives every colleague a row for each shared object, in a fixed order:
 * picks, whole modules, then the record itself.
 */
import { expect, it } from 'vitest'
import { shareRows } from './shareRows'

const record = { id: '1', type: 'customer' }
const opportunity = { id: '7', name: '', modularType: 'opportunity' }

it.each([
  ['the record alone', {}, ['1 customer']],
  ['whole modules', { modules: ['contacts'] }, ['all contacts', '1 customer']],
  [
    'picked records in place of their whole module',
    { modules: ['contacts', 'opportunity'], picks: [opportunity, { ...opportunity, dataId: '8' }] },
    ['7 opportunity', '8 opportunity', 'all contacts', '1 customer'],
  ],
])('shares %s with each colleague', (_, choice, expected) => {
  // The defaults come first so that a case may override picks and modules.
  const rows = shareRows({ colleagues: ['a', 'b'], record, picks: [], modules: [], ...choice })
  expect(rows.map(({ objectId, objectType }) => `${objectId} ${objectType}`)).toEqual(
    expected.flatMap(row => [row, row]),
  )
  // With two colleagues, three objects must give "ababab": colleagues alternate within each
  // object.
  expect(rows.map(({ dataShareId }) => dataShareId).join('')).toBe('ab'.repeat(expected.length))
})
