/** What both archives, of WeCom and of the work phones, have in common. */
import type { PageParams } from '@/mixins/lists/pagedList'
import type { Query } from '@/shell/address'
import { getMessageLog } from '@/util/chatLog'
import type { ChatMessage, ChatPerson } from '@/util/chatMessage'
import { dayOf } from '@/util/month'

/** Messages on a page. */
export const ARCHIVE_SIZE = 30

/** Some words, the first and the last day, the kinds of message. */
export const archiveFilter = (
  q: string,
  [start, end]: readonly string[],
  msgTypeList: readonly string[],
) => ({
  q,
  startTime: start ? `${start} 00:00:00` : '',
  endTime: end ? `${end} 23:59:59` : '',
  isOrderByAsc: false,
  msgTypeList,
  time: [],
})

export interface ArchiveQuery {
  page: PageParams
  filter: ReturnType<typeof archiveFilter>
}

/** Whoever comes from an event reads on from its day. */
export const firstDays = ({ time }: Query): string[] => (time ? [dayOf(time)] : [])

/** Ids that are a customer's own, and not those of a colleague's friendship with them. */
export const isCustomerId = (typeId?: string): boolean => typeId === 'friend' || typeId === 'customerFriend'

/** Asked for once and, where it did not come, again the next time that it is needed. */
export function keptAnswer<Answer>(
  ask: () => Promise<Answer | undefined>,
): () => Promise<Answer | undefined> {
  let asked: Promise<Answer | undefined> | undefined
  return () =>
    (asked ??= ask().then(answer => {
      if (answer === undefined) asked = undefined
      return answer
    }))
}

/** A message on its side, and ready to be shown. */
export const placed = (message: ChatMessage, isLeft: boolean, sender?: ChatPerson): ChatMessage =>
  getMessageLog({ ...message, position: isLeft ? 'left' : 'right', userData: sender })
