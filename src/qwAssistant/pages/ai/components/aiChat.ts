/** A conversation with the company's AI, about the chat that is open in WeCom. */
import { computed, shallowRef } from 'vue'
import { wecomApi } from '@/api/wecom'
import type { PageResult } from '@/common/reply'
import { onReturn } from '@/mixins/server/loaded'
import { useWecom, type WecomChat } from '@/mixins/wecom/wecom'
import { repeatWhileShown } from '@/mixins/screens/repeatWhileShown'
import { orNothing } from '@/util/requests'
import { showMessage } from '@/util/toasts'

/** As the server keeps it; an answer may come in pieces. */
interface HistoryRecord {
  /** 1: the AI's; 2: the user's. */
  type?: number
  role?: string
  content?: string | string[]
}

export interface ChatItem {
  key: number
  isAnswer: boolean
  /** Nothing while the answer is on its way. */
  text?: string
}

export interface OpenQuestion {
  id: string
  content?: { content?: string } | null
}

const SIZE = 20
const LOOK_AGAIN = 2000
const ID_LENGTH = 17
const CHARACTERS = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ'

/** Without a chat each question is a conversation of its own. */
const getUUID = (): string =>
  Array.from(
    crypto.getRandomValues(new Uint32Array(ID_LENGTH)),
    number => CHARACTERS[number % CHARACTERS.length],
  ).join('')

const textOf = (content: HistoryRecord['content']): string => [content ?? ''].flat().filter(Boolean).join('')

export function useAiChat() {
  const chat = shallowRef<WecomChat>()
  const items = shallowRef<ChatItem[]>([])
  const input = shallowRef('')
  const openQuestions = shallowRef<OpenQuestion[]>([])
  /** Whether the user has seen that somebody waits. */
  const isPanelOpen = shallowRef(false)
  const isWaiting = computed(() => items.value.some(({ text }) => text === undefined))

  let lastKey = 0
  const itemOf = (isAnswer: boolean, text?: string): ChatItem => ({ key: ++lastKey, isAnswer, text })

  let historyPage = 1
  let historyState: 'idle' | 'loading' | 'finished' = 'idle'

  /** Earlier talk goes before what stands. True when some has come. */
  async function loadMoreHistory(): Promise<boolean> {
    if (historyState !== 'idle' || !chat.value) return false
    historyState = 'loading'
    const page = { current: historyPage, size: SIZE }
    const sessionId = chat.value.id
    const reply = await orNothing(wecomApi.aiLoadHistory<PageResult<HistoryRecord>>({ sessionId }, page))
    const data = reply?.data
    historyState = 'idle'
    if (!data) return false
    const { records = [], total = 0 } = data
    const earlier = records
      .map(({ type, role, content }) => itemOf(type === 1 || role === 'assistant', textOf(content)))
      .reverse()
    items.value = [...earlier, ...items.value]
    // the server does not always count them
    const isAll = total > 0 && historyPage * SIZE >= total
    if (earlier.length < SIZE || isAll) historyState = 'finished'
    historyPage++
    return earlier.length > 0
  }

  async function getProblem(): Promise<void> {
    if (chat.value?.kind !== 'single') return
    const externalUserId = chat.value.id
    const reply = await orNothing(wecomApi.corpMessageDetailNotReplyList<OpenQuestion[]>({ externalUserId }))
    if (reply?.code === 200) openQuestions.value = reply.data ?? []
  }

  function begin(): void {
    void getProblem().then(() => (isPanelOpen.value = openQuestions.value.length > 0))
    void loadMoreHistory()
  }
  const client = useWecom(async ready => {
    chat.value = await ready.chat()
    begin()
  })
  // nothing of it has come yet
  onReturn(() => historyPage === 1 && !items.value.length && begin())
  repeatWhileShown(LOOK_AGAIN, getProblem)

  async function search(): Promise<void> {
    const message = input.value
    if (isWaiting.value) return showMessage('请等机器人回复后再发送哦~')
    if (!message) return
    const question = itemOf(false, message)
    const answer = itemOf(true)
    items.value = [...items.value, question, answer]
    input.value = ''
    const reply = await orNothing(
      wecomApi.aiChatStream<{ answer?: string }>({ message, sessionId: chat.value?.id || getUUID() }),
    )
    const text = textOf(reply?.data?.answer)
    items.value = items.value.map(item => (item === answer ? { ...item, text } : item))
    // there for another try
    if (!reply?.data) input.value ||= message
  }

  function sendMessage({ content }: OpenQuestion): void {
    if (isWaiting.value) return showMessage('请等机器人回复后再发送哦~')
    input.value = content?.content ?? ''
    void search()
    void getProblem()
  }

  return {
    client,
    items,
    input,
    openQuestions,
    isPanelOpen,
    loadMoreHistory,
    search,
    sendMessage,
  }
}
