/** Takes the place of the WeCom client while the app runs with its sample server: shows what would be sent. */
import { toast } from '@/shell/feedback'
import { phone } from '@/shell/phone'
import { storage } from '@/shell/storage'
import type { WecomChat, WecomClient, WecomMessage } from './wecom'

const contents = (message: WecomMessage): string => {
  if (message.msgtype === 'text') return message.text.content
  if (message.msgtype === 'news') return `[图文] ${message.news.title}`
  if (message.msgtype === 'miniprogram') return `[小程序] ${message.miniprogram.title}`
  return { video: '[视频]', image: '[图片]', file: '[文件]' }[message.msgtype]
}

/** The sample company's first friend; another chat can be stored here. */
const CHAT = 'sampleWecomChat'
const firstFriend: WecomChat = { kind: 'single', id: 'wmSample001' }

export const standIn: WecomClient = {
  agent: { corpid: 'wwSample', agentid: '1000002' },
  chat: async () => storage.get<WecomChat>(CHAT) ?? firstFriend,
  async send(message) {
    toast(`已发到企微会话：${contents(message)}`)
    return true
  },
  async openChat(chat) {
    storage.set(CHAT, chat)
    toast('已打开企微会话')
  },
  position: () => phone.getPosition(5000),
}
