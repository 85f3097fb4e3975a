/**
 * What lists can be narrowed by beside their defined fields: a row for each section of the filter panel, in
 * its order, and the record that the panel hands over.
 */
import { crmApi } from '@/api/crm'
import { t } from '@/config/i18n'
import {
  arrivalWayType,
  callTypes,
  circleStatus,
  clueStatus,
  invoiceType,
  invoicingProject,
  invoicingType,
  smsTypes,
  ticketStatusData,
} from '@/config/statuses'
import type { Vocabulary } from '@/config/vocabulary'
import type { DefineFormVo } from '@/util/defineForm/model'
import type { FieldCondition } from '@/util/listFilter'
import { setMoney } from '@/util/money'

export type ListType =
  | 'customer'
  | 'contacts'
  | 'clue'
  | 'opportunity'
  | 'agent'
  | 'deputy'
  | 'contract'
  | 'quotation'
  | 'quotation_particular'
  | 'collection'
  | 'plan'
  | 'invoice'
  | 'ticket'
  | 'call'
  | 'sms'
  | 'follow'
  | 'arrival'
  | 'approval'

export interface Chip {
  id: string
  name: string
}

export interface TicketType extends Chip {
  ticketTemplateVoList?: Chip[]
}

/** By section, what was tapped or typed in it: ids, the two ends of a range, or a single text. */
export type Chosen = Partial<Record<string, string[]>>

/** The list that is narrowed, and what its screen brings along. */
export interface FilteredList {
  dataType: ListType
  /** "clue" is the list of clues in work, "cluePool" the pool. */
  clueType?: string
  cluePoolSetAuthList?: Chip[]
  voiceList?: Chip[]
  ticketTypeList?: TicketType[]
  /** The view or the screen says which tickets are shown: their template cannot be chosen. */
  isTemplateFixed?: boolean
}

interface SectionBase {
  /** Names the choice and, unless `send` says otherwise, the member of the record that takes it. */
  key: string
  title?: string
}

export type FilterSection = SectionBase &
  (
    | {
        kind: 'chips'
        chips: readonly Chip[]
        single?: boolean
        /** The codes stand in the order in which they were tapped. */
        asTapped?: boolean
        disabled?: boolean
      }
    | { kind: 'staff'; placeholder: string; /** Limited to the view's scope. */ inView?: boolean }
    | { kind: 'inputs'; placeholders: string[]; isNumber?: boolean; unit?: string }
    | { kind: 'range' | 'tags' | 'region' | 'days' }
    | { kind: 'address'; field: DefineFormVo }
  )

type Send = (values: string[], chosen: Chosen) => Record<string, unknown>

type Row = (FilterSection | (SectionBase & { kind: 'loaded'; load: () => Promise<Chip[]> })) & {
  /** Left out: every list. */
  lists?: ListType[]
  send?: Send
  /** Stays out of the record until it is used. */
  isExtra?: boolean
}

const followed: ListType[] = ['customer', 'contacts', 'clue', 'opportunity']
