/** Results that were written and not sent, one for each plan and author. They outlive the screen, and the app. */
import type { UploadFileRef } from '@/mixins/forms/uploads'
import { storage } from '@/shell/storage'
import { ownKey } from '@/store/ownKey'
import { isRecord, JSONparse } from '@/util/data'

export interface ResultDraft {
  /** Rich text. */
  content: string
  uploadFileList: UploadFileRef[]
  /** Epoch milliseconds. */
  expireTime: number
}

const KEY = 'scheduleResult'

function readAll(): [ownPlan: string, draft: ResultDraft][] {
  const stored = JSONparse(storage.get(KEY))
  return isRecord(stored) ? Object.entries(stored as Record<string, ResultDraft>) : []
}

function keepAll(drafts: ReturnType<typeof readAll>): void {
  if (drafts.length) storage.set(KEY, JSON.stringify(Object.fromEntries(drafts)))
  else storage.remove(KEY)
}

const others = (ownPlan: string) => readAll().filter(([key]) => key !== ownPlan)

export const readDraft = (scheduleId: string): ResultDraft | undefined =>
  readAll().find(([key]) => key === ownKey(scheduleId))?.[1]

/** Until the next morning at nine. */
export function keepDraft(
  scheduleId: string,
  draft: Omit<ResultDraft, 'expireTime'>,
  now = new Date(),
): void {
  const expireTime = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1, 9).getTime()
  const ownPlan = ownKey(scheduleId)
  keepAll([...others(ownPlan), [ownPlan, { ...draft, expireTime }]])
}

export const dropDraft = (scheduleId: string): void => keepAll(others(ownKey(scheduleId)))

export const dropExpired = (now = Date.now()): void =>
  keepAll(readAll().filter(([, draft]) => draft?.expireTime > now))
