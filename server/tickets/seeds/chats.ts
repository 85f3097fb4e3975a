/** Archived chats in which a word was said that the company listens for. */
import dayjs from 'dayjs'
import type { Company } from '../../company.ts'
import { sampleFiles } from '../../files/seeds.ts'
import type { Friend } from '../../wecom/seeds/friends.ts'

/** What the friend says, and what the salesperson answers. */
const talk = [
  ['早上好，昨天到的货已经卸车了', '好的，麻烦先核对一下箱数'],
  ['箱数对的，一共十二箱', '收到，安装工程师明天上午到'],
  ['现场电源已经接好', '气源压力请保证在 0.6 兆帕以上'],
  ['调试大概要几天？', '正常两天，第三天培训操作工'],
  ['培训需要准备什么？', '准备一间会议室和一台投影就行'],
  ['好的，我来安排', '辛苦了，有问题随时联系我'],
]

/** The word, and the sentence in which it was said. */
export const hits = [
  {
    word: '投诉',
    text: '这个问题再不解决我们只能投诉了',
    template: '设备报修',
    title: '客户反映设备问题未解决',
  },
  { word: '退货', text: '这批备件尺寸不对，我们要求退货', template: '备件更换', title: '备件尺寸不符' },
  { word: '停产', text: '再拖下去整条线都要停产', template: '设备报修', title: '产线面临停产' },
]

/** How many messages there are, and which of them has the word. */
export const CHAT_LENGTH = 60
export const HIT = 25

const fileMessage = (msgType: 'image' | 'file', file: (typeof sampleFiles)[number]) => ({
  msgType,
  content: { filename: file.fileName, filesize: 48_230, fileext: file.fileName.split('.').pop() },
  uploadFileList: [file],
})

export function writeChat({ newId, users }: Company, { friends, userIdList }: Friend, text: string) {
  const seller = users.find(({ id }) => id === userIdList[0])!
  return Array.from({ length: CHAT_LENGTH }, (_, index) => {
    const isFriend = index % 2 === 0 || index === HIT
    const line = talk[Math.floor(index / 2) % talk.length]![index % 2]!
    const body =
      index === HIT - 3
        ? fileMessage('image', sampleFiles[0]!)
        : index === HIT + 4
          ? fileMessage('file', sampleFiles[2]!)
          : { msgType: 'text', content: { content: index === HIT ? text : line }, uploadFileList: [] }
    return {
      id: newId(),
      ...body,
      fromId: isFriend ? friends.id : seller.id,
      fromName: isFriend ? friends.name : seller.name,
      formType: isFriend ? 1 : 0,
      position: isFriend ? 'left' : 'right',
      sendTime: dayjs()
        .subtract((CHAT_LENGTH - index) * 7, 'minute')
        .format('YYYY-MM-DD HH:mm:ss'),
      isSensitiveTrigger: index === HIT ? 1 : 0,
    }
  })
}
