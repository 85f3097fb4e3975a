/**
 * Keeps the browser's history in step with the screen stack. The stack is the truth: after each change the
 * history is walked, one move at a time, until it holds the same entries. Every entry remembers the whole
 * stack below it, so that a reload can bring it back.
 */
export interface Mark {
  key: number
  address: string
  /** Not a screen: it catches the back key while a panel is open over a root screen. */
  guard?: boolean
}

interface HistoryState {
  marks: Mark[]
}

interface HistoryEvents {
  /** The user went back by so many screens. */
  back(steps: number): void
  /** The user typed or pasted an address. */
  address(text: string): void
}

/** What the browser holds, as far as we know, and where in it we stand. */
let entries: Mark[] = []
let at = 0
let wanted: Mark[] = []
let settling = false
let arrived: (() => void) | null = null

const marksOf = (state: unknown): Mark[] | null => (state as HistoryState | null)?.marks ?? null

const addressInBar = (): string => location.hash.replace(/^#/, '')

function write(mark: Mark, method: 'pushState' | 'replaceState', index: number): void {
  const marks = [...entries.slice(0, index), mark]
  history[method]({ marks } satisfies HistoryState, '', `#${mark.address}`)
  // those above it remember what lay below them: they are written anew
  entries = marks
  at = index
}

/** A move that the browser swallows must not hold up those after it. */
const TRAVEL_TIME = 1000

function travel(steps: number): Promise<void> {
  return new Promise(resolve => {
    const timer = setTimeout(() => {
      at += steps
      done()
    }, TRAVEL_TIME)
    const done = () => {
      clearTimeout(timer)
      arrived = null
      resolve()
    }
    arrived = done
    history.go(steps)
  })
}

const isSame = (entry: Mark | undefined, mark: Mark) =>
  entry?.key === mark.key && entry.address === mark.address

async function settle(): Promise<void> {
  if (settling) return
  settling = true
  for (;;) {
    let same = 0
    while (same < wanted.length && isSame(entries[same], wanted[same]!)) same++
    const next = wanted[same]
    if (!next) {
      if (at === wanted.length - 1) break
      await travel(wanted.length - 1 - at)
    } else if (at > same) await travel(same - at)
    else if (at === same) write(next, 'replaceState', same)
    else if (at === same - 1) write(next, 'pushState', same)
    else await travel(same - 1 - at)
  }
  settling = false
}

export function showInHistory(marks: Mark[]): void {
  wanted = marks
  void settle()
}

/** Starts listening, and tells what the address bar asks for: the stack of an earlier page, or one address. */
export function startHistory(events: HistoryEvents): { marks: Mark[]; address: string } {
  const marks = marksOf(history.state) ?? []
  entries = marks
  at = Math.max(marks.length - 1, 0)

  addEventListener('popstate', event => {
    const there = marksOf(event.state)
    if (!there) {
      const here = entries[at]
      // a link to where we stand: the browser has put it in the place of that entry
      if (here && new URL(`#${here.address}`, location.href).href === location.href)
        return write(here, 'replaceState', at)
      // an address of the user's own: the browser has put it after the entry on which we stood. It is marked at once:
      // when it stays behind, going forward must not pass for a link
      write({ key: -1, address: addressInBar() }, 'replaceState', at + 1)
      arrived?.()
      events.address(addressInBar())
      return
    }
    const steps = at - (there.length - 1)
    at = there.length - 1
    if (arrived) arrived()
    else if (steps > 0) events.back(steps)
    else void settle()
  })

  return { marks: marks.filter(mark => !mark.guard), address: addressInBar() }
}
