/** Saving what was typed into a screen, and leaving it. */
import { shallowRef } from 'vue'
import { hasWorked, type Envelope } from '@/common/reply'
import { useUnsavedChanges } from '@/mixins/forms/unsavedChanges'
import { uploadComplaint } from '@/mixins/forms/uploads'
import { backToFun, type ScreenCall } from '@/mixins/screens/backToFun'
import { onShow, useScreen } from '@/shell/screen'
import { navigateBack } from '@/shell/stack'
import { READING_TIME, showMessage, showRefusal, showToast } from '@/util/toasts'
import type { Reply } from './loaded'
import { useChangeOfRecord } from './recordChanges'
import { useWrite } from './write'

export interface Submission<Data> {
  /** Nothing is sent while one of these complains; all of them mark what is wrong. */
  forms?: readonly { complaint: () => string }[]
  send: () => Promise<Reply<Data>>
  /** How the endpoint tells that it worked, where it has a way of its own. */
  succeeded?: (reply: Envelope<Data>) => boolean
  /** Told when the form is saved: a text, or what of the reply is. */
  done?: string | ((reply: Envelope<Data>) => string | undefined)
  /** What follows comes at once, and tells by itself that the form is saved. */
  isSilent?: boolean
  /** Kinds of records that it changes, beside the one that the screen is for. */
  changes?: readonly string[]
  /** What the screen below is to show anew. */
  refresh?: ScreenCall[]
  /** What is set on it besides. */
  members?: Record<string, unknown>
  /** How many screens to go back. */
  back?: number
  /** What follows in place of going back. */
  next?: (reply: Envelope<Data>) => void
}

const onItsWay = new Set<Promise<unknown>>()

/** A record that is saved before this has come would lack it: a figure that the server still works out, say. */
export function savesWaitFor<Value>(work: Promise<Value>): Promise<Value> {
  const end = () => onItsWay.delete(work)
  onItsWay.add(work)
  work.then(end, end)
  return work
}

/**
 * Sends a form once, however often its button is tapped: it is locked until the screen has gone or the server
 * has refused. What was typed stays until then.
 */
export function useSubmit() {
  const { isOnTop, leave } = useScreen()
  const tellChange = useChangeOfRecord()
  const write = useWrite()
  const { forgetChanges } = useUnsavedChanges()
  const isBusy = shallowRef(false)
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
    if (isBusy.value) return
    const complaints = submission.forms?.map(form => form.complaint()) ?? []
    const complaint = complaints.find(Boolean) || uploadComplaint()
    if (complaint) return showMessage(complaint)
    isBusy.value = true
    // some phones leave the field that was typed in last as it is: its figures would never be asked for
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    const { send, succeeded = hasWorked, done, refresh = [], members } = submission
    const sendAll = async () => {
      if (onItsWay.size) await Promise.allSettled(onItsWay)
      return send()
    }
    const reply = await write(sendAll)
    if (reply === null || !succeeded(reply)) {
      isBusy.value = false
      // an empty reply is one too
      if (reply !== null) showRefusal(reply)
      // it may have been stored all the same
      else tellChange(submission.changes)
      return
    }
    isSaved = true
    forgetChanges()
    tellChange(submission.changes)
    if (isOnTop()) backToFun(refresh, members)
    if (submission.isSilent) return goOn(reply, submission)
    showToast((typeof done === 'function' ? done(reply) : done) || '提交成功')
    setTimeout(() => goOn(reply, submission), READING_TIME)
  }

  return { submit, isBusy }
}
