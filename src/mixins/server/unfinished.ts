/**
 * What a form still waits for before it can be sent: files on their way, figures that the server works out. Each
 * belongs to the nearest component above it that sends something. So a form waits for what is its own, and never
 * for what stands on a screen below or in a panel beside it.
 */
import { getCurrentInstance, onBeforeUnmount, type ComponentInternalInstance } from 'vue'

type Place = ComponentInternalInstance | null

const senders = new WeakSet<ComponentInternalInstance>()
const works = new Map<Promise<unknown>, Place>()
const checks = new Map<() => string, Place>()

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

/** Nothing is sent while this says what is missing; an empty text when nothing is. */
export function useSaveCheck(complaint: () => string): void {
  checks.set(complaint, getCurrentInstance())
  onBeforeUnmount(() => checks.delete(complaint))
}

/** For whatever sends: what belongs to it. */
export function useUnfinished() {
  const sender = getCurrentInstance()
  if (sender) senders.add(sender)
  const ownOf = <Item>(items: Map<Item, Place>): Item[] =>
    [...items].filter(([, place]) => place && senderAbove(place) === sender).map(([item]) => item)

  return {
    complaint: (): string =>
      ownOf(checks)
        .map(check => check())
        .find(Boolean) ?? '',
    works: () => ownOf(works),
  }
}
