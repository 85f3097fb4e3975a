/** Chapters of courses, and how far the user is with each. */
import type { RecordLook } from '@/config/records'
import { frozen, lookup } from '@/config/vocabulary'
import type { UploadFileRef } from '@/mixins/forms/uploads'
import { formatTime_ } from '@/util/time'

export interface LearnRecord {
  /** Per cent of the recording that was played. */
  mobileRate?: number | null
  learnMinute?: number | null
  /** `LEARNED`, or less. */
  state?: number
  /** When the chapter was last studied. */
  learnTime?: string | null
}

export const LEARNED = 2

export interface Chapter {
  id: string
  courseId: string
  name?: string
  /** "video", "audio", "faq" for a text, or an ending of files. */
  type: string
  /** Minutes that it takes. */
  learnTime?: number
  /** The text, with its markup. */
  content?: string | null
  uploadFileList?: UploadFileRef[] | null
  learnRecord?: LearnRecord | null
}

export const isLearned = ({ learnRecord }: Chapter): boolean => learnRecord?.state === LEARNED

export const minutesText = ({ learnRecord, learnTime }: Chapter): string =>
  `${learnRecord?.learnMinute ?? 0}/${learnTime ?? '--'}分钟`

/** The id of the chapter that was studied last; of two at the same time the later one. */
export function latestChapter(chapters: readonly Chapter[]): string | undefined {
  let latest: { id?: string; time: number } = { time: -Infinity }
  for (const { id, learnRecord } of chapters) {
    const time = formatTime_(learnRecord?.learnTime, 'stamp')
    if (time >= latest.time) latest = { id, time }
  }
  return latest.id
}

const looks: [endings: string, look: RecordLook][] = [
  ['xls xlsx excel', { glyph: 'rows', colour: '#1fa463' }],
  ['ppt', { glyph: 'image-text', colour: '#f2713f' }],
  ['zip 7z rar', { glyph: 'folder', colour: '#f5a623' }],
  ['pdf pptx', { glyph: 'document', colour: '#f25847' }],
  ['word docx', { glyph: 'document', colour: '#2c68ff' }],
  ['jpg png gif jfif', { glyph: 'picture', colour: '#8a6cf2' }],
  ['mp3 audio', { glyph: 'horn', colour: '#18b4dc' }],
  ['mp4 video rmvb flv mov m4v avi', { glyph: 'play', colour: '#3d78ff' }],
]
const lookOf = frozen(
  Object.fromEntries(looks.flatMap(([endings, look]) => endings.split(' ').map(ending => [ending, look]))),
)
const text: RecordLook = { glyph: 'xinxi-01', colour: '#7c879c' }

/** The picture of a kind of chapter, which may be told by a file's name. */
export const chapterLook = (type = ''): RecordLook =>
  lookup(lookOf, type.slice(type.lastIndexOf('.') + 1)) ?? text
