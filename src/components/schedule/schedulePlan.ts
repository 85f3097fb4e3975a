/** A work plan while it is written: what it starts from, what it lacks, and how it is sent. */
import type { LinkedRecord } from '@/config/schedule'
import type { UploadFileRef } from '@/mixins/forms/uploads'
import type { BusinessCommonPick } from '@/mixins/records/businessCommon'
import { formatTime_, toDate } from '@/util/time'

interface Named {
  id: string
  name: string
}

export interface SchedulePlan {
  /** Empty for a new plan. */
  id: string
  title: string
  /** There is a text beside the title. */
  fillContent: boolean
  content: string
  typeId: string
  level: string
  /** YYYY-MM-DD HH:mm, with or without seconds. */
  startTime: string
  endTime: string
  /** Milliseconds before the start. */
  reminderSetting: number | string
  playersList: string[]
  ccList: string[]
  /** Those who stood in the lists at first. */
  playersNameList: Named[]
  ccNameList: Named[]
  modularList: BusinessCommonPick[]
  /** The work is done on site, where the user signs in and out. */
  isOutWorker: boolean
  uploadFileList: UploadFileRef[]
  /** The form has no place for these, and keeps them. */
  objectType: string
  objectId: string
  meeting: unknown
}

/** As the server keeps it. */
export interface StoredPlan {
  id?: string
  title?: string
  content?: string
  typeId?: string
  level?: string
  startTime?: string
  endTime?: string
  reminderSetting?: number | string
  playersList?: string[]
  ccList?: string[]
  /** In the order of the ids. */
  playersNameList?: string[]
  ccNameList?: string[]
  modularList?: LinkedRecord[]
  isOutWorker?: number
  uploadFileList?: UploadFileRef[]
  objectType?: string
  objectId?: string
  meeting?: unknown
}

const QUARTER_HOUR = 900_000

const named = (ids?: string[], names?: string[]): Named[] =>
  (ids ?? []).map((id, index) => ({ id, name: names?.[index] ?? '' }))

export const readPlan = (stored: StoredPlan): SchedulePlan => ({
  id: stored.id ?? '',
  title: stored.title ?? '',
  fillContent: Boolean(stored.content),
  content: stored.content ?? '',
  typeId: stored.typeId ?? '',
  level: stored.level ?? 'normal',
  startTime: stored.startTime ?? '',
  endTime: stored.endTime ?? '',
  reminderSetting: parseInt(String(stored.reminderSetting)) || 0,
  playersList: stored.playersList ?? [],
  ccList: stored.ccList ?? [],
  playersNameList: named(stored.playersList, stored.playersNameList),
  ccNameList: named(stored.ccList, stored.ccNameList),
  modularList: (stored.modularList ?? []).map(link => ({ name: '', ...link, id: link.modularId })),
  isOutWorker: stored.isOutWorker === 1,
  uploadFileList: stored.uploadFileList ?? [],
  objectType: stored.objectType ?? '',
  objectId: stored.objectId ?? '',
  meeting: stored.meeting ?? null,
})

/** The working day of a date or, late in the day, until the next full hour. */
export function defaultTimes(date = ''): Pick<SchedulePlan, 'startTime' | 'endTime'> {
  const end = toDate(date) ?? new Date()
  const startTime = formatTime_(end, 'YYYY-MM-DD 09:00')
  end.setHours(Math.max(18, end.getHours() + 1), 0)
  return { startTime, endTime: formatTime_(end, 'YYYY-MM-DD HH:mm') }
}

export const newPlan = (date?: string): SchedulePlan => ({
  ...readPlan({}),
  ...defaultTimes(date),
  fillContent: true,
  reminderSetting: QUARTER_HOUR,
})

const required = [
  ['title', '请输入计划标题'],
  ['typeId', '请选择计划类型'],
  ['playersList', '请选择参与人'],
  ['ccList', '请选择抄送人'],
  ['startTime', '请选择开始时间'],
  ['endTime', '请选择结束时间'],
] as const

/** The first thing that is wrong with a plan; an empty text when it can be sent. */
export function planComplaint(plan: SchedulePlan): string {
  const missing = required.find(([field]) => !plan[field].length)
  if (missing) return missing[1]
  const span = formatTime_(plan.endTime, 'stamp') - formatTime_(plan.startTime, 'stamp')
  if (!(span > 0)) return '结束时间不得早于开始时间'
  return span < QUARTER_HOUR ? '最小时间段不可小于15分钟' : ''
}

const toLink = ({ id, ...link }: BusinessCommonPick & Partial<LinkedRecord>) => ({
  ...link,
  modularId: link.modularId ?? id,
})

/** Links that are given take the place of the plan's own. */
export function planToSend({ uploadFileList, ...plan }: SchedulePlan, links?: LinkedRecord[]) {
  const { startTime, endTime, modularList, meeting, isOutWorker } = plan
  return {
    ...plan,
    startTime: formatTime_(startTime),
    endTime: formatTime_(endTime),
    modularList: links ?? modularList.map(toLink),
    isOutWorker: isOutWorker ? 1 : 0,
    fileIdList: uploadFileList.map(({ id }) => id),
    // a meeting is not kept for what has begun
    corpMeeting: Boolean(meeting) && formatTime_(startTime, 'stamp') > Date.now(),
    customTime: false,
    startMinute: '',
    endMinute: '',
  }
}
