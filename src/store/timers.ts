import { isSignedIn } from '@/common/session'

const REFRESH_TIME = 300_000

/** Work that repeats while somebody is signed in. Starting it again replaces the timer. */
export function repeatWhileSignedIn<Args extends unknown[]>(
  work: (...args: Args) => Promise<unknown>,
): (...args: Args) => Promise<void> {
  let timer: ReturnType<typeof setInterval> | undefined

  async function run(...args: Args): Promise<void> {
    // another tab may bring the user back
    if (!isSignedIn()) return
    try {
      await work(...args)
    } catch {
      // a lost connection is no news here: the next turn tries again
    }
  }

  return (...args) => {
    clearInterval(timer)
    timer = setInterval(run, REFRESH_TIME, ...args)
    return run(...args)
  }
}
