/** What happened to a ticket, and what was written about it: all of it comes at once. */
import { shallowRef } from 'vue'
import type { HttpReply } from '@/common/reply'
import type { DetailTab } from '@/components/record/detailTabs'
import type { JourneySettings, TicketReplyVo } from '@/components/record/journey/journey'
import { keepQuote } from '@/components/reply/ticketQuote'
import { useWholeJourney } from '@/mixins/records/journey'
import type { CrmEvent } from '@/util/journey/event'
import { navigateTo } from '@/util/navigate'

/**
 * Each list may be missing or null, so the readers below fall back to an empty one.
 */
export interface TicketHistory {
  ticketEventList?: CrmEvent[] | null
  ticketReplyList?: TicketReplyVo[] | null
  uploadFileList?: JourneySettings['fileList'] | null
}

/**
 * The event types with a filter of their own. `handle` takes whatever is not listed here, so a
 * type added to this list needs its own entry in `kinds`, or it would match none of the narrowed
 * filters.
 */
const written = ['reply', 'cooperate', 'modify']

const kinds = {
  all: { id: 'all', name: '全部' },
  reply: { id: 'reply', name: '工单回复', holds: ({ type }: CrmEvent) => type === 'reply' },
  cooperate: { id: 'cooperate', name: '内部协作', holds: ({ type }: CrmEvent) => type === 'cooperate' },
  handle: { id: 'handle', name: '操作记录', holds: ({ type }: CrmEvent) => !written.includes(type) },
  modify: { id: 'modify', name: '修改记录', holds: ({ type }: CrmEvent) => type === 'modify' },
}

interface TicketJourneyConfig {
  id: string
  request: () => Promise<HttpReply<TicketHistory>>
  /** What it can be narrowed to. */
  offers: (keyof typeof kinds)[]
  isSubTicket?: boolean
}

/** The tab that shows it; an answer to an entry is written on a screen of its own. */
export function useTicketJourney({ id, request, offers, isSubTicket }: TicketJourneyConfig) {
  // Shared by the request, the getters and `answer`. Being shallow, it notifies only when the
  // whole object is replaced, not when a list inside it is changed.
  const history = shallowRef<TicketHistory>({})

  const journey = useWholeJourney(
    async () => {
      const { data: body } = await request()
      // A reply with another code leaves the previous replies and files in place, while a success
      // without data empties them.
      if (body.code === 200) history.value = body.data ?? {}
      // The journey works on events alone, so the body keeps its code but its data is narrowed to
      // the event list.
      return { ...body, data: body.data?.ticketEventList ?? [] }
    },
    offers.map(name => kinds[name]),
  )

  const tab: DetailTab = {
    id: 'allDynamic',
    name: '全部旅程',
    journey,
    settings: {
      modifyObject: 'ticket',
      isSubTicket,
      // A getter, because the history is still empty when the tab is built: a plain value would
      // hold that first empty list for good.
      get replyList() {
        return history.value.ticketReplyList ?? []
      },
      get fileList() {
        return history.value.uploadFileList ?? []
      },
    },
    answer(quoted) {
      const reply = quoted as TicketReplyVo | undefined
      // The reply does not say whether it was internal; the event that it belongs to does. A reply
      // whose event is not found counts as not internal.
      const entry = history.value.ticketEventList?.find(({ id }) => id === reply?.ticketEventId)
      keepQuote(reply && { ...reply, isInternal: entry?.type === 'cooperate' }, id)
      // The name of the parameter tells the two sorts of ticket apart: id '7' goes as `sid=7` for
      // a sub-ticket and as `tid=7` otherwise.
      navigateTo('/tallwick/pages/ticketDetail/addReply', { [isSubTicket ? 'sid' : 'tid']: id })
    },
  }
  return { journey, tab }
}
