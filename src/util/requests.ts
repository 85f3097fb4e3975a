/** Habits of whoever waits for an answer. */

/** What the work brings, or nothing where it fails: of a lost connection the client has told the user. */
export const orNothing = <Answer>(work: Promise<Answer>): Promise<Answer | undefined> =>
  work.catch(() => undefined)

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
