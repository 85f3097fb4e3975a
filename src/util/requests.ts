/** Habits of whoever waits for an answer. */

export type LoadState = 'loading' | 'ready' | 'failed'

const mistakes = [TypeError, ReferenceError, RangeError]
/** Browsers tell of a part of the app that is out of reach by a TypeError, too. */
const OUT_OF_REACH = /dynamically imported module|importing a module script/i

/** For whoever expects failures: a mistake in the code is none of these, and does not pass in silence. */
export function reportMistake(error: unknown): void {
  if (mistakes.some(kind => error instanceof kind) && !OUT_OF_REACH.test(String(error))) reportError(error)
}

/** What the work brings, or nothing where it fails: of a lost connection the client has told the user. */
export const orNothing = <Answer>(work: Promise<Answer>): Promise<Answer | undefined> =>
  work.catch(error => void reportMistake(error))

const RETRY_TIME = 500

/** Asks a few times more where it fails, for whoever can't leave it to the user to try again. */
export async function patiently<Answer>(ask: () => Promise<Answer>, retries = 3): Promise<Answer> {
  try {
    return await ask()
  } catch (error) {
    if (!retries) throw error
    await new Promise(resolve => setTimeout(resolve, RETRY_TIME))
    return patiently(ask, retries - 1)
  }
}

/**
 * Of several requests no answer replaces that to a later one. Each call stands for a new one, and is told when its
 * answer has come: whether it still counts.
 */
export function inOrder(): () => () => boolean {
  let asked = 0
  let answered = 0
  return () => {
    const own = ++asked
    return () => {
      if (own < answered) return false
      answered = own
      return true
    }
  }
}

/**
 * Of several requests only the answer to the latest counts. Each call stands for a new one, and answers whether
 * it is the latest still.
 */
export function latestOnly(): () => () => boolean {
  let latest = 0
  return () => {
    const own = ++latest
    return () => own === latest
  }
}
