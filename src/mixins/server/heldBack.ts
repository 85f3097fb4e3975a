import { shallowRef, watch, type Ref } from 'vue'
import { PATIENCE } from '@/util/timing'

/**
 * Whether something has to wait for what would push it aside: until that has come for the first time, and no longer
 * than anybody has patience. Undefined: there is nothing yet that could be pushed.
 */
export function useHeldBack(isMissing: () => boolean | undefined): Readonly<Ref<boolean>> {
  const isHeldBack = shallowRef(true)
  const release = () => void (isHeldBack.value = false)
  watch(
    isMissing,
    (missing, _, onCleanup) => {
      if (missing === false) release()
      if (!missing) return
      const timer = setTimeout(release, PATIENCE)
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )
  return isHeldBack
}
