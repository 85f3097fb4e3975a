/**
 * What a form still waits for before it can be sent: files on their way, figures that the server works out. Each
 * belongs to the nearest component above it that sends something. So a form waits for what is its own, and never
 * for what stands on a screen below or in a panel beside it.
 */
import { getCurrentInstance, onBeforeUnmount, type ComponentInternalInstance } from 'vue'
import { Refused } from '@/common/reply'

type Place = ComponentInternalInstance | null

interface Work {
  place: Place
  /** A save goes on without it after so many milliseconds. */
  limit?: { patience: number; giveUp: () => void }
}

/** The screen has changed by itself what the user entered. */
interface Objection {
  place: Place
  text: string
  until: number
}

const senders = new WeakSet<ComponentInternalInstance>()
const works = new Map<Promise<unknown>, Work>()
const checks = new Map<() => string, Place>()
const retries = new Map<() => void, Place>()
const lastTries = new Map<(hasWaited: boolean) => void, Place>()
const objections = new Set<Objection>()

function senderAbove(place: Place): Place {
  while (place && !senders.has(place)) place = place.parent
  return place
}

/** A record that is saved before this has come would lack it, whether it comes or fails. */
export function useSavesWaitFor() {
  const place = getCurrentInstance()
  return <Value>(work: Promise<Value>): Promise<Value> => {
    const end = () => works.delete(work)
    works.set(work, { place })
    work.then(end, end)
    return work
  }
}

/** Saves wait for this, too, but only so long. The answer ends with it, or once a save has given it up. */
export function useSavesWaitAtMost(patience: number) {
  const place = getCurrentInstance()
  return (work: Promise<unknown>): Promise<void> => {
    let giveUp = () => {}
    const wait = new Promise<void>(resolve => (giveUp = resolve))
    works.set(wait, { place, limit: { patience, giveUp } })
    work.then(giveUp, giveUp)
    return wait.finally(() => works.delete(wait))
  }
}

function addTo<Item>(items: Map<Item, Place>, item: Item): void {
  items.set(item, getCurrentInstance())
  onBeforeUnmount(() => items.delete(item))
}

/** Nothing is sent while this says what is missing; an empty text when nothing is. */
export const useSaveCheck = (complaint: () => string): void => addTo(checks, complaint)

/** Starts once more, before anything is sent, what got lost on its way: when a save begins, and when it has waited. */
export const useLastTry = (start: (hasWaited: boolean) => void): void => addTo(lastTries, start)

/**
 * Tells that the screen has changed by itself what the user entered. A save that is under way stops once for it,
 * and so does one that begins while the notice is still to be read.
 */
export function useObjection() {
  const place = getCurrentInstance()
  return (text: string, readingTime = 0): void => {
    objections.add({ place, text, until: performance.now() + readingTime })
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
        failure = `${name}加载失败${error instanceof Refused ? `：${error.message}` : '，请重试'}`
    }
  }

  useSaveCheck(() => {
    isTold ||= Boolean(failure)
    return failure
  })
  addTo(retries, () => isTold && void savesWaitFor(start()))

  return (given?: () => Promise<unknown>): void => {
    load = given
    void savesWaitFor(start())
  }
}

/** For whatever sends: what belongs to it. */
export function useUnfinished() {
  const sender = getCurrentInstance()
  if (sender) senders.add(sender)
  const isOwn = (place: Place) => Boolean(place) && senderAbove(place) === sender
  const ownOf = <Item>(items: Map<Item, Place>): Item[] =>
    [...items].filter(([, place]) => isOwn(place)).map(([item]) => item)

  const ownWorks = () => [...works].filter(([, { place }]) => isOwn(place))

  /** What has come may lead to more: figures that follow from it. Nothing when there is nothing to wait for. */
  const settle = (): Promise<void> | undefined => (ownWorks().length ? settled() : undefined)

  async function settled(): Promise<void> {
    const start = performance.now()
    for (let own = ownWorks(); own.length; own = ownWorks()) {
      const timers = own.flatMap(([, { limit }]) =>
        limit ? setTimeout(limit.giveUp, start + limit.patience - performance.now()) : [],
      )
      await Promise.allSettled(own.map(([work]) => work))
      timers.forEach(clearTimeout)
    }
  }

  function tryAgain(): Promise<void> | undefined {
    ownOf(lastTries).forEach(start => start(true))
    return settle()
  }

  return {
    /**
     * Starts again what got lost, so that nobody is asked for what is still to come, and what the user was told that
     * it had failed. What was changed long ago is forgotten.
     */
    begin(): void {
      ownOf(retries).forEach(retry => retry())
      ownOf(lastTries).forEach(start => start(false))
      for (const objection of objections)
        if (objection.until <= performance.now()) objections.delete(objection)
    },
    complaint: (): string =>
      ownOf(checks)
        .map(check => check())
        .find(Boolean) ?? '',
    /** Told once. */
    objection(): string {
      const own = [...objections].filter(({ place }) => isOwn(place))
      own.forEach(objection => objections.delete(objection))
      return own[0]?.text ?? ''
    },
    /** Until all has come that belongs to it; nothing when it all stands there. */
    wait: (): Promise<void> | undefined => settle()?.then(tryAgain) ?? tryAgain(),
  }
}
