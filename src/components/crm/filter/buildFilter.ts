/** The record that the filter panel hands over. */
import { filterRecord, type Chosen } from '@/util/filters'
import type { FieldCondition } from '@/util/listFilter'
import { clues, sectionsOf, type ListType } from './filterSections'

/** As lists lay it over their requests. */
export interface ScreenFilter {
  beginTime: string
  endTime: string
  /** Codes of statuses, or of the kinds of calls and messages. */
  filterStatus: string[]
  detailList: FieldCondition[]
  /** What else there is depends on the list. */
  [member: string]: unknown
}

/** Days that the server is always told of, also by lists that don't ask for them. */
function noDays(list: ListType): object {
  const stages = clues.includes(list) && { processSwitchTimeBeginTime: '', processSwitchTimeEndTime: '' }
  return { ...(list !== 'clue' && { abandonBeginTime: '', abandonEndTime: '' }), ...stages }
}

export function buildFilter(list: ListType, chosen: Chosen, detailList: FieldCondition[]): ScreenFilter {
  return {
    beginTime: '',
    endTime: '',
    startMonthTime: '',
    endMonthTime: '',
    filterStatus: [],
    detailList,
    isMake: [],
    // clues have a status from the start, also where it cannot be chosen
    status: chosen.status ?? [],
    q: '',
    processorId: [],
    creator: [],
    templateId: '',
    ticketTemplateTypeId: '',
    poolIdList: [],
    isAttention: 0,
    attentionUserId: [],
    ...noDays(list),
    ...filterRecord(sectionsOf(list), chosen),
  }
}
