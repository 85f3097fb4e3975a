/** Messages that were taken back, as WeCom's archive tells of them. */
import { h } from 'vue'
import { messageKinds, type MessageKinds } from '@/components/chat/messageKinds'
import RecallLine from './RecallLine.vue'

export const recallKinds: MessageKinds = {
  ...messageKinds,
  268445458: ({ position, userData }) =>
    h(RecallLine, { who: position === 'left' ? (userData?.name ?? '') : '你' }),
  revoke: ({ fromName = '', content }) => h(RecallLine, { who: `${fromName} `, recalled: content?.content }),
}

export const recallLines = ['268445458', 'revoke']
