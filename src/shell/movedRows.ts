/** Which rows have just moved up in their list, because others have left it. The whole page is watched for that. */

/** Milliseconds after which whoever taps has seen what lies there. */
export const REST = 500

/** These lie over each other: none makes room for the next. */
const LAYER = '.screen, [role=dialog]'
/** A list that came page by page is one all the same. */
const PAGE = '.rows-of-page'

/** What has come to the page, and what has left it, in the last moment. It is looked at when somebody taps. */
let changes: { at: number; records: MutationRecord[] }[] = []

export function watchRows(): void {
  const observer = new MutationObserver(records => {
    const at = performance.now()
    changes = [...changes.filter(change => at - change.at < REST), { at, records }]
  })
  observer.observe(document.body, { childList: true, subtree: true })
}

const wholeList = (part: Element | null) => part?.closest(`:not(${PAGE})`)

/** The first class tells what an element is, the others how it stands. */
const countLike = (row: Element, nodes: NodeList): number =>
  [...nodes].filter(
    node => node instanceof Element && node.tagName === row.tagName && node.classList[0] === row.classList[0],
  ).length

/** By how many more of its kind there are before it in its list. */
function shiftOf(row: Element, records: MutationRecord[]): number {
  const list = wholeList(row.parentElement)
  let shift = 0
  for (const { target, previousSibling, addedNodes, removedNodes } of records) {
    if (wholeList(target as Element) !== list) continue
    const place = previousSibling ?? target
    if (place.compareDocumentPosition(row) & Node.DOCUMENT_POSITION_FOLLOWING)
      shift += countLike(row, addedNodes) - countLike(row, removedNodes)
  }
  return shift
}

/** The row that the element stands in has moved up since then. One that has come since was nowhere else before. */
export function hasMovedUp(element: Element, since: number): boolean {
  const records = changes.filter(({ at }) => at >= since).flatMap(change => change.records)
  const come = new Set(records.flatMap(({ addedNodes }) => [...addedNodes]))
  for (let row: Element | null = element; row && !row.matches(LAYER); row = row.parentElement) {
    if (come.has(row)) return false
    if (shiftOf(row, records) < 0) return true
  }
  return false
}
