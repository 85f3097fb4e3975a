import { nextTick, onBeforeUpdate, onUpdated, type Directive, type Ref } from 'vue'

/** What can be seen whole between two heights, down to the lines of a row that is cut. */
function* inSight(parent: Element, top: number, bottom: number): Generator<Element> {
  for (const part of parent.children) {
    const box = part.getBoundingClientRect()
    if (box.bottom <= top || box.top >= bottom) continue
    const isWhole = box.top >= top && box.bottom <= bottom
    if (isWhole || !part.childElementCount) yield part
    else yield* inSight(part, top, bottom)
  }
}

const scrolls = (element: Element) => /auto|scroll/.test(getComputedStyle(element).overflowY)

export function scrollerOf(part: Element): Element | undefined {
  for (let element: Element | null = part; element; element = element.parentElement)
    if (scrolls(element)) return element
}

/** The rows of a list of which only one can be chosen, and that one. */
const ROWS = ':is([aria-current]:not(nav *), .choice-row):not(.has-box)'
const CHOSEN = `${ROWS}:is([aria-checked=true], [aria-current=true], [aria-pressed=true])`

/** Scrolls to a row that is out of sight, and moves nothing but the list in which it stands. */
export function bringInSight(row?: Element | null): void {
  const scroller = row && scrollerOf(row)
  if (!scroller) return
  const middleOf = ({ top, bottom }: DOMRect) => (top + bottom) / 2
  const seen = scroller.getBoundingClientRect()
  const middle = middleOf(row.getBoundingClientRect())
  if (middle < seen.top || middle > seen.bottom) scroller.scrollTop += middle - middleOf(seen)
}

/** A list that opens in this part has its chosen row in sight, also where its rows come late. */
export const vAtChosen: Directive<Element> = {
  mounted(part) {
    const observer = new MutationObserver(open)
    function open() {
      const first = part.querySelector(ROWS)
      if (!first) return
      observer.disconnect()
      // the user may have gone on meanwhile
      if (!scrollerOf(first)?.scrollTop) bringInSight(part.querySelector(CHOSEN))
    }
    observer.observe(part, { childList: true, subtree: true })
    open()
  },
}

/** For each part with `vOwnPlace`: what was left on the way to what it shows, and where. */
const trails = new WeakMap<Element, { shown: unknown; place: number }[]>()

/**
 * For a part that shows one thing after another, such as the levels of a tree; the value says which. Each begins at its
 * top, and on the way back is found where it was left.
 */
export const vOwnPlace: Directive<Element, unknown> = {
  beforeUpdate(part, { value, oldValue }) {
    if (value === oldValue) return
    const left = { shown: oldValue, place: scrollerOf(part)?.scrollTop ?? 0 }
    trails.set(part, [...(trails.get(part) ?? []), left])
  },
  updated(part, { value, oldValue }) {
    if (value === oldValue) return
    const trail = trails.get(part)!
    const at = trail.findIndex(({ shown }) => shown === value)
    const [found] = at < 0 ? [] : trail.splice(at)
    scrollerOf(part)?.scrollTo(0, found?.place ?? 0)
  },
}

const toEnd = (bar: Element) => bar.scrollTo({ left: bar.scrollWidth })
/** For the way down to what is shown, which is the value: its deepest level stands at the end. */
export const vAtEnd: Directive<Element, unknown> = {
  mounted: toEnd,
  updated: (bar, { value, oldValue }) => value === oldValue || toEnd(bar),
}

/** For what all comes above. Answers what keeps it out of sight. */
function holdEnd(scroller: Element): () => void {
  const { scrollHeight } = scroller
  return () => void (scroller.scrollTop += scroller.scrollHeight - scrollHeight)
}

/** Answers what brings the first that is still there back to its place. */
function holdFirst(part: Element, scroller: Element): () => void {
  const { top, bottom } = scroller.getBoundingClientRect()
  const placeOf = (element: Element) =>
    element.getBoundingClientRect().top - scroller.getBoundingClientRect().top
  const seen = Array.from(inSight(part, top, bottom), element => ({ element, place: placeOf(element) }))
  return () => {
    const first = seen.find(({ element }) => element.isConnected)
    const moved = first && placeOf(first.element) - first.place
    // to be set at all stops a list that was flicked
    if (moved) scroller.scrollTop += moved
  }
}

/** Most browsers hold what is in sight when something comes in above it. Those of iPhones don't. */
const holdsByItself = () => CSS.supports('overflow-anchor', 'auto')

/**
 * What is in sight of this part, once it was scrolled down, stays where it is when its component draws more above.
 * Answers what loads more above it also where it stands at the very top, which no browser holds. A call while some is
 * on its way starts no more.
 */
export function useSteadySight(
  part: Readonly<Ref<HTMLElement | null>>,
): (load: () => Promise<unknown>) => Promise<void> {
  let loading: Promise<void> | undefined
  let release: (() => void) | undefined

  onBeforeUpdate(() => {
    if (!part.value || (!loading && holdsByItself())) return
    const scroller = scrollerOf(part.value)
    if (loading) release ??= scroller && holdEnd(scroller)
    else if (scroller?.scrollTop) release ??= holdFirst(part.value, scroller)
  })
  onUpdated(() => {
    release?.()
    release = undefined
  })

  async function bring(load: () => Promise<unknown>): Promise<void> {
    const { style } = part.value!
    style.overflowAnchor = 'none'
    await load()
    await nextTick()
    style.overflowAnchor = ''
  }

  return load => (loading ??= bring(load).finally(() => (loading = undefined)))
}
