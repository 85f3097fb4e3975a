/** Messages of the WeCom chat archive, made ready to be shown. */
import { JSONparse } from './data'

interface ArchivedFile {
  id: string
  fileName?: string
}

export interface ArchivedItem {
  type?: string
  content?: unknown
  fileData?: ArchivedFile
}

export interface ArchivedMessage {
  msgType: string
  content?: {
    item?: ArchivedItem[]
    /** Bytes as it arrives, then KB as text. */
    filesize?: number | string
    filename?: string
    latitude?: number | string
    longitude?: number | string
  }
  uploadFileList?: ArchivedFile[]
  center?: { lat?: number | string; lng?: number | string }
}

const KILOBYTE = 1024

/** With two decimals. What is less than one is told in bytes later, and stays exact. */
const toKilobytes = (bytes: number): string =>
  bytes < KILOBYTE ? String(bytes / KILOBYTE) : (bytes / KILOBYTE).toFixed(2)

function readFile({ content, uploadFileList }: ArchivedMessage): void {
  if (!content) return
  if (content.filesize) content.filesize = toKilobytes(Number(content.filesize))
  content.filename ||= uploadFileList?.[0]?.fileName
}

function readMixedItem(item: ArchivedItem, files: ArchivedFile[]): void {
  if (item.type === 'text') {
    item.content = JSONparse(item.content)
    return
  }
  const { fileId } = JSONparse<{ fileId?: string } | null>(item.content) ?? {}
  const file = fileId && files.find(({ id }) => id === fileId)
  if (file) item.fileData = file
}

const readers: Record<string, (message: ArchivedMessage) => void> = {
  chatrecord: ({ content }) => content?.item?.forEach(item => (item.content = JSONparse(item.content))),
  file: readFile,
  video: readFile,
  mixed: ({ content, uploadFileList = [] }) =>
    content?.item?.forEach(item => readMixedItem(item, uploadFileList)),
  location(message) {
    message.center = { lat: message.content?.latitude, lng: message.content?.longitude }
  },
}

/** Bytes in the unit that suits them. A chat writes sizes shorter than other places do. */
export function getFilesize(size?: number | string | null): string {
  const bytes = Number(size) || 0
  if (!bytes) return '0.0M'
  if (bytes < KILOBYTE) return `${bytes.toFixed(1)}B`
  if (bytes < KILOBYTE ** 2) return `${(bytes / KILOBYTE).toFixed(1)}KB`
  return `${(bytes / KILOBYTE ** 2).toFixed(1)}M`
}

/** What was turned into kilobytes. */
export const sizeOfKilobytes = (kilobytes?: number | string): string =>
  getFilesize(Number(kilobytes) * KILOBYTE)

/** Prepares a message in place: once only. */
export function getMessageLog<Message extends ArchivedMessage>(message: Message): Message {
  readers[message.msgType]?.(message)
  return message
}
