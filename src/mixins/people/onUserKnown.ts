import { watch } from 'vue'
import { useRootStore } from '@/store/root'

/** Hands over the signed-in user, whom forms propose: known late where the app starts with this screen. */
export function onUserKnown(take: (me: { id: string; name: string }) => void): void {
  const root = useRootStore()
  watch(
    () => root.userInfo,
    ({ id, name = '' }) => id && take({ id, name }),
    { immediate: true },
  )
}
