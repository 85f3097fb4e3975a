import { ref, watch, type WatchSource } from 'vue'
import { showModal } from '@/shell/feedback'
import { holdBack, useScreen } from '@/shell/screen'
import { usePanel } from '@/shell/usePanel'
import { useUnsavedChanges } from './unsavedChanges'

const UNSAVED = '内容尚未保存，确定退出吗？'
const UNANSWERED = '内容可能已经提交，确定退出吗？'

/** Answers true when the user gives up what would be lost. */
function useQuestion(question = UNSAVED): () => Promise<boolean> {
  const { mayBeStored } = useUnsavedChanges()
  return () =>
    showModal({ content: mayBeStored() ? UNANSWERED : question, confirmText: '退出', deletes: true })
}

interface LeavingOptions {
  question?: string
  /** What the user enters, where the screen notes no changes by itself. */
  entered?: WatchSource<unknown> | WatchSource<unknown>[]
}

/** Going back asks first while something would be lost by it. */
export function askBeforeLeaving(isNeeded: () => boolean, { question, entered }: LeavingOptions = {}): void {
  const { leave } = useScreen()
  const mayLose = useQuestion(question)
  if (entered) watch(entered, useUnsavedChanges().noteChange)

  async function ask(): Promise<void> {
    if (await mayLose()) leave()
  }

  holdBack(isNeeded, () => void ask())
}

/** The same for a form that is closed by whatever holds it. Answers what closes it, with the question. */
export function askBeforeClosing(close: () => void, isNeeded = useUnsavedChanges().hasChanges): () => void {
  const mayLose = useQuestion()

  async function ask(): Promise<void> {
    if (!isNeeded() || (await mayLose())) close()
  }

  // with nothing to lose the press is for what holds the form
  usePanel(
    ref(true),
    () => void ask(),
    () => !isNeeded(),
  )
  return () => void ask()
}
