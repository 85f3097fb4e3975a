/** What the fields share whose value is picked. */
import { computed, ref, type AsyncComponentLoader, type Component, type Ref } from 'vue'
import { partAtHand } from '@/shell/lazyPart'

/** A person, a department or a record, as far as its name is shown. */
export interface Named {
  id: string
  name?: string
}

export interface FaceProps {
  /** A row, an input, or tags. */
  look?: 'select' | 'common' | 'tag'
  placeholder?: string
  disabled?: boolean
}

/** One item, an empty text where there is none, or a list where several can be chosen. */
export type Held<Item> = Item | '' | Item[]

/** What a field holds, as a list; `hold` gives it back in the field's own form. */
export function useHeld<Item>(value: Ref<Held<Item> | undefined>, isSingle: () => boolean | undefined) {
  const held = computed(() =>
    [value.value as Item | Item[]].flat().filter(item => item !== '' && item !== null && item !== undefined),
  ) as Ref<Item[]>

  function hold(items: Item[]): void {
    value.value = isSingle() ? (items[0] ?? '') : items
  }
  return { held, hold }
}

/** Most fields are never tapped: they do without a picker, which is yet at hand. */
export function usePicker<Picker extends Component>(load: AsyncComponentLoader<Picker>) {
  const isOpen = ref(false)
  const wasOpened = ref(false)

  function open(): void {
    wasOpened.value = true
    isOpen.value = true
  }
  return { Picker: partAtHand(load), isOpen, wasOpened, open }
}
