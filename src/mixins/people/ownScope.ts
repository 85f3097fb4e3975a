/** Whose records the user may see. The start of the app asks for it: whoever needs it, and misses it, asks again. */
import { computed, shallowRef } from 'vue'
import { useRootStore } from '@/store/root'
import { orNothing } from '@/util/requests'

export function useOwnScope() {
  const root = useRootStore()
  const isMissing = shallowRef(false)
  const state = computed(() => {
    if (root.myDataPermission) return 'ready'
    return isMissing.value ? 'failed' : 'loading'
  })

  async function load(): Promise<void> {
    if (root.myDataPermission) return
    isMissing.value = false
    await orNothing(root.getMyDataPermission())
    isMissing.value = !root.myDataPermission
  }

  return { state, load }
}
