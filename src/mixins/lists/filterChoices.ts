/** What is chosen in a filter sheet, and what of it counts. */
import { computed, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { filterRecord, narrowedBy, startOf, type Chosen, type FilterSection } from '@/util/filters'

export function useFilterChoices(sections: MaybeRefOrGetter<readonly FilterSection[]>) {
  /** As the sheet shows it, from one opening to the next. */
  const chosen = shallowRef<Chosen>(startOf(toValue(sections)))
  const confirmed = shallowRef<Chosen>()
  const confirm = (): void => void (confirmed.value = chosen.value)

  return {
    sections: computed(() => toValue(sections)),
    chosen,
    /** What requests are told; nothing before the first confirmation. */
    record: computed(() => (confirmed.value ? filterRecord(toValue(sections), confirmed.value) : {})),
    /** The titles of what narrows the list now. */
    narrowed: computed(() => (confirmed.value ? narrowedBy(toValue(sections), confirmed.value) : [])),
    confirm,
    /** As it was at first; it counts at once. */
    reset(): void {
      chosen.value = startOf(toValue(sections))
      confirm()
    },
  }
}
