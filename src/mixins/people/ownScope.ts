/** Whose records the user may see. The start of the app asks for it: whoever needs it, and misses it, asks again. */
import { useKept } from '@/mixins/server/loaded'
import { useRootStore } from '@/store/root'

export function useOwnScope() {
  const root = useRootStore()
  const isKnown = () => Boolean(root.myDataPermission)
  return useKept(isKnown, async () => isKnown() || (await root.getMyDataPermission()))
}
