/** Marks that the server only knows how to turn over: the star of a record, the like of an entry. */
import { moment } from '@/mixins/server/moments'
import { signInOf } from '@/util/signIns'
import { debounce } from '@/util/timing'

interface Mark {
  wanted: boolean
  /** Counts the quiet time anew. */
  wait: () => void
  /** Reads it anew, for whoever shows it. */
  readAnew: () => unknown
  /** What the server holds in the end. */
  settled: Promise<boolean>
}

/** The next person has marks of their own, also while an answer to the one before is on its way. */
const own = (name: string) => `${signInOf('staff').token} ${name}`

export function createMarks(quietTime: number) {
  /** Those that were tapped, until they are stored. */
  const marks = new Map<string, Mark>()
  /** What the server held last, as far as it is known, and since when. */
  const held = new Map<string, { isOn: boolean; since: number }>()

  function startMark(key: string, turn: (isOn: boolean) => Promise<boolean>): Mark {
    const stands = () => held.get(key)!.isOn
    const mark = { wanted: stands() } as Mark
    const quiet = new Promise<void>(resolve => (mark.wait = debounce(resolve, quietTime)))
    mark.settled = quiet.then(async () => {
      while (mark.wanted !== stands()) {
        const isOn = !stands()
        if (!(await turn(isOn))) {
          // whoever waits for its end hears of that first
          setTimeout(() => mark.readAnew())
          break
        }
        held.set(key, { isOn, since: moment() })
      }
      marks.delete(key)
      return stands()
    })
    marks.set(key, mark)
    return mark
  }

  return {
    /**
     * Gives a mark the state that its screen shows already, once the taps have paused; nothing is sent when they end
     * where they began. `turn` asks the server to turn the mark over and tells whether it did. Answers the state
     * that the server holds then: another one when the change was refused. Where no answer came it may have been
     * stored all the same: only who reads it anew can tell.
     */
    set(
      name: string,
      isOn: boolean,
      turn: (isOn: boolean) => Promise<boolean>,
      readAnew: () => unknown = () => undefined,
    ): Promise<boolean> {
      const key = own(name)
      // an entry that came without its mark
      if (!held.has(key)) held.set(key, { isOn: !isOn, since: 0 })
      const mark = marks.get(key) ?? startMark(key, turn)
      Object.assign(mark, { wanted: isOn, readAnew })
      mark.wait()
      return mark.settled
    },
    /** What counts of a mark that came with an answer: what was tapped since it was asked for holds over it. */
    read(name: string, isOn: boolean, askedAt: number): boolean {
      const key = own(name)
      const known = held.get(key)
      const isNews = !known || known.since < askedAt
      if (isNews) held.set(key, { isOn, since: askedAt })
      return marks.get(key)?.wanted ?? (isNews ? isOn : known.isOn)
    },
  }
}
