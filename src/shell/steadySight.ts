import { nextTick, onBeforeUpdate, onUpdated, type Ref } from 'vue'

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
