/** Marks that the server only knows how to turn over: the star of a record, the like of an entry. */
import { debounce } from '@/util/timing'

interface Mark {
  wanted: boolean
  /** Counts the quiet time anew. */
  wait: () => void
  /** What the server holds in the end. */
  settled: Promise<boolean>
}

/**
 * Gives a mark the state that its screen shows already, once the taps have paused; nothing is sent when they end
 * where they began. `turn` asks the server to turn the mark over and tells whether it did. Answers the state that
 * the server holds then: another one when the change was refused.
 */
export function createMarks(quietTime: number) {
  const marks = new Map<string, Mark>()
  /** Where a change was refused the mark stands as the user set it, and the server holds this. */
  const refused = new Map<string, boolean>()

  function startMark(key: string, held: boolean, turn: (isOn: boolean) => Promise<boolean>): Mark {
    const mark = { wanted: held } as Mark
    const quiet = new Promise<void>(resolve => (mark.wait = debounce(resolve, quietTime)))
    mark.settled = quiet.then(async () => {
      while (mark.wanted !== held && (await turn(!held))) held = !held
      marks.delete(key)
      if (held === mark.wanted) refused.delete(key)
      else refused.set(key, held)
      return held
    })
    marks.set(key, mark)
    return mark
  }

  return (key: string, isOn: boolean, turn: (isOn: boolean) => Promise<boolean>): Promise<boolean> => {
    const mark = marks.get(key) ?? startMark(key, refused.get(key) ?? !isOn, turn)
    mark.wanted = isOn
    mark.wait()
    return mark.settled
  }
}
