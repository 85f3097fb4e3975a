/** An archived message of a chat, as it is drawn. */
import type { ArchivedItem, ArchivedMessage } from './chatLog'
import { countDown } from './time'

export interface ChatFile {
  id: string
  fileName?: string
  /** Names the medium: `image/png`. */
  fileType?: string
}

export interface ChatPerson {
  id?: string
  name?: string
  /** Stored path of the picture. */
  avatar?: string | null
  /** The picture itself, as base64 text of a PNG. */
  avatarText?: string | null
}

/** Which of these there are depends on the kind of the message. */
export interface ChatContent {
  content?: string
  isHref?: boolean
  contentTemplate?: string
  title?: string
  digest?: string
  item?: ArchivedItem[]

  filename?: string
  filesize?: number | string
  fileext?: string
  uploadFileId?: string
  coverUploadFileId?: string
  originalUploadFileId?: string

  /** Of an app's message. */
  type?: string
  url?: string
  des?: string
  sourcedisplayname?: string
  recorditemJson?: unknown
  link_url?: string
  image_url?: string
  coverUrl?: string
  nickname?: string
  mvSingerName?: string

  payerUsername?: string
  receiverUsername?: string
  amount?: number | string
  sendertitle?: string

  isCallConnect?: number
  callDuration?: string
  callDurationSeconds?: number
  /** 1: by voice, 2: by video. */
  callType?: number
  uploadFileIds?: string[]
  fileId?: string
  callduration?: number
  invitetype?: number
  play_length?: string | number
  playLength?: string | number
  transResult?: string

  corpname?: string
  user?: { name?: string }
  friends?: { avatar?: string }

  address?: string
  latitude?: number | string
  longitude?: number | string
  zoom?: number
}

export interface ChatMessage extends ArchivedMessage {
  id: string
  content?: ChatContent
  /** "left": said by the other side. */
  position?: string
  /** Who said it, where the screen knows. */
  userData?: ChatPerson
  /** 0: a colleague said it. */
  formType?: number
  fromId?: string
  fromName?: string
  fromAvatar?: string
  fromAvatarText?: string
  sendTime?: string
  /** Of a transfer. 1: sent, 3: received, 4: returned. */
  sendType?: number
  /** How far a recording is on its way to text. */
  isTrans?: number
  uploadFileList?: ChatFile[]
  crmEventVoList?: { objectType?: string; objectName?: string }[]
}

/** What stands for a friend, as a picture's path or as the picture itself. */
export const faceOf = ({ avatar, avatarText }: ChatPerson = {}): string =>
  avatar || (avatarText ? `data:image/png;base64,${avatarText}` : '')

/** Hours are told only where there are any. */
export const callLength = (seconds = 0): string => countDown(seconds).replace(/^00:/, '')

const CUSTOM_LINK = /_wc_custom_link_/g
const PACKET_ICON = '<img src="SystemMessages_HongbaoIcon.png"/>'

/** A line of the chat app itself, without the marks that only the app can draw. */
export const plainLine = (line = ''): string => line.replaceAll(PACKET_ICON, '').replace(CUSTOM_LINK, 'span')

/** The contact whom a call was with. */
export const contactOf = ({ crmEventVoList = [] }: ChatMessage): string =>
  (
    crmEventVoList.find(({ objectType }) => objectType === 'contacts') ??
    crmEventVoList.find(({ objectName }) => objectName)
  )?.objectName ?? ''

const TRANSFERRED = 1
const RECEIVED = 3

/** What is told of money that was sent. */
export function transferLines({ sendType, content = {} }: ChatMessage): [title: string, state: string] {
  const { payerUsername, receiverUsername, amount = '' } = content
  const name = payerUsername || receiverUsername
  const isSent = sendType === TRANSFERRED
  const done = sendType === RECEIVED ? '已收款' : '已退回'
  if (!name) return [`￥${amount}`, isSent ? '请收款' : done]
  return [`${isSent ? '向' : '来自'}${name}转账￥${amount}`, isSent ? '你发起了一笔转账' : done]
}
