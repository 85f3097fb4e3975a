/**
 * What a form still waits for before it can be sent: files on their way, figures that the server works out. Each
 * belongs to the nearest component above it that sends something. So a form waits for what is its own, and never
 * for what stands on a screen below or in a panel beside it.
 */
import { getCurrentInstance, onBeforeUnmount, type ComponentInternalInstance } from 'vue'
import { Refused } from '@/common/reply'

type Place = ComponentInternalInstance | null

/** One thing that a save has to deal with: it has one of the members below, with what goes with it. */
interface Entry {
  /** The component that it stands in. */
  place: Place
  /** Under way. A save goes on without it after so many milliseconds, if it has a limit. */
  work?: Promise<unknown>
  limit?: { patience: number; giveUp: () => void }
  /** Says what is missing. What is told but once hears of that. */
  check?: () => string
  told?: () => void
  /** Starts again what got lost or has failed. */
  retry?: (hasWaited: boolean) => void
  /** The screen has changed by itself what the user entered. It counts until the user has had time to read it. */
  objection?: string
  until?: number
}

const entries = new Set<Entry>()
const senders = new WeakSet<ComponentInternalInstance>()

/** What a screen leaves out for the moment is not sent either. */
function senderAbove(place: Place): Place {
  while (place && !senders.has(place)) place = place.isDeactivated ? null : place.parent
  return place
}

/** Whatever sends what stands here, once it is set up; nothing outside of any set-up. */
export function useSender(): () => object | null {
  const place = getCurrentInstance()
  return () => senderAbove(place)
}

/** Outside of a component's set-up nothing would belong to any save. */
function placeHere(): ComponentInternalInstance {
  const place = getCurrentInstance()
  if (!place) throw new Error('Only a component that is being set up can take part in a save')
  return place
}

/** Answers what takes it out again. */
function add(entry: Entry): () => void {
  entries.add(entry)
  return () => entries.delete(entry)
}

/** A record that is saved before this has come would lack it, whether it comes or fails. */
export function useSavesWaitFor() {
  const place = placeHere()
  return <Value>(work: Promise<Value>): Promise<Value> => {
    const end = add({ place, work })
    work.then(end, end)
    return work
  }
}

/** Saves wait for this, too, but only so long. The answer ends with it, or once a save has given it up. */
export function useSavesWaitAtMost(patience: number) {
  const place = placeHere()
  return (work: Promise<unknown>): Promise<void> => {
    let giveUp = () => {}
    const wait = new Promise<void>(resolve => (giveUp = resolve))
    const end = add({ place, work: wait, limit: { patience, giveUp } })
    work.then(giveUp, giveUp)
    return wait.finally(end)
  }
}

/**
 * Nothing is sent while this says what is missing; an empty text when nothing is. `told` is for what the next save
 * goes without: the user has read it.
 */
export const useSaveCheck = (check: () => string, told?: () => void): void =>
  onBeforeUnmount(add({ place: placeHere(), check, told }))

/** Starts once more, before anything is sent, what got lost on its way: when a save begins, and when it has waited. */
export const useLastTry = (retry: (hasWaited: boolean) => void): void =>
  onBeforeUnmount(add({ place: placeHere(), retry }))

/**
 * Tells that the screen has changed by itself what the user entered. A save that is under way stops once for it,
 * and so does one that begins while the notice is still to be read. Called outside of any set-up it stops none.
 */
export function useObjection() {
  const place = getCurrentInstance()
  return (text: string, readingTime = 0): void => {
    add({ place, objection: text, until: performance.now() + readingTime })
  }
}

/**
 * What a record would be wrong without: the products of the deal that it is made of, say. Where it fails to load
 * the save stops and says why, and the next one loads it again. The latest load counts; without one, none does.
 */
export function useSavesNeed(name: string) {
  const savesWaitFor = useSavesWaitFor()
  let load: (() => Promise<unknown>) | undefined
  let failure = ''
  let isTold = false

  async function start(): Promise<void> {
    const own = load
    failure = ''
    isTold = false
    try {
      await own?.()
    } catch (error) {
      if (own === load)
        failure = `${name}加载失败${error instanceof Refused && error.message ? `：${error.message}` : '，请重试'}`
    }
  }

  useSaveCheck(() => {
    isTold ||= Boolean(failure)
    return failure
  })
  useLastTry(hasWaited => {
    if (isTold && !hasWaited) void savesWaitFor(start())
  })

  return (given?: () => Promise<unknown>): void => {
    load = given
    void savesWaitFor(start())
  }
}

/** For whatever sends: what belongs to it. */
export function useUnfinished() {
  const sender = placeHere()
  senders.add(sender)

  const own = () => [...entries].filter(({ place }) => senderAbove(place) === sender)
  const ownWorks = () => own().filter(({ work }) => work)
  const retry = (hasWaited: boolean) => own().forEach(entry => entry.retry?.(hasWaited))

  /** What has come may lead to more: figures that follow from it. Nothing when there is nothing to wait for. */
  const settle = (): Promise<void> | undefined => (ownWorks().length ? settled() : undefined)

  async function settled(): Promise<void> {
    const start = performance.now()
    for (let works = ownWorks(); works.length; works = ownWorks()) {
      const timers = works.flatMap(({ limit }) =>
        limit ? setTimeout(limit.giveUp, start + limit.patience - performance.now()) : [],
      )
      await Promise.allSettled(works.map(({ work }) => work))
      timers.forEach(clearTimeout)
    }
  }

  function tryAgain(): Promise<void> | undefined {
    retry(true)
    return settle()
  }

  return {
    /**
     * Starts again what got lost, so that nobody is asked for what is still to come, and what the user was told that
     * it had failed. What was changed long ago is forgotten.
     */
    begin(): void {
      retry(false)
      for (const entry of entries) if ((entry.until ?? Infinity) <= performance.now()) entries.delete(entry)
    },
    complaint(): string {
      const complaints = own().flatMap(({ check, told }) => {
        const text = check?.()
        return text ? [{ text, told }] : []
      })
      const [first] = complaints
      // what several rows of a form lack is told with the first of them
      if (first?.told) for (const { told } of complaints) told?.()
      return first?.text ?? ''
    },
    /** Told once. */
    objection(): string {
      const told = own().filter(({ objection }) => objection)
      told.forEach(entry => entries.delete(entry))
      return told[0]?.objection ?? ''
    },
    /** Until all has come that belongs to it; nothing when it all stands there. */
    wait: (): Promise<void> | undefined => settle()?.then(tryAgain) ?? tryAgain(),
  }
}
