/**
 * The products of a deal: chosen from the catalogue, type by type, each with a price and a count. What is marked
 * in the catalogue becomes rows once it is confirmed. `AddProduct` draws them.
 */
import { computed, shallowReactive, shallowRef } from 'vue'
import { useUnsavedChanges } from '@/mixins/forms/unsavedChanges'
import { useObjection } from '@/mixins/server/unfinished'
import { productReader, type Product, type StoredProduct } from '@/mixins/records/products'
import { TOAST_TIME } from '@/shell/feedback'
import { addUp, getMoney, multiplyNum, timesPrice, type Amount } from '@/util/money'
import { numberReg } from '@/util/patterns'
import { latestOnly } from '@/util/requests'
import { showMessage } from '@/util/toasts'

/** As a deal is saved with it, in thousandths. */
export interface ProductLine {
  id?: string
  productId: string
  unitPrice?: Amount
  count?: number | null
  totalPrice?: Amount
  productVo?: StoredProduct | null
}

export interface ProductRow {
  /** Tells rows apart: a product may stand in several. */
  readonly key: number
  /** Of a stored line. */
  readonly id?: string
  readonly productId: string
  readonly name: string
  /** In units, as it is typed. */
  unitPrice: Amount
  /** The price as it came, which is taken whatever it is. */
  readonly givenPrice: Amount
  /** Its price is told to be wrong for as long as it is. */
  marked?: boolean
  count: number | string
  /** In units. */
  totalPrice: number
}

export type MarkedProduct = Pick<Product, 'id' | 'name' | 'number' | 'price'>

/** A row as another deal has it. */
export type CopiedProduct = Pick<ProductRow, 'productId' | 'name' | 'unitPrice' | 'count' | 'totalPrice'>

export interface ProductRowsOptions {
  /** Follows each change of the rows: what they come to now. Counts are then cut to whole ones in silence. */
  recount?: (total: number) => void
}

/** Stands for the type of products that came with another deal. */
export const COPIED = 'typeid'

export type ProductRows = ReturnType<typeof useProductRows>

export const WRONG_PRICE = '格式不正确'

/** An empty price is none. */
export const hasWrongPrice = ({ unitPrice, givenPrice }: ProductRow): boolean =>
  Boolean(unitPrice) && unitPrice !== givenPrice && !numberReg.test(String(unitPrice))

export function useProductRows({ recount }: ProductRowsOptions = {}) {
  const rows = shallowRef<ProductRow[]>([])
  const total = computed(() => addUp(rows.value.map(({ totalPrice }) => totalPrice)))

  /** By the ids of their types, in the order in which they were marked. */
  const marked = shallowRef(new Map<string, MarkedProduct[]>())
  const markedProducts = computed(() => [...marked.value.values()].flat())
  const markedIds = computed(() => new Set(markedProducts.value.map(({ id }) => id)))
  /** What the catalogue shows below its list. */
  const shownTotal = computed(() =>
    recount ? total.value : addUp(markedProducts.value.map(({ price }) => price)),
  )

  const { noteChange } = useUnsavedChanges()
  const stopSave = useObjection()

  /** What leaving the field has corrected is not sent before anybody could read it. */
  function resetCount(row: ProductRow, reason: string): void {
    row.count = 1
    showMessage(reason)
    stopSave(reason, TOAST_TIME)
  }

  function changed(): void {
    noteChange()
    recount?.(total.value)
  }

  let lastKey = 0
  const rowOf = (row: CopiedProduct & { id?: string }): ProductRow =>
    shallowReactive({ ...row, givenPrice: row.unitPrice, key: ++lastKey })

  function mark(type: string, product: MarkedProduct): void {
    marked.value = new Map(marked.value).set(type, [...(marked.value.get(type) ?? []), product])
  }

  function unmark(productId: string): void {
    const left = [...marked.value].map(
      ([type, products]) => [type, products.filter(({ id }) => id !== productId)] as const,
    )
    marked.value = new Map(left.filter(([, products]) => products.length))
  }

  /** The rows, and what they come to, wait for `confirm`. */
  function toggle(product: Product, type: string): void {
    if (markedIds.value.has(product.id)) unmark(product.id)
    else mark(type, product)
    noteChange()
  }

  /** The rows become what is marked; those that stand keep their prices and counts. */
  function confirm(): void {
    const standing = new Set(rows.value.map(({ productId }) => productId))
    rows.value = [
      ...rows.value.filter(({ productId }) => markedIds.value.has(productId)),
      ...markedProducts.value
        .filter(({ id }) => !standing.has(id))
        .map(({ id, name, price }) =>
          rowOf({ productId: id, name, unitPrice: price, count: 1, totalPrice: price }),
        ),
    ]
    changed()
  }

  /** The user has left the price or the count of a row. */
  function update(row: ProductRow): void {
    if (!(Number(row.count) >= 1)) resetCount(row, '产品数量不能小于1，已重置')
    else if (recount) row.count = Math.floor(Number(row.count))
    else if (String(row.count).includes('.')) resetCount(row, '产品数量不能为小数，已重置')
    row.marked = hasWrongPrice(row)
    // it comes to something once its price can be read
    if (!row.marked) row.totalPrice = timesPrice(row.unitPrice, Number(row.count))
    changed()
  }

  function step(row: ProductRow, by: 1 | -1): void {
    row.count = Number(row.count) + by
    update(row)
  }

  function remove(row: ProductRow): void {
    rows.value = rows.value.filter(({ key }) => key !== row.key)
    if (!rows.value.some(({ productId }) => productId === row.productId)) unmark(row.productId)
    changed()
  }

  const newTake = latestOnly()

  function clear(): void {
    newTake()
    marked.value = new Map()
    rows.value = []
  }

  /** Takes over the lines of a stored deal. */
  async function take(lines: ProductLine[]): Promise<void> {
    const isLatest = newTake()
    const read = lines.length ? await productReader() : undefined
    if (!isLatest()) return
    const products = lines.map(({ productId, productVo }) => read!({ ...productVo, id: productId }))
    clear()
    rows.value = lines.map(({ id, productId, unitPrice, count, totalPrice }, index) =>
      rowOf({
        id,
        productId,
        name: products[index]!.name,
        unitPrice: getMoney(unitPrice),
        count: count ?? 0,
        totalPrice: Number(getMoney(totalPrice)) || 0,
      }),
    )
    for (const product of products) mark(product.typeId ?? COPIED, product)
  }

  /** Puts the products of another deal, which stand under no type, above those that are there. */
  function copy(given: CopiedProduct[]): void {
    rows.value = [...given.map(rowOf), ...rows.value]
    for (const { productId: id, name, unitPrice } of given)
      if (!markedIds.value.has(id)) mark(COPIED, { id, name, number: '', price: Number(unitPrice) || 0 })
  }

  /** How often the rows were refused: each time the first wrong one is shown. */
  const refusals = shallowRef(0)

  function complaint(): string {
    for (const row of rows.value) row.marked = hasWrongPrice(row)
    if (!rows.value.some(({ marked }) => marked)) return ''
    refusals.value++
    return `[单价]${WRONG_PRICE}`
  }

  const toSend = (): ProductLine[] =>
    rows.value.map(({ id, productId, unitPrice, count, totalPrice }) => ({
      ...(id && { id }),
      productId,
      unitPrice: multiplyNum(unitPrice),
      count: Number(count),
      totalPrice: multiplyNum(totalPrice),
    }))

  return {
    rows,
    total,
    marked,
    markedIds,
    shownTotal,
    toggle,
    confirm,
    update,
    step,
    remove,
    take,
    clear,
    copy,
    refusals,
    complaint,
    toSend,
  }
}
