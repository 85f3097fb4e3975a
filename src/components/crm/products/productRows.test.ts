/*
 * Runs useProductRows without a screen, through marking, confirming, editing, copying and sending.
 * Most cases start from withRows, which marks two products under different types and confirms
 * them, so a camera at 0.1 and a belt at 12.5 stand as rows that come to 12.6. Edits are made as
 * the screen would make them: a value is set on the row, then update is called. The optional
 * recount callback is passed where its calls matter, and it also changes how fractions of a count
 * are treated.
 */
import { expect, it, vi } from 'vitest'
import type { Product } from '@/mixins/records/products'
import { COPIED, useProductRows } from './productRows'

const camera: Product = { id: '1', name: '相机', number: 'VS', price: 0.1 }
const belt: Product = { id: '2', name: '皮带', number: 'CV', price: 12.5 }

function withRows(recount?: (total: number) => void) {
  const products = useProductRows({ recount })
  products.toggle(camera, 'a')
  products.toggle(belt, 'b')
  products.confirm()
  return products
}

const shown = ({ rows }: ReturnType<typeof useProductRows>) =>
  rows.value.map(({ name, count, totalPrice }) => [name, count, totalPrice])

// Plain multiplication would make 0.1 times 3 come to 0.30000000000000004. An empty count reads as
// 0 and is reset to 1 like the others. The count is compared as a number because '3' stays the
// text that was typed.
it.each([
  ['3', 3, 0.3],
  ['0', 1, 0.1],
  ['', 1, 0.1],
  ['-2', 1, 0.1],
])('takes %j as a count of %d, without fractions of a fen', (typed, count, total) => {
  const products = withRows()
  const [row] = products.rows.value
  row!.count = typed
  products.update(row!)
  expect([Number(row!.count), row!.totalPrice]).toEqual([count, total])
})

// With recount 2.7 is cut to 2, so the total is 0.2 + 12.5 = 12.7; without it the count goes back
// to 1.
it('cuts a fraction of a piece where an amount follows the rows, and starts again where none does', () => {
  const recount = vi.fn()
  for (const [products, count] of [
    [withRows(recount), 2],
    [withRows(), 1],
  ] as const) {
    const [row] = products.rows.value
    row!.count = '2.7'
    products.update(row!)
    expect(row!.count).toBe(count)
  }
  // marks in the catalogue change no amount before they are confirmed
  expect(recount.mock.calls).toEqual([[12.6], [12.7]])
})

// Removing the belt's only row takes its mark as well, otherwise the next confirm would bring it
// back. The camera keeps its count of 2, and the new product comes last.
it('keeps the rows that stand when more is chosen, and what was taken out stays out', () => {
  const products = withRows()
  const [first] = products.rows.value
  products.step(first!, 1)
  products.remove(products.rows.value[1]!)
  expect([...products.markedIds.value]).toEqual(['1'])
  products.toggle({ ...belt, id: '3', name: '滚筒' }, 'b')
  products.confirm()
  expect(shown(products)).toEqual([
    ['相机', 2, 0.2],
    ['滚筒', 1, 12.5],
  ])
})

it('starts from the products of another deal, which can be unmarked like any other', () => {
  const products = withRows()
  products.clear()
  products.copy([{ productId: '1', name: '相机', unitPrice: 8, count: 5, totalPrice: 40 }])
  // The copied camera stands under COPIED, yet toggling it under type 'a' unmarks it, because
  // marks are found by product id alone.
  expect([...products.marked.value.keys()]).toEqual([COPIED])
  products.toggle(camera, 'a')
  products.confirm()
  expect(products.rows.value).toEqual([])
})

it('refuses a price that nobody can read, unless it came so', async () => {
  const recount = vi.fn()
  const products = withRows(recount)
  products.copy([{ productId: '3', name: '滚筒', unitPrice: '***', count: 1, totalPrice: 0 }])
  // Copied rows go on top, so this is the camera. The copied '***' above it raises no complaint,
  // as it equals the price it came with.
  const price = products.rows.value[1]!
  for (const [typed, complaint] of [
    ['1,200', '[单价]格式不正确'],
    ['abc', '[单价]格式不正确'],
    ['1200.5', ''],
    ['', ''],
  ] as const) {
    price.unitPrice = typed
    expect(products.complaint()).toBe(complaint)
    products.update(price)
  }
  // The first call is from confirm. The two unreadable prices leave the row at its old 0.1, so the
  // total stays 12.6. Then 1200.5 + 12.5 gives 1213, and the empty price leaves the belt's 12.5.
  expect(recount.mock.calls.flat()).toEqual([12.6, 12.6, 12.6, 1213, 12.5])
})

it('is sent in thousandths', () => {
  const products = withRows()
  products.step(products.rows.value[1]!, 1)
  expect(products.toSend()).toEqual([
    { productId: '1', unitPrice: 100, count: 1, totalPrice: 100 },
    { productId: '2', unitPrice: 12_500, count: 2, totalPrice: 25_000 },
  ])
})
