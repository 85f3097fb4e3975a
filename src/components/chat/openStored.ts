import type { ChatFile } from '@/util/chatMessage'
import { navigateTo } from '@/util/navigate'

/** Shows a file of a message; nothing where only its name was archived. */
export function openStored(file?: ChatFile): void {
  if (!file) return
  const { id, fileName = '' } = file
  navigateTo('/pages/filePreviewPage/filePreviewPage', { id, fileName, type: '' })
}
