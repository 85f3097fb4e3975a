/** A piece of another chat that was passed on: its title, and who said what. */
import { JSONparse } from './data'
import { timestampToTimeM } from './time'

interface SentEntry {
  sourcename?: unknown
  /** Seconds. */
  send_time?: number | string
  datatype?: number | string
  msgtype?: string
  datatitle?: string
  datadesc?: string
  recordxml?: unknown
}

interface SentRecord {
  recordinfo?: { title?: string; datalist?: { dataitem?: SentEntry | SentEntry[] } }
}

export interface RecordEntry {
  name: string
  time: string
  /** In the card, where pictures are named. */
  summary: string
  /** In full; nothing for what can't be shown. */
  text: string
  /** Another record inside this one. */
  record?: unknown
}

const PICTURES = ['2', '8']
const RECORD = '17'
/** Their contents did not come along. */
const isUnseen = (kind: string, { msgtype }: SentEntry) =>
  msgtype === 'file' || kind === '4' || PICTURES.includes(kind)

function readEntry(entry: SentEntry): RecordEntry {
  const kind = String(entry.datatype ?? '')
  const text = entry.datadesc ?? ''
  return {
    name: typeof entry.sourcename === 'string' ? entry.sourcename : '',
    time: entry.send_time ? timestampToTimeM(Number(entry.send_time)) : '',
    summary: PICTURES.includes(kind) ? '图片' : text,
    text: kind === RECORD || isUnseen(kind, entry) ? '' : text,
    record: kind === RECORD ? entry.recordxml : undefined,
  }
}

/** `data`: JSON text, or what it holds. Anything else is a record without entries. */
export function readChatRecord(data: unknown): { title: string; entries: RecordEntry[] } {
  const { recordinfo } = Object(JSONparse(data)) as SentRecord
  const entries = [recordinfo?.datalist?.dataitem ?? []].flat()
  return { title: recordinfo?.title ?? '', entries: entries.map(readEntry) }
}
