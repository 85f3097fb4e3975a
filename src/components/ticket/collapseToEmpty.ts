import { ref, watch } from 'vue'
import { storage } from '@/shell/storage'

const KEY = 'collapseToEmpty'

/** Whether fields without a value are left out: one switch for all tickets. */
export function useCollapseToEmpty() {
  const collapseToEmpty = ref(Boolean(storage.get(KEY)))
  watch(collapseToEmpty, isOn => storage.set(KEY, isOn))
  return collapseToEmpty
}
