/**
 * What a form still waits for before it can be sent: files on their way, figures that the server works out. Each
 * belongs to the nearest component above it that sends something. So a form waits for what is its own, and never
 * for what stands on a screen below or in a panel beside it.
 */
import { getCurrentInstance, onBeforeUnmount, type ComponentInternalInstance } from 'vue'
import { Refused } from '@/common/reply'

type Place = ComponentInternalInstance | null

const senders = new WeakSet<ComponentInternalInstance>()
const works = new Map<Promise<unknown>, Place>()
const checks = new Map<() => string, Place>()
const retries = new Map<() => void, Place>()

function senderAbove(place: Place): Place {
  while (place && !senders.has(place)) place = place.parent
  return place
}

/** A record that is saved before this has come would lack it, whether it comes or fails. */
export function useSavesWaitFor() {
  const place = getCurrentInstance()
  return <Value>(work: Promise<Value>): Promise<Value> => {
    const end = () => works.delete(work)
    works.set(work, place)
    work.then(end, end)
    return work
  }
}

function addTo<Item>(items: Map<Item, Place>, item: Item): void {
  items.set(item, getCurrentInstance())
  onBeforeUnmount(() => items.delete(item))
}

/** Nothing is sent while this says what is missing; an empty text when nothing is. */
export const useSaveCheck = (complaint: () => string): void => addTo(checks, complaint)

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
  const ownOf = <Item>(items: Map<Item, Place>): Item[] =>
    [...items].filter(([, place]) => place && senderAbove(place) === sender).map(([item]) => item)

  return {
    /** Loads again what the user was told that it had failed. */
    retry: () => ownOf(retries).forEach(retry => retry()),
    complaint: (): string =>
      ownOf(checks)
        .map(check => check())
        .find(Boolean) ?? '',
    works: () => ownOf(works),
  }
}
