import { ref } from 'vue'
import { showModal } from '@/shell/feedback'
import { holdBack, useScreen } from '@/shell/screen'
import { usePanel } from '@/shell/usePanel'
import { useUnsavedChanges } from './unsavedChanges'

const UNSAVED = '内容尚未保存，确定退出吗？'

/** True when the user gives up what would be lost. */
const mayLose = (question = UNSAVED): Promise<boolean> =>
  showModal({ content: question, confirmText: '退出', deletes: true })

/** Going back asks first while something would be lost by it. */
export function askBeforeLeaving(isNeeded: () => boolean, question?: string): void {
  const { leave } = useScreen()

  async function ask(): Promise<void> {
    if (await mayLose(question)) leave()
  }

  holdBack(isNeeded, () => void ask())
}

/** The same for a form that is closed by whatever holds it. Answers what closes it, with the question. */
export function askBeforeClosing(close: () => void, isNeeded = useUnsavedChanges().hasChanges): () => void {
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
