/** What is chosen in a picker until it is confirmed: a copy of what the host holds. */
import { computed, shallowRef } from 'vue'

export interface SelectionOptions<Item> {
  /** All that is offered; names and records are told in this order. */
  items: () => readonly Item[]
  /** The ids that the host holds. */
  given: () => readonly string[]
  /** Else a choice takes the place of the one before. */
  multiple?: () => boolean
}

export function useSelection<Item extends { id: string; name?: string }>({
  items,
  given,
  multiple = () => true,
}: SelectionOptions<Item>) {
  /** In the order in which they were chosen. Some may be unknown here: they stay the host's. */
  const ids = shallowRef<readonly string[]>([...given()])
  const chosen = computed(() => new Set(ids.value))
  const records = computed(() => items().filter(({ id }) => chosen.value.has(id)))
  const names = computed(() => records.value.map(({ name }) => name ?? '').join('、'))

  const isChosen = (id: string): boolean => chosen.value.has(id)

  /** Drops what was chosen and not confirmed. */
  function restore(): void {
    ids.value = [...given()]
  }

  function choose(id: string): void {
    if (!multiple()) ids.value = [id]
    else if (isChosen(id)) ids.value = ids.value.filter(other => other !== id)
    else ids.value = [...ids.value, id]
  }

  return { ids, records, names, isChosen, choose, restore }
}
