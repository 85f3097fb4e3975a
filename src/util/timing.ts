/** Milliseconds. Whoever has waited so long goes on without what is still to come. */
export const PATIENCE = 10_000

type Operation<This, Args extends unknown[]> = (this: This, ...args: Args) => unknown
type Wrapper<This, Args extends unknown[]> = (this: This, ...args: Args) => void

/** Runs the last call of a burst, once the calls have paused for `wait` milliseconds. */
export function debounce<This, Args extends unknown[]>(
  operation: Operation<This, Args>,
  wait: number,
): Wrapper<This, Args> {
  let timer: ReturnType<typeof setTimeout> | undefined
  return function (...args) {
    clearTimeout(timer)
    timer = setTimeout(() => operation.apply(this, args), wait)
  }
}

/** Runs the first call, and drops those that follow it within `wait` milliseconds. */
export function throttle<This, Args extends unknown[]>(
  operation: Operation<This, Args>,
  wait: number,
): Wrapper<This, Args> {
  let lastRun = -Infinity
  return function (...args) {
    const now = performance.now()
    if (now - lastRun < wait) return
    lastRun = now
    operation.apply(this, args)
  }
}

/** Lets so many run at a time; the others wait for their turn. */
export function atMost(most: number): <Result>(work: () => Promise<Result>) => Promise<Result> {
  let running = 0
  const waiting: (() => void)[] = []
  return async work => {
    if (running < most) running++
    else await new Promise<void>(resolve => waiting.push(resolve))
    try {
      return await work()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else running--
    }
  }
}
