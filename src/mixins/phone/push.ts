/** What becomes of push messages: a notification of the app's own while it runs, and a way to the record. */
import type { NoticePayload } from '@/mixins/screens/notifyJump'
import { askedOnce, hasExpired, lastUser } from '@/common/session'
import { phone, type PushMessage } from '@/shell/phone'
import { hasHeldScreens } from '@/shell/stack'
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

interface WaitingNotice extends NoticePayload {
  /** For whom it waits. What a link has brought is for whoever signs in next. */
  userId?: string
}

/** Until its user has signed in, and the first screen stands. */
const wait = (notice?: NoticePayload) =>
  storage.set('notifyData', notice && { ...notice, userId: lastUser() })

/** Nothing when that can't be told. */
async function whoIsSignedIn(): Promise<string | undefined> {
  const root = useRootStore()
  if (!root.userInfo.id) await orNothing(root.getPersonal())
  return root.userInfo.id
}

/** Where a user was cut short, a record would open to nobody. */
const canOpen = () => useRootStore().initState && !hasExpired() && !hasHeldScreens()

const openOnce = askedOnce(async (): Promise<void> => {
  const notice = storage.get<WaitingNotice>('notifyData')
  if (!notice?.userId) return notice && jump(notice)
  const present = await whoIsSignedIn()
  if (present === notice.userId) await jump(notice)
  // while nobody can tell, it waits on
  else if (present) storage.remove('notifyData')
})

export async function openWaitingNotice(): Promise<void> {
  if (canOpen()) await openOnce()
}

/** A push of the server carries the notice itself, a notification of our own has it in `data`. */
function openNotice(message: PushMessage): void {
  const payload = readPayload(message)
  const notice = payload.type ? payload : JSONparse<NoticePayload | undefined>(payload.data)
  if (canOpen()) setTimeout(jump, JUMP_DELAY, notice)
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
