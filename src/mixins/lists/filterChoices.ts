/** What is chosen in a filter sheet, and what of it counts. */
import { computed, shallowRef, toValue, watch, type MaybeRefOrGetter, type Ref } from 'vue'
import { asOfToday, filterRecord, narrowedBy, startOf, type Chosen, type FilterSection } from '@/util/filters'
import { today } from '@/util/time'

/** On another day quick ranges take their new days. `askAnew` is for the list that is narrowed by one. */
export function followQuickRanges(
  sections: MaybeRefOrGetter<readonly FilterSection[]>,
  chosen: Ref<Chosen>,
  confirmed: Ref<Chosen | undefined>,
  askAnew: () => void,
): void {
  watch(
    today,
    () => {
      chosen.value = asOfToday(toValue(sections), chosen.value)
      const old = confirmed.value
      confirmed.value = old && asOfToday(toValue(sections), old)
      if (confirmed.value !== old) askAnew()
    },
    // whoever comes back on another day asks at once
    { flush: 'sync' },
  )
}

export function useFilterChoices(sections: MaybeRefOrGetter<readonly FilterSection[]>, askAnew: () => void) {
  /** As the sheet shows it, from one opening to the next. */
  const chosen = shallowRef<Chosen>(startOf(toValue(sections)))
  const confirmed = shallowRef<Chosen>()
  /** Those that were offered then: all pages are asked for with them, though there may be others by now. */
  const offered = shallowRef<readonly FilterSection[]>([])

  function confirm(): void {
    offered.value = toValue(sections)
    confirmed.value = chosen.value
  }
  followQuickRanges(sections, chosen, confirmed, askAnew)

  return {
    sections: computed(() => toValue(sections)),
    chosen,
    /** What requests are told; nothing before the first confirmation. */
    record: computed(() => (confirmed.value ? filterRecord(offered.value, confirmed.value) : {})),
    /** The titles of what narrows the list now. */
    narrowed: computed(() => (confirmed.value ? narrowedBy(offered.value, confirmed.value) : [])),
    confirm,
    /** As it was at first; it counts at once. */
    reset(): void {
      chosen.value = startOf(toValue(sections))
      confirm()
    },
  }
}
