/** Where replies go, and what is sent of them, by the kind of record that is answered. */
import { crmApi } from '@/api/crm'
import { scheduleApi } from '@/api/schedule'
import { systemApi } from '@/api/system'
import type { Reply as ServerReply } from '@/common/reply'

/** What was written. */
export interface WrittenReply {
  /** Rich text. */
  content: string
  /** Colleagues who are named in it. */
  assistUserId: string[]
  uploadFileList: { id: string; type: '' }[]
  /** The reply that it answers. */
  quoteId?: string
}

type Form = (id: string, reply: WrittenReply) => object

const approvalForm: Form = (objectId, { content, uploadFileList, assistUserId, quoteId }) => ({
  objectType: '',
  objectId,
  eventPartnerUserId: assistUserId,
  follow: { content, quoteFollowId: quoteId, uploadFileList },
})

export const ticketReplyForm: Form = (ticketId, { quoteId, ...reply }) => ({
  ticketId,
  ...reply,
  quoteReplyId: quoteId,
})

const scheduleForm: Form = (scheduleId, { quoteId, ...reply }) => ({ scheduleId, ...reply, replyId: quoteId })

interface ReplyKind {
  form: Form
  send: (form: object) => Promise<ServerReply>
  /** Inside a review the reply goes elsewhere. */
  review?: ReplyKind['send']
}

export type ReplyType = 'approval' | 'ticket' | 'subTicket' | 'schedule'

export const replyKinds: Record<ReplyType, ReplyKind> = {
  approval: { form: approvalForm, send: crmApi.replyApproval, review: systemApi.replyReviewApproval },
  ticket: { form: ticketReplyForm, send: systemApi.replyTicket, review: systemApi.replyReviewTicket },
  subTicket: { form: ticketReplyForm, send: systemApi.replySubTicket },
  schedule: { form: scheduleForm, send: scheduleApi.scheduleUpdateReply },
}
