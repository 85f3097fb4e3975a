/** What becomes of push messages: a notification of the app's own while it runs, and a way to the record. */
import type { NoticePayload } from '@/mixins/screens/notifyJump'
import { phone, type PushMessage } from '@/shell/phone'
import { storage } from '@/shell/storage'
import { useRootStore } from '@/store/root'
import { JSONparse } from '@/util/data'
import { orNothing } from '@/util/requests'
import { delHtmlTag } from '@/util/richText'

/** Gives the app time to come to the foreground. */
const JUMP_DELAY = 200

interface PushPayload extends NoticePayload {
  title?: string
  content?: string
  payload?: unknown
}

function readPayload({ payload }: PushMessage): PushPayload {
  const value = JSONparse(payload)
  return typeof value === 'object' && value !== null ? value : {}
}

/** The ways to all kinds of records are long: the start does without them. */
async function jump(notice?: NoticePayload): Promise<void> {
  const ways = await orNothing(import('@/mixins/screens/notifyJump'))
  if (ways) ways.notifyJump(notice)
  else wait(notice)
}

/** Until the next tab opens. */
const wait = (notice?: NoticePayload) => storage.set('notifyData', notice)

/** A push of the server carries the notice itself, a notification of our own has it in `data`. */
function openNotice(message: PushMessage): void {
  const payload = readPayload(message)
  const notice = payload.type ? payload : JSONparse<NoticePayload | undefined>(payload.data)
  if (useRootStore().initState) setTimeout(jump, JUMP_DELAY, notice)
  else wait(notice)
}

function showNotification(message: PushMessage): void {
  const isPlain = message.type === 'receive'
  if (phone.system !== 'android' && !isPlain) return
  const payload = readPayload(message)
  const { title = '', content } = isPlain ? message : payload
  const text = delHtmlTag(content)
  const data = isPlain ? payload : payload.payload
  phone.notify({ title, content: text, payload: JSON.stringify({ title, content: text, data }) })
}

/** Called before the first screen opens, so that the tap that started the app is heard. */
export function listenToPush(): void {
  phone.onPushClick(openNotice)
  phone.onPushReceive(showNotification)
}
