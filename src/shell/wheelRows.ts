/** Rows of choices that go on at the side: a mouse has nothing to move them by but its wheel. */

/** Whatever is higher is something to read, over which the page scrolls. */
const ROW_HEIGHT = 64

const isRow = (element: EventTarget): element is HTMLElement =>
  element instanceof HTMLElement &&
  element.scrollWidth > element.clientWidth &&
  element.clientHeight <= ROW_HEIGHT &&
  getComputedStyle(element).overflowX === 'auto'

export function moveRowsByWheel(): void {
  const move = (event: WheelEvent) => {
    const row = !event.deltaX && !event.ctrlKey && event.composedPath().find(isRow)
    if (!row) return
    const before = row.scrollLeft
    row.scrollLeft += event.deltaY
    // at its end the page goes on
    if (row.scrollLeft !== before) event.preventDefault()
  }
  addEventListener('wheel', move, { passive: false })
}
