/** What is drawn for each kind of message. WeCom names its kinds, WeChat numbers them. */
import { h, type VNode } from 'vue'
import { previewImage } from '@/common/preview'
import RichText from '@/components/common/text/RichText.vue'
import { appConfig } from '@/config/app'
import { lookup, vocabulary } from '@/config/vocabulary'
import { getFilesize, sizeOfKilobytes } from '@/util/chatLog'
import { callLength, plainLine, transferLines, type ChatMessage } from '@/util/chatMessage'
import ChatCall from './ChatCall.vue'
import ChatCard from './ChatCard.vue'
import ChatFile from './ChatFile.vue'
import ChatMixed from './ChatMixed.vue'
import ChatMoney from './ChatMoney.vue'
import ChatNotice from './ChatNotice.vue'
import ChatPerson from './ChatPerson.vue'
import ChatPicture from './ChatPicture.vue'
import ChatPlace from './ChatPlace.vue'
import ChatRecord from './ChatRecord.vue'
import ChatText from './ChatText.vue'
import ChatVoice from './ChatVoice.vue'
import { openStored } from './openStored'

type Kind = (message: ChatMessage) => VNode | undefined
export type MessageKinds = Readonly<Record<string, Kind>>

const unknown: Kind = () => h(ChatText, { text: '暂不支持该类型消息' })

const text: Kind = ({ content }) => h(ChatText, { text: content?.content, isLink: content?.isHref })

const line: Kind = ({ content }) => h(RichText, { class: 'chat-line', html: plainLine(content?.content) })

const file =
  (sizeText: (size?: number | string) => string): Kind =>
  ({ content = {}, uploadFileList = [] }) =>
    h(ChatFile, {
      name: content.filename,
      size: sizeText(content.filesize),
      ending: content.fileext,
      file: uploadFileList[0],
      isKept: true,
    })

/** What of a video was archived: its first picture, the video itself, or neither. */
const video: Kind = ({ content = {}, uploadFileList = [] }) => {
  const [first] = uploadFileList
  const has = (medium: string) => uploadFileList.some(({ fileType }) => fileType?.includes(medium))
  if (has('image'))
    return h(ChatPicture, { file: content.coverUploadFileId, isVideo: true, onOpen: () => openStored(first) })
  if (!has('video')) return undefined
  return h(ChatFile, {
    name: content.filename || first?.fileName,
    size: content.filesize ? getFilesize(content.filesize) : '',
    ending: content.fileext,
    file: first,
  })
}

const RECORD = '19'
const ARTICLE = '5'
const appKinds = vocabulary({ 3: '小程序', 36: '小程序', 5: '公众号', 19: '聊天记录', 24: '聊天记录' })

const app: Kind = ({ content = {} }) => {
  const { type, url, title, des, uploadFileId, sourcedisplayname, recorditemJson } = content
  const foot = lookup(appKinds, type) ?? '小程序'
  if (type === RECORD) return h(ChatRecord, { data: recorditemJson, foot })
  return type === ARTICLE
    ? h(ChatCard, {
        address: url,
        title,
        text: des,
        picture: uploadFileId,
        pictureKind: 'fileImg',
        hasPicture: true,
        foot: sourcedisplayname || foot,
      })
    : h(ChatCard, { address: url, note: title, title: des, foot })
}

const transferGlyphs = vocabulary({ 1: 'hand-over', 3: 'success', 4: 'back' })

const transfer: Kind = message => {
  const [title, state] = transferLines(message)
  return h(ChatMoney, { title, state, foot: '微信转账', glyph: lookup(transferGlyphs, message.sendType) })
}

const voice =
  (canBeRead: boolean): Kind =>
  message =>
    h(ChatVoice, { message, canBeRead })

const firstFile: Kind = ({ uploadFileList }) => h(ChatPicture, { file: uploadFileList?.[0]?.id })

const link: Kind = ({ content = {} }) =>
  h(ChatCard, {
    address: content.link_url,
    title: content.title,
    picture: content.image_url,
    hasPicture: Boolean(content.image_url),
  })

const fullSize = (id: string) =>
  `${appConfig.BASE_API}/system/files/phone/preview/accessoryOrgImg/${encodeURIComponent(id)}`

const phonePicture: Kind = ({ content = {}, uploadFileList }) => {
  const { uploadFileId, originalUploadFileId: original } = content
  return h(ChatPicture, {
    file: uploadFileId && uploadFileList?.[0]?.id,
    onOpen: original ? () => previewImage(0, [fullSize(original)], 'staff') : undefined,
  })
}

export const messageKinds: MessageKinds = {
  '': unknown,

  text,
  image: ({ uploadFileList }) => {
    const file = uploadFileList?.[0]
    return h(ChatPicture, { file: file?.id, onOpen: () => openStored(file) })
  },
  emotion: firstFile,
  voice: voice(false),
  file: file(sizeOfKilobytes),
  video: file(sizeOfKilobytes),
  mixed: ({ content }) => h(ChatMixed, { parts: content?.item }),
  link,
  weapp: app,
  location: ({ content = {} }) => {
    const { title, address, latitude, longitude, zoom } = content
    return h(ChatPlace, { title, address, latitude, longitude, zoom })
  },
  card: ({ content }) =>
    h(ChatPerson, {
      isKnown: Boolean(content),
      company: content?.corpname,
      name: content?.user?.name,
      avatar: content?.friends?.avatar,
    }),
  voiptext: ({ content = {} }) =>
    h(ChatText, {
      text: `通话时长 ${callLength(content.callduration)}`,
      glyph: [1, 2, 3, 4].includes(Number(content.invitetype)) ? 'call' : undefined,
    }),

  1: text,
  3: phonePicture,
  34: voice(true),
  43: video,
  47: ({ content }) => h(ChatPicture, { file: content?.uploadFileId }),
  49: app,
  50: message => h(ChatCall, { message }),
  64: line,
  10000: line,
  10002: message =>
    message.content
      ? h(RichText, { class: 'chat-line', html: message.content.contentTemplate })
      : unknown(message),
  16777265: link,
  268445456: line,
  318767153: message => {
    const { content } = message
    return content ? h(ChatNotice, { title: content.title, text: content.digest }) : unknown(message)
  },
  419430449: transfer,
  436207665: ({ content }) => h(ChatMoney, { title: content?.sendertitle, foot: '微信红包' }),
  570425393: line,
  754974769: ({ content = {} }) =>
    content.url
      ? h(ChatPicture, { address: content.coverUrl, caption: content.nickname })
      : h(ChatText, { text: '当前版本不支持展示该内容，请升级最近版本' }),
  1040187441: ({ content = {} }) =>
    h(ChatCard, {
      address: content.url,
      title: content.mvSingerName,
      text: content.title,
      isMusic: true,
    }),
  1090519089: file(getFilesize),
}

/** Lines of the WeChat app itself, which nobody has said. */
export const ownLines = ['64', '10000', '268445456', '268445458', '570425393']
