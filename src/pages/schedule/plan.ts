/** A work plan as its own screen tells it. */
import type { Person } from '@/components/common/people/Faces.vue'
import type { LinkedRecord } from '@/config/schedule'
import type { UploadFileRef } from '@/mixins/forms/uploads'
import type { DetailRecord } from '@/mixins/records/recordDetail'
import { formatTime_, toDate } from '@/util/time'

export interface PlanLink extends LinkedRecord {
  /** What a customer counts. */
  score?: number | string | null
}

export interface Meeting {
  title?: string
  meetingStart?: string
  /** Seconds. */
  meetingDuration?: number
  meetingCode?: string
}

/** Where and when somebody signed in, or out. */
export interface PlanSign {
  time?: string | null
  /** The address and, after a colon, the name of the place. */
  loc?: string | null
  lat?: number | string | null
  lng?: number | string | null
}

export interface PlanRecord extends DetailRecord {
  title?: string
  /** Rich text. */
  content?: string
  level?: string
  startTime?: string
  endTime?: string
  isComplete?: number
  /** 1: carried out on site. */
  isOutWorker?: number
  creator?: string
  creatorName?: string
  head?: string | null
  playersList?: string[] | null
  /** In the order of the ids. */
  playersNameList?: string[] | null
  ccList?: string[] | null
  ccNameList?: string[] | null
  readList?: { id: string; userName?: string }[] | null
  uploadFileList?: UploadFileRef[] | null
  meeting?: Meeting | null
  modularList?: PlanLink[] | null
  signInTime?: string | null
  signInLoc?: string | null
  lat?: number | string | null
  lng?: number | string | null
  signOutTime?: string | null
  signOutLoc?: string | null
  signOutLat?: number | string | null
  signOutLng?: number | string | null
  /** Seconds between both. */
  outNumber?: number | null
  like?: boolean | null
  collect?: boolean | null
}

export const peopleOf = (ids?: string[] | null, names?: string[] | null): Person[] =>
  (ids ?? []).map((id, index) => ({ id, name: names?.[index] }))

/** With one decimal at most; it is rounded as it grows. */
export function totalScore(links?: PlanLink[] | null): number | string {
  let total: number | string = 0
  for (const { score } of links ?? []) {
    if (!Number(score)) continue
    total = Number(total) + Number(score)
    if (/\.\d\d/.test(String(total))) total = total.toFixed(1)
  }
  return total
}

export function cutPlace(loc?: string | null): { address: string; name?: string } {
  const [address = '', name] = (loc ?? '').split(':')
  return { address, name }
}

export function meetingTime({ meetingStart, meetingDuration = 0 }: Meeting): string {
  const start = toDate(meetingStart)
  if (!start) return ''
  const end = new Date(start.getTime() + meetingDuration * 1000)
  return `${formatTime_(start, 'yyyy-MM-DD HH:mm')} - ${formatTime_(end, 'HH:mm')}`
}

/** As it is passed on; the code stands alone before the last line. */
export const invitation = (host: string, meeting: Meeting): string[] => [
  `${host} 邀请您参加企业微信会议`,
  `会议主题：${meeting.title ?? ''}`,
  `会议时间：${meetingTime(meeting)} (GMT+08:00) 中国标准时间 - 北京`,
  '',
  `#企业微信会议：${meeting.meetingCode ?? ''}`,
  '入会方式：进入企业微信和腾讯会议客服端，输入会议号即可',
]
