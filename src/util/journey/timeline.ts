/** Entries along the line of time. */
import { statusData } from '@/config/statuses'
import { lookup } from '@/config/vocabulary'
import { formatTime_, type TimeInput } from '../time'
import type { CrmEvent, PhoneCallVo } from './event'
import type { JourneyPlace } from './wording'

export interface TimelineRow {
  event: CrmEvent
  /** Heads the first entry of a day, even when entries of other days stand between. */
  day?: string
  /** The next entry is of the same day. */
  isJoined: boolean
}

const dayOf = (event?: CrmEvent) => formatTime_(event?.createTime, 'YYYY-MM-DD', 'page')

export function timelineRows(events: readonly CrmEvent[]): TimelineRow[] {
  const days = new Set<string>()
  return events.map((event, index) => {
    const day = dayOf(event)
    const isFirst = day !== '' && !days.has(day)
    days.add(day)
    return {
      event,
      day: isFirst ? formatTime_(event.createTime, 'calendar3') : undefined,
      isJoined: index + 1 < events.length && dayOf(events[index + 1]) === day,
    }
  })
}

/** To the minute; of yesterday and tomorrow to the second. */
export const timeOfDay = (event: CrmEvent): string =>
  dayOf(event) && formatTime_(event.createTime, 'calendar1').split(' ')[1]!

const ages: [seconds: number, text: string][] = [
  [30 * 86_400, '个月以前'],
  [86_400, '天以前'],
  [3600, '小时以前'],
  [60, '分钟以前'],
  [1, '秒以前'],
]

/** How long ago, in the largest unit of which one has passed. */
export function timeSince(time: TimeInput): string {
  const seconds = (Date.now() - formatTime_(time, 'stamp')) / 1000
  const age = ages.find(([unit]) => seconds >= unit)
  return age ? Math.floor(seconds / age[0]) + age[1] : ''
}

/** The call that an entry tells of. */
export const getPhoneCallVo = ({ type, callRecordApiVo, phoneCallVo, askedAt }: CrmEvent): PhoneCallVo => ({
  ...(type === 'call_center_follow' ? callRecordApiVo : phoneCallVo),
  askedAt,
})

/** The other side of a call, as far as a record names it. */
export function contactOf({ crmEventVoList }: PhoneCallVo): string {
  const named = (crmEventVoList ?? []).filter(({ objectName }) => objectName)
  return (named.find(({ objectType }) => objectType === 'contacts') ?? named[0])?.objectName ?? ''
}

/** An answer on a ticket, or a note among colleagues about it. */
export const isTicketReply = ({ type }: CrmEvent, { modifyObject }: JourneyPlace): boolean =>
  modifyObject === 'ticket' && (type === 'reply' || type === 'cooperate')

export const isAnswerable = (event: CrmEvent, place: JourneyPlace): boolean =>
  isTicketReply(event, place) || (event.type === 'schedule' && event.eventType === 'reply')

/** Contacts with the customer: colleagues comment on them, and like them. */
export const followShow = [
  'follow',
  'call',
  'corp_message',
  'phone_follow',
  'call_center_follow',
  'sms_follow',
]

/** What the staff wrote to each other: customers hear only that it happened, and what the entry itself says. */
export const isForStaff = ({ type }: CrmEvent, { isPortal }: JourneyPlace): boolean =>
  isPortal === true && [...followShow, 'wx_message', 'create_schedule', 'schedule'].includes(type)

export const isCall = ({ type }: CrmEvent): boolean =>
  type === 'phone_follow' || type === 'call_center_follow'

/** How far the review of an entry is, and whether a call was answered. */
export function badgesOf(event: CrmEvent): { title: string; color?: string }[] {
  const { type, status, isReview } = event
  const isReviewed =
    typeof status === 'number' && status <= 3 && type !== 'update_status' && Number(isReview ?? 1) !== 0
  const review = isReviewed ? lookup(statusData, status) : undefined
  const answer = getPhoneCallVo(event).duration
    ? { title: '已接通', color: statusData[2]!.color }
    : { title: '未接通', color: statusData[3]!.color }
  return [...(review ? [review] : []), ...(isCall(event) ? [answer] : [])]
}
