/** The places of tiles in a grid, and how they make room for the one that is dragged. */

export interface Grid {
  columns: number
  /** From one tile to the next, gap included. */
  columnStep: number
  rowStep: number
  width: number
  height: number
}

/** The place whose tile covers the point; in a gap there is none. */
export function placeAt(x: number, y: number, grid: Grid, count: number): number | undefined {
  const column = Math.floor(x / grid.columnStep)
  const row = Math.floor(y / grid.rowStep)
  const isInside =
    x >= 0 &&
    y >= 0 &&
    column < grid.columns &&
    x - column * grid.columnStep <= grid.width &&
    y - row * grid.rowStep <= grid.height
  const place = row * grid.columns + column
  return isInside && place < count ? place : undefined
}

/** Those between the two places move up by one. */
export function moved<Item>(items: readonly Item[], from: number, to: number): Item[] {
  const rest = items.filter((_, place) => place !== from)
  return [...rest.slice(0, to), items[from]!, ...rest.slice(to)]
}
