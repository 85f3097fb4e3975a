/** The record that the filter panel hands over. */
import type { FieldCondition } from '@/util/listFilter'
import { extras, sectionsOf, type Chosen, type FilterSection, type ListType } from './filterSections'

/** A smallest amount above the largest leaves the largest open. */
export function withoutCrossedAmounts(chosen: Chosen): Chosen {
  const [min, max] = chosen.money ?? []
  return Number(min) > Number(max) ? { ...chosen, money: [min!, ''] } : chosen
}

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

export interface FilterChoices {
  chosen: Chosen
  detailList: FieldCondition[]
  userId: string
}

function recordOf(section: FilterSection, { chosen, userId }: FilterChoices): object {
  const values = chosen[section.key] ?? []
  if (section.send) return section.send(values, chosen, userId)
  if (!section.members) return { [section.key]: values }
  return Object.fromEntries(section.members.map((member, index) => [member, values[index] ?? '']))
}

export function buildFilter(list: ListType, choices: FilterChoices): ScreenFilter {
  const used = sectionsOf(list).filter(({ key }) => choices.chosen[key] || !extras.includes(key))
  return Object.assign(
    {
      beginTime: '',
      endTime: '',
      startMonthTime: '',
      endMonthTime: '',
      filterStatus: [],
      detailList: choices.detailList,
      isMake: [],
      // clues have a status from the start, also where it cannot be chosen
      status: choices.chosen.status ?? [],
      q: '',
      processorId: [],
      creator: [],
      templateId: '',
      ticketTemplateTypeId: '',
      poolIdList: [],
      isAttention: 0,
      attentionUserId: [],
    },
    ...used.map(section => recordOf(section, choices)),
  )
}
