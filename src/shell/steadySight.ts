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

function scrollerOf(part: Element): Element | undefined {
  for (let element: Element | null = part; element; element = element.parentElement)
    if (scrolls(element)) return element
}

/** The rows of a list of which only one can be chosen. */
const ROWS = ':is([aria-current]:not(nav *), .choice-row):not(.has-box)'
const CHOSEN = `${ROWS}:is([aria-checked=true], [aria-current=true], [aria-pressed=true])`

/** For each part with `vOwnPlace`: where everything that it has shown was left. */
const places = new WeakMap<Element, Map<unknown, number | undefined>>()
/** Parts whose rows have come. */
const opened = new WeakSet<Element>()

function openAtChosen(part: Element): void {
  if (opened.has(part) || !part.querySelector(ROWS)) return
  opened.add(part)
  const chosen = part.querySelector(CHOSEN)
  const scroller = chosen && scrollerOf(chosen)
  if (!scroller) return
  const row = chosen.getBoundingClientRect()
  const { top, bottom } = scroller.getBoundingClientRect()
  if (row.bottom > bottom) scroller.scrollTop += row.top - (top + bottom) / 2
}

/**
 * For a part that shows one thing after another, such as the levels of a tree; the value says which. What is new
 * begins at its top, and what was there before is found where it was left. A list opens with its chosen row in sight.
 */
export const vOwnPlace: Directive<Element> = {
  // it may show something else before it is mounted
  created: part => void places.set(part, new Map()),
  mounted: openAtChosen,
  beforeUpdate(part, { value, oldValue }) {
    if (value !== oldValue) places.get(part)!.set(oldValue, scrollerOf(part)?.scrollTop)
  },
  updated(part, { value, oldValue }) {
    if (value !== oldValue) scrollerOf(part)?.scrollTo(0, places.get(part)!.get(value) ?? 0)
    openAtChosen(part)
  },
}

const toEnd = (bar: Element) => bar.scrollTo({ left: bar.scrollWidth })
/** For the way down to what is shown: its deepest level stands at the end. */
export const vAtEnd: Directive<Element> = { mounted: toEnd, updated: toEnd }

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
    if (first) scroller.scrollTop += placeOf(first.element) - first.place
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
