/** What is chosen in a list's filter panel, from its first opening until the list is left. */
import { computed, shallowRef, watch } from 'vue'
import type { DefineFormVo } from '@/util/defineForm/model'
import { narrowedBy, type Chip, type Chosen, type FilterSection } from '@/util/filters'
import { buildFilter, type ScreenFilter } from './buildFilter'
import { conditionsOf, fieldSections, offeredFields, presetChoices, type QueryMap } from './fieldSections'
import { keysOfView, sectionsOf, type ListType } from './filterSections'
import { useTicketTemplate, type TicketListProps } from './ticketTemplate'

export interface FilterPanelProps extends TicketListProps {
  dataType: ListType
  /** The defined fields of the list's records. */
  defindform?: DefineFormVo[]
  /** Which of them are offered. */
  queryMap?: QueryMap
  /** Statuses of clues that are chosen from the start. */
  defaultClueStatus?: string[]
  cluePoolSetAuthList?: Chip[]
}

export function useFilterPanel(props: FilterPanelProps) {
  const chosen = shallowRef<Chosen>({})
  const choose = (choice: Chosen) => (chosen.value = { ...chosen.value, ...choice })

  const isTicket = props.dataType === 'ticket'
  const tickets = useTicketTemplate(props, chosen)
  const fields = computed(() =>
    isTicket ? tickets.fields.value : offeredFields(props.defindform ?? [], props.queryMap),
  )
  /** What the view and the screen choose themselves. */
  const presets = computed<Chosen>(() => ({
    ...presetChoices(props.layoutObj, fields.value),
    ...(props.defaultClueStatus && { status: props.defaultClueStatus }),
  }))

  watch(
    () => props.layoutObj,
    () => choose(Object.fromEntries(keysOfView.map(key => [key, []]))),
  )
  watch([() => props.layoutObj, fields], () => choose(presets.value), { immediate: true })

  const sections = computed<FilterSection[]>(() => [
    ...sectionsOf(props.dataType, {
      pools: props.cluePoolSetAuthList,
      ticketTypes: tickets.ticketTypes.value,
      templates: tickets.templates.value,
      isTemplateFixed: tickets.isTemplateFixed.value,
      viewScope: props.layoutObj?.dataPermissions ?? '',
    }),
    ...fieldSections(fields.value, isTicket),
  ])

  return {
    chosen,
    sections,
    result: (choice = chosen.value): ScreenFilter =>
      buildFilter(props.dataType, choice, conditionsOf(fields.value, choice)),
    /** The titles of what the user has narrowed the list by. */
    narrowed: (choice = chosen.value) => narrowedBy(sections.value, choice, presets.value),
  }
}
