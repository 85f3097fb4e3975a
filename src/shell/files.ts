/** The files that the user keeps on the phone, and how one of them is shown. */
import { answerOf, openStore } from './database'

export interface SavedFile {
  /** Folder and name; no two files share one. */
  filePath: string
  /** Bytes. */
  size: number
  /** Epoch milliseconds. */
  createTime: number
}

interface StoredFile extends SavedFile {
  file: Blob
}

const inStore = openStore('savedFiles', { keyPath: 'filePath' })

/** `report.pdf`, `report(1).pdf` and so on. */
function freePath(folder: string, name: string, taken: IDBValidKey[]): string {
  const dot = name.lastIndexOf('.')
  const [stem, ending] = dot > 0 ? [name.slice(0, dot), name.slice(dot)] : [name, '']
  let filePath = `${folder}/${name}`
  for (let copy = 1; taken.includes(filePath); copy++) filePath = `${folder}/${stem}(${copy})${ending}`
  return filePath
}

const folderOf = ({ filePath }: SavedFile) => filePath.slice(0, filePath.lastIndexOf('/'))

export const saveFile = (file: Blob, name: string, folder: string): Promise<string> =>
  inStore('readwrite', async store => {
    const filePath = freePath(folder, name, await answerOf(store.getAllKeys()))
    const stored: StoredFile = { filePath, size: file.size, createTime: Date.now(), file }
    await answerOf(store.add(stored))
    return filePath
  })

export const savedFiles = (folders: string[]): Promise<SavedFile[]> =>
  inStore('readonly', async store => {
    const files: StoredFile[] = await answerOf(store.getAll())
    const asked = files.filter(file => folders.includes(folderOf(file)))
    return asked.map(({ filePath, size, createTime }) => ({ filePath, size, createTime }))
  })

export async function openSavedFile(filePath: string): Promise<void> {
  const stored = await inStore('readonly', store => answerOf<StoredFile | undefined>(store.get(filePath)))
  if (!stored) throw new Error('This file is gone')
  await openDocument(stored.file, filePath.slice(filePath.lastIndexOf('/') + 1))
}

export const removeSavedFile = (filePath: string): Promise<void> =>
  inStore('readwrite', store => answerOf(store.delete(filePath)))

/** Kinds that a browser shows without running anything in them; a page or a drawing could hold scripts. */
const SHOWN_TYPES: Record<string, string> = {
  pdf: 'application/pdf',
  txt: 'text/plain;charset=utf-8',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  gif: 'image/gif',
  mp3: 'audio/mpeg',
  mp4: 'video/mp4',
}

/** Long enough for another tab or the download to have read it. */
const HOLD_TIME = 60_000

function addressOf(file: Blob, type = 'application/octet-stream'): string {
  const address = URL.createObjectURL(new Blob([file], { type }))
  setTimeout(URL.revokeObjectURL, HOLD_TIME, address)
  return address
}

const download = (address: string, name: string) =>
  Object.assign(document.createElement('a'), { href: address, download: name }).click()

/** What the browser can show opens beside the app; the rest goes to the computer's own programs. */
export async function openDocument(file: Blob, name: string): Promise<void> {
  const type = SHOWN_TYPES[name.slice(name.lastIndexOf('.') + 1).toLowerCase()]
  const address = addressOf(file, type)
  if (!type || !open(address)) download(address, name)
}

/** Leaves a file to the browser, which has a list of its own. */
export const downloadFile = (file: Blob, name: string): void => download(addressOf(file), name)
