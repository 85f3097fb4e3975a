/** Results that were written and not sent, one for each plan. They outlive the screen, and the app. */
import type { UploadFileRef } from '@/mixins/forms/uploads'
import { storage } from '@/shell/storage'
import { isRecord, JSONparse } from '@/util/data'

export interface ResultDraft {
  /** Rich text. */
  content: string
  uploadFileList: UploadFileRef[]
  /** Epoch milliseconds. */
  expireTime: number
}

const KEY = 'scheduleResult'

function readAll(): [scheduleId: string, draft: ResultDraft][] {
  const stored = JSONparse(storage.get(KEY))
  return isRecord(stored) ? Object.entries(stored as Record<string, ResultDraft>) : []
}

function keepAll(drafts: ReturnType<typeof readAll>): void {
  if (drafts.length) storage.set(KEY, JSON.stringify(Object.fromEntries(drafts)))
  else storage.remove(KEY)
}

const others = (scheduleId: string) => readAll().filter(([id]) => id !== scheduleId)

export const readDraft = (scheduleId: string): ResultDraft | undefined =>
  readAll().find(([id]) => id === scheduleId)?.[1]

/** Until the next morning at nine. */
export function keepDraft(
  scheduleId: string,
  draft: Omit<ResultDraft, 'expireTime'>,
  now = new Date(),
): void {
  const expireTime = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1, 9).getTime()
  keepAll([...others(scheduleId), [scheduleId, { ...draft, expireTime }]])
}

export const dropDraft = (scheduleId: string): void => keepAll(others(scheduleId))

export const dropExpired = (now = Date.now()): void =>
  keepAll(readAll().filter(([, draft]) => draft?.expireTime > now))
