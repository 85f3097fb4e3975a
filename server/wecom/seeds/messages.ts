/** What is said in archived chats: small talk, and in between every kind of message that there is. */
import dayjs from 'dayjs'
import { sampleFiles } from '../../files/seeds.ts'

interface Body {
  msgType: string
  content?: object
  uploadFileList?: object[]
  isTrans?: number
  sendType?: number
  /** Sent by the customer. */
  isLeft?: boolean
}

const [plan, quotation, , , call, film] = sampleFiles as Required<(typeof sampleFiles)[number]>[]
const picture = { ...plan!, fileType: 'image/png' }
const video = { ...film!, fileType: 'video/mp4' }

/** A colleague and a customer by turns. */
const talk = [
  '早上好，样机的图纸看过了吗？',
  '看过了，输送线的高度还要再低五厘米',
  '好的，我让设计改一版，下午发您',
  '交期能不能提前一周？车间月底要停线',
  '我跟生产确认一下，尽量往前排',
  '麻烦了，另外报价里的运费是含的吧？',
  '含的，送到贵司车间，卸车也由我们负责',
  '那就没问题了，合同发过来我走流程',
]

const record = JSON.stringify({
  recordinfo: {
    title: '现场沟通的聊天记录',
    datalist: {
      dataitem: [
        { sourcename: '何师傅', send_time: 1766300000, datatype: '1', datadesc: '气源接口在设备左侧' },
        { sourcename: '何师傅', send_time: 1766300060, datatype: '2' },
        { sourcename: '陈志远', send_time: 1766300120, datatype: '1', datadesc: '收到，按这个位置出图' },
        {
          sourcename: '何师傅',
          send_time: 1766300180,
          datatype: '17',
          datadesc: '安装要求',
          recordxml: {
            recordinfo: {
              title: '安装要求',
              datalist: {
                dataitem: {
                  sourcename: '电工班',
                  send_time: 1766200000,
                  datatype: '1',
                  datadesc: '电柜前留一米',
                },
              },
            },
          },
        },
        { sourcename: '陈志远', send_time: 1766300240, datatype: '1', datadesc: '明白' },
      ],
    },
  },
})

const place = {
  title: '青屿自动化',
  address: '杭州市滨江区江陵路 88 号',
  latitude: 30.2105,
  longitude: 120.2075,
  zoom: 14,
}
const article = {
  title: '一条装箱线怎么选型',
  url: 'https://example.com/guide',
  des: '产量、箱型和场地，三步算清楚',
}

/** By WeCom's names. */
const wecomKinds: Body[] = [
  { msgType: 'text', content: { content: 'https://example.com/catalogue', isHref: true } },
  { msgType: 'image', content: {}, uploadFileList: [picture], isLeft: true },
  { msgType: 'emotion', content: {}, uploadFileList: [picture], isLeft: true },
  { msgType: 'voice', content: { play_length: '12"' }, uploadFileList: [call!], isLeft: true },
  { msgType: 'video', content: { filesize: 2_097_152, fileext: 'mp4' }, uploadFileList: [video] },
  { msgType: 'file', content: { filesize: 2_000_000, fileext: 'pdf' }, uploadFileList: [quotation!] },
  {
    msgType: 'mixed',
    content: {
      item: [
        { type: 'text', content: JSON.stringify({ content: '改动的地方标出来了：' }) },
        { type: 'image', content: JSON.stringify({ fileId: picture.id }) },
      ],
    },
    uploadFileList: [picture],
  },
  {
    msgType: 'card',
    content: { corpname: '青屿自动化', user: { name: '陈志远' }, friends: { avatar: 'avatar/card.svg' } },
  },
  { msgType: 'link', content: { title: '装箱机现场视频', link_url: 'https://example.com/video' } },
  { msgType: 'location', content: place },
  { msgType: 'weapp', content: { type: '36', title: '报修助手', des: '提交设备报修' } },
  { msgType: 'voiptext', content: { callduration: 3725, invitetype: 1 } },
  { msgType: 'chatrecord', content: { item: [] } },
  { msgType: 'revoke', content: { content: '价格再让五个点' }, isLeft: true },
  { msgType: '268445458' },
]

/** By WeChat's numbers. */
const phoneKinds: Body[] = [
  { msgType: '1', content: { content: 'https://example.com/catalogue', isHref: true } },
  {
    msgType: '3',
    content: { uploadFileId: picture.id, originalUploadFileId: picture.id },
    uploadFileList: [picture],
    isLeft: true,
  },
  { msgType: '3', content: { uploadFileId: '' }, isLeft: true },
  { msgType: '34', content: { playLength: '12"' }, uploadFileList: [call!], isTrans: 0, isLeft: true },
  { msgType: '43', content: { coverUploadFileId: picture.id }, uploadFileList: [video, picture] },
  { msgType: '43', content: { filesize: 2_097_152, fileext: 'mp4' }, uploadFileList: [video], isLeft: true },
  { msgType: '47', content: { uploadFileId: picture.id }, isLeft: true },
  { msgType: '49', content: { ...article, type: '5', sourcedisplayname: '青屿装备' } },
  { msgType: '49', content: { type: '19', recorditemJson: record } },
  { msgType: '49', content: { ...article, type: '3' } },
  {
    msgType: '50',
    content: {
      isCallConnect: 1,
      callDuration: '00:12',
      callDurationSeconds: 12,
      callType: 1,
      uploadFileIds: [call!.id],
    },
    isTrans: 0,
  },
  { msgType: '50', content: { isCallConnect: 0, callType: 2 } },
  { msgType: '64', content: { content: '语音通话已经结束' } },
  {
    msgType: '10000',
    content: { content: '你领取了对方的<_wc_custom_link_ color="#FD9931">红包</_wc_custom_link_>' },
  },
  { msgType: '10002', content: { contentTemplate: '对方邀请你加入了群聊' } },
  { msgType: '268445456', content: { content: '以上是打招呼的内容' } },
  { msgType: '570425393', content: { content: '对方修改了群名' } },
  {
    msgType: '318767153',
    content: { title: '收款到账通知', digest: '金额：￥1,200.00\n备注：样件费' },
  },
  { msgType: '419430449', content: { payerUsername: '陈志远', amount: '1200.00' }, sendType: 1 },
  { msgType: '419430449', content: { amount: '1200.00' }, sendType: 4 },
  { msgType: '436207665', content: { sendertitle: '恭喜发财，大吉大利' } },
  {
    msgType: '754974769',
    content: { url: 'https://example.com/channel', coverUrl: 'avatar/channel.svg', nickname: '青屿装备' },
  },
  { msgType: '754974769', content: {} },
  {
    msgType: '1040187441',
    content: { url: 'https://example.com/song', mvSingerName: '夜班', title: '流水线乐队' },
  },
  {
    msgType: '1090519089',
    content: { filename: quotation!.fileName, filesize: 500, fileext: 'pdf' },
    uploadFileList: [quotation!],
  },
  { msgType: '16777265', content: { title: '装箱机现场视频', link_url: 'https://example.com/video' } },
]

export interface Speaker {
  id: string
  name: string
  avatar?: string
}

export interface ArchivedMessage extends Body {
  id: string
  fromId: string
  fromName: string
  fromAvatar?: string
  sendTime: string
}

const LENGTH = 95
/** Between two messages of a kind of their own. */
const STEP = 3

/** Those who take part in a chat, on both sides. */
export interface Speakers {
  colleagues: readonly Speaker[]
  customers: readonly Speaker[]
}

/** Oldest first. */
export function writeArchive(
  newId: () => string,
  book: 'corp' | 'wx',
  { colleagues, customers }: Speakers,
): ArchivedMessage[] {
  const kinds = book === 'corp' ? wecomKinds : phoneKinds
  const textType = book === 'corp' ? 'text' : '1'
  let said = 0
  return Array.from({ length: LENGTH }, (_, index) => {
    // the newest messages are those that are seen first
    const special = index % STEP === 1 ? kinds[Math.floor((LENGTH - index) / STEP)] : undefined
    const isLeft = special ? special.isLeft : said % 2 === 1
    const body = special ?? { msgType: textType, content: { content: talk[said++ % talk.length] } }
    const side = isLeft ? customers : colleagues
    const { id, name, avatar } = side[index % side.length]!
    return {
      // whoever shows a message may change it
      ...structuredClone(body),
      id: newId(),
      fromId: id,
      fromName: name,
      fromAvatar: avatar,
      sendTime: dayjs()
        .subtract((LENGTH - index) * 3, 'hour')
        .format('YYYY-MM-DD HH:mm:ss'),
    }
  })
}
