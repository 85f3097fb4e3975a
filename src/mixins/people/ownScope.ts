/** Whose records the user may see. The start of the app asks for it: whoever needs it, and misses it, asks again. */
import { Refused } from '@/common/reply'
import { useKept } from '@/mixins/server/loaded'
import { useRootStore } from '@/store/root'

export function useOwnScope() {
  const root = useRootStore()
  const isKnown = () => Boolean(root.myDataPermission)
  return useKept(isKnown, async () => {
    if (!isKnown()) await root.getMyDataPermission()
    // nobody is without one
    if (!isKnown()) throw new Refused()
  })
}
