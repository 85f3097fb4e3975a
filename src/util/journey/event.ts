/** What happened to a record, as the server tells it. */
import type { Code } from '@/config/vocabulary'
import { JSONparse } from '../data'
import type { TimeInput } from '../time'

interface Person {
  id?: string
  name?: string
}

export interface CrmEvent {
  id: string
  /** The action: "create", "modify", "follow" … */
  type: string
  /** A finer action, where there is one. */
  eventType?: string | null
  /** The kind of record that it belongs to, or "approval" or "schedule". */
  objectType?: string
  objectId?: string
  objectName?: string
  /** A related record; of a chat the friend. */
  associateId?: string
  associateName?: string
  createTime?: TimeInput
  creatorUser?: Person | null
  /** Stands in where `creatorUser` is missing. */
  creatorName?: string
  creator?: string
  /** The personal account of a chat. */
  wxId?: string
  /** What changed or was said: `changes.ts` reads it. */
  content?: unknown
  /** Of its review; shown unless `isReview` is 0. */
  status?: Code
  isReview?: number | boolean | string | null
  /** The new status of an "update_status". */
  updateStatus?: Code
  /** 1: the user likes it. */
  isLike?: number | null
  likeCount?: number | null
  /** The moment at which it was asked for. */
  askedAt?: number
  followVo?: FollowVo | null
  commentVoList?: EventComment[] | null
  phoneCallVo?: PhoneCallVo | null
  /** The call of a "call_center_follow". */
  callRecordApiVo?: PhoneCallVo | null
  phoneSmsVo?: PhoneSmsVo | null
  scheduleVo?: ScheduleVo | null
  /** Answers to a comment on a schedule. */
  children?: EventComment[] | null
}

/** A comment on an entry, or a result of a plan. */
export interface EventComment {
  id: string
  creatorName?: string
  creatorUser?: Person | null
  /** As results name their writer. */
  creatName?: string
  /** Rich text. */
  content?: string
  createTime?: TimeInput
  uploadFileList?: EventFile[] | null
}

export interface EventFile {
  id?: string
  fileName?: string
  /** Bytes. */
  fileSize?: number | string | null
  /** "quote" or "print", on follow-ups. */
  type?: string | null
}

export interface FollowVo {
  /** Rich text. */
  content?: string
  /** Whom it reached. */
  contactsId?: string
  contactsName?: string
  followTypeId?: string
  followTypeName?: string
  /** The stage of the opportunity or clue. */
  processName?: string
  nextContactTime?: TimeInput
  uploadFileVoList?: EventFile[] | null
}

export interface PhoneCallVo {
  id?: string
  /** 1: the customer called. */
  type?: Code
  caller?: string
  callee?: string
  phoneNumber?: string
  /** The colleague on the phone. */
  userName?: string
  /** Who ran the line, where that was an outside provider. */
  channel?: string | null
  /** Seconds; 0 when nobody answered. */
  duration?: number | null
  /** The recording. */
  fileId?: string | null
  /** How far its transcription is. */
  isTrans?: number | null
  /** The moment at which its entry was asked for. */
  askedAt?: number
  /** 1: there is an AI summary. */
  isAiQuality?: number | null
  /** The records that it was about. */
  crmEventVoList?: { objectType?: string; objectName?: string }[] | null
}

export interface PhoneSmsVo {
  phoneNumber?: string
  /** 1: sent. */
  type?: Code
  smsBody?: string
}

export interface ScheduleVo {
  id?: string
  title?: string
  /** Rich text. */
  content?: string
  uploadFileList?: EventFile[] | null
  resultVoList?: EventComment[] | null
}

/** What these say is text, even where it could be read as a number. */
const spoken = ['follow', 'schedule']

/** Changes travel as JSON text. */
export const readEvent = ({ type = '', content, ...event }: CrmEvent): CrmEvent => ({
  ...event,
  type,
  content: spoken.includes(type) ? content : JSONparse(content),
})
