/** A task of the company's plan: a text with attachments, to be sent into one chat. */
import { wecomApi } from '@/api/wecom'
import type { WecomClient, WecomMessage } from '@/mixins/wecom/wecom'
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

/** Sends all of it in its order, and reports the task as sent only when everything has reached the chat. */
export async function sendTask({ id, sopDate }: SopTask, client: WecomClient): Promise<void> {
  const attachments = await Promise.all((sopDate?.fileList ?? []).map(messageOf))
  const messages: WecomMessage[] = [
    { msgtype: 'text', text: { content: sopDate?.content ?? '' } },
    ...attachments.filter(message => message !== undefined),
  ]
  for (const message of messages) if (!(await client.send(message))) throw new Error('消息未发送成功，请重试')
  await wecomApi.corpSopDateSendByDetailDateld({ id })
}
