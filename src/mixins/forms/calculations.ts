/** What a form asks the server to work out: one thing after the other, and once more where no answer came. */
import { useSavesWaitFor } from '@/mixins/server/unfinished'
import type { FormEntry } from './definedForm'

/** Why something is worked out. */
export interface Change {
  entry: FormEntry
  /** When it was noticed. */
  at: number
  /** A figure that has been shown, and is worked out itself. */
  isShown: boolean
  /** No answer came, and it was asked for once more. */
  isRetried?: boolean
  /** The user knows that no answer came. */
  isTold?: boolean
}

interface Work {
  /** The figures that follow from a change as things stand now. */
  figuresOf: (change: Change) => string[]
  /** "silent" when nobody wants to wait any longer. */
  calculate: (change: Change, figures: string[]) => Promise<'answered' | 'lost' | 'silent'>
}

export function useCalculations({ figuresOf, calculate }: Work) {
  const savesWaitFor = useSavesWaitFor()
  /** Each field once, in the order in which they changed. */
  const waiting = new Map<FormEntry, Change>()
  const lost: Change[] = []
  let running: Promise<void> | undefined

  function add(change: Change): void {
    const isShown = change.isShown || Boolean(waiting.get(change.entry)?.isShown)
    waiting.set(change.entry, { ...change, isShown })
  }

  /** What waits now. What that leads to waits for the next turn. */
  async function takeTurn(): Promise<void> {
    const turn = [...waiting.values()]
    waiting.clear()
    const asked: string[][] = []
    while (turn.length) {
      const change = turn.shift()!
      const figures = figuresOf(change)
      // those that have just been worked out together are not asked for again
      if (!figures.length || asked.some(others => figures.every(name => others.includes(name)))) continue
      asked.push(figures)
      const outcome = await calculate(change, figures)
      if (outcome !== 'answered') lost.push(change)
      if (outcome === 'silent') {
        // those behind it would wait as long
        lost.push(...turn.splice(0), ...waiting.values())
        waiting.clear()
      }
    }
  }

  async function run(): Promise<void> {
    try {
      while (waiting.size) await takeTurn()
    } finally {
      running = undefined
    }
  }

  /** Answers which figures are on their way, and until when. */
  function start(): { figures: string[]; end: Promise<void> } {
    const figures = [...waiting.values()].flatMap(figuresOf)
    if (figures.length) running ??= savesWaitFor(run())
    return { figures, end: running ?? Promise.resolve() }
  }

  /** With `once`, those that were asked for again in vain are left alone. */
  function retry(once = false): void {
    for (const change of lost.splice(0)) {
      if (once && change.isRetried) lost.push(change)
      else add({ ...change, isRetried: true })
    }
  }

  /** The figures that are still missing, but for those of which the user knows. */
  const missing = (): string[] => lost.filter(({ isTold }) => !isTold).flatMap(figuresOf)

  /** The next save goes out, whether they come or not. */
  function noteTold(): void {
    for (const change of lost) change.isTold = true
  }

  return { add, start, retry, missing, noteTold }
}
