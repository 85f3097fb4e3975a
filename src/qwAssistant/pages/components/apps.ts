/** What the apps tab offers: cards of entries, each for those who have its right. */
import type { RecordLook } from '@/config/records'
import type { Address } from '@/config/screens'

export interface AppEntry {
  name: string
  /** Without one it goes with its card. */
  right?: string
  address: Address
  look: RecordLook
  /** Its name does not react to a tap. */
  isNameIdle?: boolean
}

export interface AppCard {
  name: string
  /** Any of them will do. */
  rights: string[]
  entries: AppEntry[]
}

const studies: AppEntry[] = [
  {
    name: 'Corvell网课',
    right: 'study/curriculum',
    address: '/pages/study/curriculum',
    look: { glyph: 'play', colour: '#3d78ff' },
  },
  {
    name: '在线学习',
    right: 'study/studyManage/online',
    address: '/pages/study/onlineStudy/index',
    look: { glyph: 'document', colour: '#15bfa8' },
  },
  {
    name: '学习记录',
    right: 'study/studyManage/record',
    address: '/pages/study/onlineStudy/studyRecord',
    look: { glyph: 'time-fill', colour: '#2fa4f7' },
  },
  {
    name: '在线考试',
    right: 'study/exam/online',
    address: '/pages/study/onlineStudy/online',
    look: { glyph: 'editor', colour: '#ff8f3a' },
  },
  {
    name: '考试记录',
    right: 'study/exam/record',
    address: '/pages/study/onlineStudy/record',
    look: { glyph: 'rows', colour: '#a57af5' },
  },
  {
    name: '阅卷管理',
    right: 'study/exam/reviewPaper',
    address: '/pages/study/onlineStudy/readOverList',
    look: { glyph: 'clipboard', colour: '#f7617b' },
  },
]

export const appCards: AppCard[] = [
  {
    name: '企微助手',
    rights: ['corp/customerGroup'],
    entries: [
      {
        name: '好友',
        right: 'corp/customerGroup/friendsList',
        address: '/qwAssistant/pages/goodFriend/goodFriend',
        look: { glyph: 'contact-card', colour: '#3d78ff' },
      },
      {
        name: '好友群',
        right: 'corp/customerGroup/groupOf',
        address: '/qwAssistant/pages/groupChat/groupChat',
        look: { glyph: 'people', colour: '#15bfa8' },
        isNameIdle: true,
      },
    ],
  },
  {
    name: '工作手机',
    rights: ['phone/production/call', 'phone/production/sms'],
    entries: [
      {
        name: '通话记录',
        right: 'phone/production/call',
        address: '/crm/pages/crmList/call?type=wx',
        look: { glyph: 'call', colour: '#23bd76' },
      },
      {
        name: '短信记录',
        right: 'phone/production/sms',
        address: '/crm/pages/crmList/sms?type=wx',
        look: { glyph: 'message-comments', colour: '#f9ac26' },
      },
      {
        name: '实时位置',
        right: 'phone/orientation/realTimePosition',
        address: '/qwAssistant/pages/orientation/realTimePosition',
        look: { glyph: 'pin', colour: '#f7617b' },
      },
      {
        name: '好友管理',
        right: 'phone/wx/friend',
        address: '/qwAssistant/pages/wx/index',
        look: { glyph: 'person', colour: '#23bd76' },
      },
      {
        name: '好友群',
        right: 'phone/wx/groupOf',
        address: '/qwAssistant/pages/groupChatWx/index',
        look: { glyph: 'people', colour: '#23bd76' },
      },
    ],
  },
  { name: '学习', rights: studies.map(({ right = '' }) => right), entries: studies },
  {
    name: '知识库',
    rights: ['knowledge'],
    entries: [
      {
        name: '知识库',
        address: '/qwAssistant/pages/knowledge/index',
        look: { glyph: 'folder', colour: '#6a78f5' },
      },
    ],
  },
]
