/** Saving what was typed into a screen, and leaving it. */
import type { Envelope } from '@/common/reply'
import { useUnsavedChanges } from '@/mixins/forms/unsavedChanges'
import { backToFun, type ScreenCall, type ScreenMembers } from '@/mixins/screens/backToFun'
import { onShow, useScreen } from '@/shell/screen'
import { navigateBack } from '@/shell/stack'
import { READING_TIME, showToast } from '@/util/toasts'
import { useWrite, wordsOf, type Writing } from './write'

export interface Submission<Data> extends Writing<Data> {
  /** What follows comes at once, and tells by itself that the form is saved. */
  isSilent?: boolean
  /** What the screen below is to show anew. */
  refresh?: ScreenCall[]
  /** A refusal tells that the screen below is out of date, too. */
  refreshesRefused?: boolean
  /** No answer came: what the form knows of the server may count no longer. */
  lost?: () => void
  /** What is set on it besides. */
  members?: Partial<ScreenMembers>
  /** How many screens to go back. */
  back?: number
  /** What follows in place of going back. */
  next?: (reply: Envelope<Data>) => void
}

/**
 * Sends a form once, however often its button is tapped: it is locked until the screen has gone or the server
 * has refused. What was typed stays until then.
 */
export function useSubmit() {
  const { isOnTop, leave } = useScreen()
  const { write, isBusy } = useWrite()
  const { forgetChanges } = useUnsavedChanges()
  let isSaved = false

  // saved, and left open below the screen that followed
  onShow(() => isSaved && leave())

  function goOn<Data>(reply: Envelope<Data>, { next, back = 1 }: Submission<Data>): void {
    if (!isOnTop()) return leave()
    if (next) next(reply)
    else if (back > 1) navigateBack(back)
    else leave()
  }

  async function submit<Data>(submission: Submission<Data>): Promise<void> {
    const { refresh = [], members } = submission
    const outcome = await write(submission)
    if (outcome.state === 'lost') submission.lost?.()
    const isDoubtful =
      outcome.state === 'lost' || (outcome.state === 'refused' && submission.refreshesRefused)
    if (isDoubtful && isOnTop()) backToFun(refresh)
    if (outcome.state !== 'done') return
    const { reply } = outcome
    isSaved = isBusy.value = true
    forgetChanges()
    if (isOnTop()) backToFun(refresh, members)
    if (submission.isSilent) return goOn(reply, submission)
    showToast(wordsOf(submission, reply) || '提交成功')
    setTimeout(() => goOn(reply, submission), READING_TIME)
  }

  return { submit, isBusy }
}
