/** What the kinds of entries show below their sentence; the others have nothing more to say. */
import type { Component } from 'vue'
import type { CrmEvent } from '@/util/journey/event'
import CallDetails from './CallDetails.vue'
import FollowDetails from './FollowDetails.vue'
import type { JourneySettings } from './journey'
import ScheduleComment from './ScheduleComment.vue'
import ScheduleDetails from './ScheduleDetails.vue'
import SmsDetails from './SmsDetails.vue'
import TicketReply from './TicketReply.vue'

/**
 * A type that is not listed gives undefined, so its entry shows no details.
 */
const details: Partial<Record<string, Component>> = {
  follow: FollowDetails,
  reply: FollowDetails,
  phone_follow: CallDetails,
  call_center_follow: CallDetails,
  sms_follow: SmsDetails,
  create_schedule: ScheduleDetails,
  schedule: ScheduleComment,
}

/**
 * The spread comes first, so that `reply` is overridden; `cooperate` has details on tickets only.
 */
const ticketDetails: typeof details = { ...details, reply: TicketReply, cooperate: TicketReply }

/**
 * The place decides as well as the type: `reply` gives `TicketReply` on a ticket and
 * `FollowDetails` anywhere else.
 */
export const detailsOf = (
  { type }: CrmEvent,
  modifyObject: JourneySettings['modifyObject'],
): Component | undefined => (modifyObject === 'ticket' ? ticketDetails : details)[type]
