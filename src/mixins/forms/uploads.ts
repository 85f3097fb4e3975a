/** Files that the user attaches. Each is sent as soon as it is chosen; the record keeps those that arrived. */
import { inject, onBeforeUnmount, shallowReactive, shallowRef, type InjectionKey } from 'vue'
import { fileCallback, MOST_AT_ONCE, sendFileOf, type fileOption, type UploadResult } from '@/common/upload'
import { useSaveCheck } from '@/mixins/server/unfinished'
import { useAsker } from '@/util/asker'
import { JSONparse } from '@/util/data'
import { fileId } from '@/util/files'
import { atMost } from '@/util/timing'
import { noteTransfers } from './unsavedChanges'

/** A stored attachment, as records keep it. */
export interface UploadFileRef {
  id: string
  /** Stands in for the id of an older picture. */
  url?: string
  fileName: string
  /** Bytes. */
  fileSize: number
}

/** Some records keep what a file is called, and how big it is, under other names. */
export type StoredFile = Partial<UploadFileRef> & { id: string; name?: string; size?: number }

export const storedFile = ({ id, fileName, fileSize, name, size }: StoredFile): UploadFileRef => ({
  id,
  fileName: fileName || name || '',
  fileSize: fileSize || size || 0,
})

/** What an upload field holds: attachments, or their ids; a stored value may still be JSON text. */
export type UploadValue = UploadFileRef[] | string[] | string

/** A file of an upload field. Without an id it is on its way, or has not arrived. */
export interface UploadEntry extends UploadFileRef {
  /** The file as the record came with it, and gets it back. */
  kept?: UploadFileRef
  /** Tells the chosen files apart; stored ones have none. */
  localId: string | null
  /** Percent, while the file is on its way. */
  progress?: number
  file?: File
  stop?: AbortController
}

export interface UploadEvents {
  /** The files that have arrived are others than before. */
  change(): void
  progress(entry: UploadEntry): void
  end(entry: UploadEntry, result: UploadResult): void
}

const inTurn = atMost(MOST_AT_ONCE)

/** Provided by a part of a form that can be folded: opens it, for what has to be mended in it. */
export const unfoldKey: InjectionKey<() => void> = Symbol('unfold')

const isUnderWay = ({ progress }: UploadEntry): boolean => progress !== undefined
/** It did not arrive, and may be sent again. */
export const isFailed = (entry: UploadEntry): boolean =>
  Boolean(entry.file) && !entry.id && !isUnderWay(entry)

let lastId = 0

const toRef = ({ kept, id, fileName, fileSize }: UploadEntry): UploadFileRef =>
  kept ?? { id, fileName, fileSize }

/** Records, or bare ids, as a list or its JSON text. */
function readRefs(value: unknown): UploadFileRef[] {
  const list = JSONparse<unknown>(value)
  if (!Array.isArray(list)) return []
  return list.map(item =>
    typeof item === 'object' ? (item as UploadFileRef) : { id: String(item), fileName: '', fileSize: 0 },
  )
}

export function useUploads(
  option: () => ReturnType<typeof fileOption>,
  events: UploadEvents,
  /** A part of the form that is switched off is not saved. */
  isOff: () => boolean,
) {
  const asker = useAsker()
  const unfold = inject(unfoldKey, () => {})
  const entries = shallowRef<UploadEntry[]>([])
  const stored = () => entries.value.filter(({ id }) => id).map(toRef)

  const holdsAny = (isSo: (entry: UploadEntry) => boolean) => !isOff() && entries.value.some(isSo)

  noteTransfers(() => holdsAny(isUnderWay))
  /** A record that is saved now would lack some of these. */
  useSaveCheck(() => {
    if (holdsAny(isUnderWay)) return '附件上传中，请稍候'
    if (!holdsAny(isFailed)) return ''
    unfold()
    return '有附件上传失败，请重试或删除'
  })
  onBeforeUnmount(() => show([]))

  /** What is listed no longer is not sent any further. */
  function show(listed: UploadEntry[]): void {
    for (const entry of entries.value) if (!listed.includes(entry)) entry.stop?.abort()
    entries.value = listed
  }

  function read(value: unknown): void {
    const known = new Map(entries.value.map(entry => [entry.id, entry]))
    show(
      readRefs(value).map(kept => {
        const id = fileId(kept)
        const { fileName = '', fileSize = 0 } = kept
        return known.get(id) ?? shallowReactive({ id, fileName, fileSize, localId: null, kept })
      }),
    )
  }

  /** What the field itself has reported comes back as its value, which must not disturb files on their way. */
  function take(value: unknown): void {
    const ids = (files: UploadFileRef[]) => files.map(fileId).join()
    if (ids(readRefs(value)) !== ids(stored())) read(value)
  }

  async function send(entry: UploadEntry): Promise<void> {
    const file = entry.file!
    const { signal } = (entry.stop = new AbortController())
    const { url, name, header } = option()
    entry.progress = 0

    const transfer = async () => {
      signal.throwIfAborted()
      return sendFileOf(asker, url, file, {
        name,
        header,
        signal,
        onProgress(loaded, total) {
          entry.progress = Math.floor((loaded / total) * 100)
          events.progress(entry)
        },
      })
    }
    const result = await inTurn(transfer).then(
      (responseText): UploadResult => ({ type: 'success', responseText, file }),
      (): UploadResult => ({ type: 'fail', file }),
    )
    if (signal.aborted) return
    entry.progress = undefined
    fileCallback(result, id => {
      entry.id = id
      events.change()
    })
    events.end(entry, result)
  }

  function add(files: File[]): Promise<unknown> {
    const added = files.map(file =>
      shallowReactive<UploadEntry>({
        id: '',
        fileName: file.name || '未知文件',
        fileSize: file.size,
        localId: `file-${++lastId}`,
        file,
      }),
    )
    entries.value = [...entries.value, ...added]
    return Promise.all(added.map(send))
  }

  function remove(index: number): void {
    show(entries.value.filter((_, at) => at !== index))
    events.change()
  }

  return { entries, stored, read, take, add, send, remove }
}
