/** What is chosen in a list's filter panel, from its first opening until the list is left. */
import { computed, shallowRef, watch } from 'vue'
import { useRootStore } from '@/store/root'
import type { DefineFormVo } from '@/util/defineForm/model'
import type { QuickRange } from '@/util/timeRanges'
import { buildFilter, withoutCrossedAmounts, type ScreenFilter } from './buildFilter'
import { conditionsOf, fieldSections, offeredFields, presetChoices, type QueryMap } from './fieldSections'
import {
  keysOfView,
  sectionsOf,
  type Chip,
  type ChipSource,
  type Chosen,
  type FilterSection,
  type ListType,
} from './filterSections'
import { loaders } from './filterSources'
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
  /** How far calls are written out. */
  voiceList?: Chip[]
  /** The quick range that the first opening chooses for the day of creation. */
  whichTime?: QuickRange
}

export function useFilterPanel(props: FilterPanelProps) {
  const fixedSections = sectionsOf(props.dataType)
  const chosen = shallowRef<Chosen>({ creationTime: ['', '', String(props.whichTime ?? '')] })
  const choose = (choice: Chosen) => (chosen.value = { ...chosen.value, ...choice })

  const isTicket = props.dataType === 'ticket'
  const tickets = useTicketTemplate(props, chosen)
  const fields = computed(() =>
    isTicket ? tickets.fields.value : offeredFields(props.defindform ?? [], props.queryMap),
  )

  watch(
    () => props.layoutObj,
    () => choose(Object.fromEntries(keysOfView.map(key => [key, []]))),
  )
  watch(
    [() => props.layoutObj, fields],
    () => {
      choose(presetChoices(props.layoutObj, fields.value))
      if (props.defaultClueStatus) choose({ status: props.defaultClueStatus })
    },
    { immediate: true },
  )

  const loaded = shallowRef<Partial<Record<ChipSource, Chip[]>>>({})
  const sources = computed<Partial<Record<ChipSource, readonly Chip[]>>>(() => ({
    pools: props.cluePoolSetAuthList,
    voices: props.voiceList,
    ticketTypes: tickets.ticketTypes.value,
    templates: tickets.templates.value,
    ...loaded.value,
  }))

  /** Asks for the chips that the server has; those that did not come are asked for again the next time. */
  function loadChips(): void {
    for (const section of fixedSections) {
      const source = 'source' in section && typeof section.source === 'string' ? section.source : undefined
      if (!source || loaded.value[source]?.length) continue
      loaders[source]?.().then(
        chips => (loaded.value = { ...loaded.value, [source]: chips }),
        () => undefined,
      )
    }
  }

  function chipsOf(section: FilterSection): readonly Chip[] {
    if (!('source' in section)) return []
    return typeof section.source === 'string' ? (sources.value[section.source] ?? []) : section.source
  }

  const sections = computed(() =>
    [...fixedSections, ...fieldSections(fields.value, isTicket)]
      .map(section => ({ section, chips: chipsOf(section) }))
      .filter(
        ({ section, chips }) =>
          (section.when?.(chosen.value) ?? true) && (chips.length > 0 || !('source' in section)),
      ),
  )

  function result(): ScreenFilter {
    chosen.value = withoutCrossedAmounts(chosen.value)
    return buildFilter(props.dataType, {
      chosen: chosen.value,
      detailList: conditionsOf(fields.value, chosen.value),
      userId: useRootStore().userInfo.id ?? '',
    })
  }

  return { chosen, choose, sections, loadChips, result, isTemplateFixed: tickets.isTemplateFixed }
}
