import { navigateBack, screenBelow } from '@/shell/stack'

export interface ScreenCall {
  /** A method that the screen below exposes. */
  key: string
  val?: unknown
}

/**
 * Hands results to the screen that this one was opened from: calls its methods, then sets members on it, then
 * goes back if asked to. Without a call nothing happens at all; methods that the screen lacks are skipped.
 */
export function backToFun(
  calls: string | ScreenCall | ScreenCall[],
  members: Record<string, unknown> = {},
  goBack = false,
): void {
  const list = typeof calls === 'string' ? (calls ? [{ key: calls }] : []) : [calls].flat()
  if (!list.length) return
  const below = screenBelow()
  if (below) {
    for (const call of list) {
      const method = below[call.key]
      if (typeof method === 'function') method(...('val' in call ? [call.val] : []))
    }
    Object.assign(below, members)
  }
  if (goBack) navigateBack()
}
