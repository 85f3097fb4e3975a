/** What stands in the tabs of a detail screen, told as data. */
import type { Journey } from '@/mixins/records/journey'
import type { Loaded } from '@/mixins/server/loaded'
import type { DetailRecord } from '@/mixins/records/recordDetail'
import type { CrmEvent } from '@/util/journey/event'
import type { JourneySettings, TicketReplyVo } from './journey/journey'
import type { InfoBlock } from './InfoRows.vue'
import type { RelatedRow } from './LinkRow.vue'
import type { ListButton } from './ListHead.vue'

export type CreateButton = Omit<ListButton, 'text'>

/** Records that hang on the one that is shown. */
interface RelatedList<Related = unknown> {
  list: Loaded<Related[]>
  row(record: Related): RelatedRow
  /** Adds one, for those who have the right. */
  create?: CreateButton
}

export interface DetailTab<Row extends DetailRecord = DetailRecord> {
  /** Also names the slot of what the screen itself draws, after all that is told here. */
  id: string
  /** Empty where the record has this one panel, and no tabs. */
  name: string
  show?: boolean | (() => boolean)
  journey?: Journey
  /** What the entries of the journey are told in beside it. */
  settings?: JourneySettings
  /** Somebody wants to answer an entry of the journey. */
  answer?(quoted: TicketReplyVo | CrmEvent | undefined): void
  /** What the blocks tell of, where that is not the record itself. */
  source?: Loaded<unknown>
  /** Blocks of label and value; nothing while they are on their way. */
  blocks?(record: Row): InfoBlock[] | undefined
  related?: RelatedList
}

/** A tab for records that hang on the one that is shown. */
export const listTab = <Related>({
  list,
  row,
  create,
  ...tab
}: Pick<DetailTab, 'id' | 'name' | 'show'> & RelatedList<Related>): DetailTab => ({
  ...tab,
  related: { list, row, create },
})
