/*
 * Checks how a dragged tile changes the order, and which tile lies under a point.
 */
import { expect, it } from 'vitest'
import { moved, placeAt } from './dragOrder'

it.each([
  [0, 2, 'bcad'],
  [3, 1, 'adbc'],
  [1, 1, 'abcd'],
])('moves the tile of place %i to place %i', (from, to, order) => {
  expect(moved([...'abcd'], from, to).join('')).toBe(order)
})

const grid = { columns: 4, columnStep: 80, rowStep: 100, width: 70, height: 90 }

// With six tiles, (85, 105) is column 1 of row 1: 1 * 4 + 1 = 5. (170, 105) would be place 6,
// which is empty.
it.each([
  // x, y, place
  [75, 10, undefined],
  [85, 95, undefined],
  [85, 105, 5],
  [170, 105, undefined],
  [330, 10, undefined],
  [-5, 10, undefined],
])('finds the tile at %i, %i', (x, y, place) => {
  expect(placeAt(x, y, grid, 6)).toBe(place)
})
