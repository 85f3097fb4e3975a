/** What was written about a plan: its results, the words of its visit, and the comments among what was done. */
import { computed } from 'vue'
import { scheduleApi } from '@/api/schedule'
import { bySuccess } from '@/common/reply'
import { useHeldBack } from '@/mixins/server/heldBack'
import { loadable, retryOnReturn } from '@/mixins/server/loaded'
import type { CrmEvent } from '@/util/journey/event'
import { planReplies, type Reply } from '@/util/replies'
import { listToTree } from '@/util/tree'
import type { PlanResult } from '../results'

interface TalkEntry {
  id: string
  /** What it answers. */
  replyId?: string | number | null
  userId?: string
  userName?: string
  /** Rich text. */
  content?: string
  createTime?: string
  /** What was done; nothing for a comment. */
  eventType?: string | null
}

const SIGN_IN = 2
const SIGN_OUT = 3

const toEvent = ({ userId, userName, eventType, ...entry }: TalkEntry) => ({
  ...entry,
  eventType: eventType || 'reply',
  type: 'schedule',
  objectType: 'schedule',
  creatorUser: { id: userId, name: userName },
})

export function usePlanTalk(scheduleId: string) {
  const options = { keeps: true, succeeded: bySuccess }
  const results = loadable(() => scheduleApi.getscheduleListResult<PlanResult[]>({ scheduleId }), options)
  const talk = loadable(() => scheduleApi.scheduleReplyList<TalkEntry[]>({ id: scheduleId }), options)

  /** The results stand above the events, and would push them away. */
  const isHeldBack = useHeldBack(() => results.state === 'loading')
  const missing = computed(() => [results, talk].find(({ state }) => state !== 'ready'))
  retryOnReturn(() => results)
  retryOnReturn(() => talk)

  const ofVisit = (type: number) =>
    (results.data ?? []).filter(result => result.type === type).at(-1)?.content
  const written = computed(() =>
    (results.data ?? []).filter(({ type }) => type !== SIGN_IN && type !== SIGN_OUT),
  )

  return {
    loadTalk: talk.load,
    load(): void {
      void results.load()
      void talk.load()
    },
    /** What is on its way, or has failed. */
    missing,
    /** For whoever changes it. */
    resultNow: async (id: string) => (await results.now())?.find(result => result.id === id),
    results: computed(() =>
      planReplies(
        written.value.map(({ creator, creatName, ...result }) => ({
          ...result,
          creatorUser: { id: creator, name: creatName },
        })),
      ),
    ),
    signIn: computed(() => ofVisit(SIGN_IN)),
    signOut: computed(() => ofVisit(SIGN_OUT)),
    /** Answers stand below what they answer. */
    events: computed((): CrmEvent[] => {
      if (isHeldBack.value) return []
      return listToTree('id', 'replyId', (talk.data ?? []).map(toEvent)) as CrmEvent[]
    }),
  }
}

/** A comment that is to be answered. */
export type Quotable = Pick<CrmEvent, 'id' | 'content' | 'creatorUser'>

export const quoteOf = ({ id, content, creatorUser }: Quotable): Reply => ({
  id,
  author: { ...creatorUser },
  content: String(content ?? ''),
  files: [],
})
