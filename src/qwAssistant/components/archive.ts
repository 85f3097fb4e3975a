/** What both archives, of WeCom and of the work phones, have in common. */
import type { PageParams } from '@/mixins/lists/pagedList'
import { getMessageLog } from '@/util/chatLog'
import type { ChatMessage, ChatPerson } from '@/util/chatMessage'

export interface ArchiveQuery {
  page: PageParams
  filter: {
    q: string
    startTime: string
    endTime: string
    isOrderByAsc: boolean
    msgTypeList: readonly string[]
    time: string[]
  }
}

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
