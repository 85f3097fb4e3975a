/** An archived chat around the word that made a ticket of it, read on in both directions. */
import { computed, shallowRef } from 'vue'
import { wecomApi } from '@/api/wecom'
import type { PageResult } from '@/common/reply'
import { getMessageLog } from '@/util/chatLog'
import type { ChatMessage, ChatPerson } from '@/util/chatMessage'
import { latestOnly, orNothing, type LoadState } from '@/util/requests'

interface Hit {
  messageDetailId?: string
  /** Of the page that has it, counted by `COUNTED` messages. */
  indexPage?: number
}

const COUNTED = 10

/** The page of that size on which the word was said. */
export const pageOfHit = (indexPage: number, size: number): number =>
  Math.floor(((indexPage - 1) * COUNTED) / size) + 1

interface Member extends ChatPerson {
  userId?: string
}

export function useChatAround(sensitiveTriggerId: string, groupId: string) {
  const hit = shallowRef<Hit>({})
  const size = shallowRef(COUNTED)
  const messages = shallowRef<ChatMessage[]>([])
  const totalCount = shallowRef(0)
  const totalPages = shallowRef(0)
  const previous = shallowRef(0)
  const next = shallowRef(1)
  const state = shallowRef<LoadState>('loading')

  let members: Member[] = []
  const newSize = latestOnly()
  let isLatest = newSize()

  async function fetchPage(current: number): Promise<ChatMessage[] | undefined> {
    const isWanted = isLatest
    const reply = await orNothing(
      wecomApi.getSensitiveMsg<PageResult<ChatMessage>>({ current, size: size.value, sensitiveTriggerId }),
    )
    const body = reply?.data
    if (!isWanted() || body?.code !== 200) return undefined
    totalPages.value = body.data?.pages ?? 0
    totalCount.value = body.data?.total ?? 0
    return (body.data?.records ?? []).map(message =>
      getMessageLog({ ...message, userData: members.find(({ userId }) => userId === message.fromId) }),
    )
  }

  async function loadNext(): Promise<ChatMessage[]> {
    const isWanted = isLatest
    state.value = 'loading'
    const page = await fetchPage(next.value)
    if (!isWanted()) return []
    state.value = page ? 'ready' : 'failed'
    if (!page) return []
    next.value++
    messages.value = [...messages.value, ...page]
    return page
  }

  async function loadPrevious(): Promise<void> {
    const page = await fetchPage(previous.value)
    if (!page) return
    previous.value--
    messages.value = [...page, ...messages.value]
  }

  /** Begins anew at the word, with so many messages around it. Answers those that are shown first. */
  function restart(around = size.value): Promise<ChatMessage[]> {
    isLatest = newSize()
    size.value = around
    next.value = pageOfHit(hit.value.indexPage ?? 1, around)
    previous.value = next.value - 1
    messages.value = []
    return loadNext()
  }

  /** `prepare` loads what must be known before the first messages come: true when it has. */
  async function open(prepare: () => Promise<boolean>): Promise<ChatMessage[]> {
    state.value = 'loading'
    const found = await orNothing(wecomApi.getSensitiveMsgIndex<Hit>({ sensitiveTriggerId }))
    if (found?.data.code !== 200 || !(await prepare())) {
      state.value = 'failed'
      return []
    }
    hit.value = found.data.data ?? {}
    if (groupId) {
      const listed = await orNothing(
        wecomApi.corpFriendsGroupMemberListByGroupIdHaveIsDeleted<Member[]>(groupId),
      )
      members = listed?.data.data ?? []
    }
    return restart()
  }

  return {
    hit,
    size,
    messages,
    totalCount,
    state,
    hasPrevious: computed(() => previous.value > 0),
    hasMore: computed(() => next.value <= totalPages.value),
    open,
    restart,
    loadNext,
    loadPrevious,
  }
}
