import { showModal } from '@/shell/feedback'
import { onBackPress, useScreen } from '@/shell/screen'

/** Going back asks first while something would be lost by it. */
export function askBeforeLeaving(isNeeded: () => boolean, question: string): void {
  const { leave } = useScreen()

  async function ask(): Promise<void> {
    if (await showModal({ content: question, confirmText: '退出', deletes: true })) leave()
  }

  onBackPress(() => {
    if (!isNeeded()) return false
    void ask()
    return true
  })
}
