/** The app-wide event bus, for the few messages that travel between screens which do not know each other. */
type Listener = (payload?: unknown) => void

const listeners = new Map<string, Set<Listener>>()

/** Listens until the returned function is called. */
export function on<T = unknown>(event: string, listener: (payload: T) => void): () => void {
  const set = listeners.get(event) ?? new Set<Listener>()
  listeners.set(event, set)
  set.add(listener as Listener)
  return () => {
    set.delete(listener as Listener)
  }
}

export function emit(event: string, payload?: unknown): void {
  for (const listener of [...(listeners.get(event) ?? [])]) listener(payload)
}
