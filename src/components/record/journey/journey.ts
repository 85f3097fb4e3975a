import { inject, type InjectionKey } from 'vue'
import type { UploadFileRef } from '@/mixins/forms/uploads'
import type { CrmEvent, PhoneCallVo } from '@/util/journey/event'
import type { JourneyPlace } from '@/util/journey/wording'

/** An answer on a ticket: its entry only says that there was one. */
export interface TicketReplyVo {
  id: string
  ticketEventId?: string
  /** Rich text. */
  content?: string
  quoteReplyId?: string | null
  creatorUser?: { id?: string; name?: string } | null
  creatorName?: string
}

export interface JourneySettings {
  modifyObject?: JourneyPlace['modifyObject']
  isPortal?: boolean
  isSubTicket?: boolean
  /** Nobody may answer its entries. */
  isReadonly?: boolean
  /** What the entries of a module record are about. */
  objectTypeName?: string
  /** Names of the kinds of follow-ups, by id. */
  followTypes?: ReadonlyMap<string, string>
  /** The answers on a ticket, and their files. */
  replyList?: TicketReplyVo[]
  fileList?: (UploadFileRef & { objectId?: string })[]
}

/** What the parts of a journey have at hand. */
export interface JourneyContext {
  settings: JourneySettings
  /** How far the transcription of a call is. */
  stateOf: (call: PhoneCallVo) => number
  transcribe: (call: PhoneCallVo) => void
  replyTo: (event: CrmEvent) => void
  liked: (isStored: boolean) => void
}

export const journeyKey: InjectionKey<JourneyContext> = Symbol('journey')

export const useJourneyContext = (): JourneyContext => inject(journeyKey)!
