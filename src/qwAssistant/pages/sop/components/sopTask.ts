/** A task of the company's plan: a text with attachments, to be sent into one chat. */
import { wecomApi } from '@/api/wecom'
import { hasWorked } from '@/common/reply'
import { Unsent } from '@/mixins/wecom/sending'
import type { WecomClient, WecomMessage } from '@/mixins/wecom/wecom'
import { tabStorage } from '@/shell/storage'
import { mediaOf } from '../../database/components/materials'

interface Attachment {
  id: string
  type: 'text' | 'video' | 'image' | 'file' | 'link' | 'applet' | (string & {})
  title?: string
  content?: string
  fileId?: string
  url?: string
  description?: string
  appid?: string
}

export interface SopTask {
  id: string
  sopDate?: { content?: string; fileList?: Attachment[] | null } | null
}

/** Another customer, or group, with messages that wait. */
export interface SopWaiting {
  id: string
  name?: string
  avatar?: string
  externalUserId?: string
  chatId?: string
  sopNotSendMsgNum?: number
}

export interface SopPending {
  detailList?: SopTask[] | null
  elseDetailList?: SopWaiting[] | null
}

async function messageOf(attachment: Attachment): Promise<WecomMessage | undefined> {
  const { type, title = '', content = '', fileId, url = '', description: desc = '', appid = '' } = attachment
  switch (type) {
    case 'text':
      return { msgtype: 'text', text: { content } }
    case 'video':
      return { msgtype: 'video', video: { mediaid: await mediaOf(type, fileId) } }
    case 'image':
      return { msgtype: 'image', image: { mediaid: await mediaOf(type, fileId) } }
    case 'file':
      return { msgtype: 'file', file: { mediaid: await mediaOf(type, fileId) } }
    case 'link':
      return { msgtype: 'news', news: { link: url, title, desc, imgUrl: '' } }
    case 'applet':
      return { msgtype: 'miniprogram', miniprogram: { appid, title, imgUrl: '', page: url } }
  }
}

/** How many messages of a task have reached the chat: the page may be loaded anew before the next try. */
const reachedKey = (id: string) => `sop_reached_${id}`

/**
 * Sends all of it in its order, and reports the task as sent only when everything has reached the chat. After a
 * failure another try goes on from there: the customer gets nothing twice.
 */
export async function sendTask(task: SopTask, client: WecomClient): Promise<void> {
  const { id, sopDate } = task
  const attachments = await Promise.all((sopDate?.fileList ?? []).map(messageOf))
  const messages: WecomMessage[] = [
    { msgtype: 'text', text: { content: sopDate?.content ?? '' } },
    ...attachments.filter(message => message !== undefined),
  ]
  const start = tabStorage.get<number>(reachedKey(id)) ?? 0
  for (const [index, message] of messages.slice(start).entries()) {
    if (!(await client.send(message))) throw new Unsent('消息未发送成功，请重试')
    tabStorage.set(reachedKey(id), start + index + 1)
  }
  const reply = await wecomApi.corpSopDateSendByDetailDateld({ id })
  if (!hasWorked(reply)) throw new Unsent(reply.msg || '发送状态未更新，请重试')
  tabStorage.remove(reachedKey(id))
}
