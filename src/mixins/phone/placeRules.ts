/** What the company has set for the places of its people. */
import { computed } from 'vue'
import { apiFor } from '@/api/asker'
import { loadable } from '@/mixins/server/loaded'
import type { Asker } from '@/util/asker'

interface PlaceRules {
  /** The user may move the place that was found. */
  isLocScope?: number
  /** Whoever signs a visit in or out takes a photo. */
  isLocPhoto?: number
}

export function usePlaceRules(asker: Asker) {
  const rules = loadable(() => apiFor(asker).companyScheduleDetail<PlaceRules>(), { keeps: true })
  const isMovable = computed(() => Boolean(rules.data?.isLocScope))

  /** For a tap: waits where the answer is on its way, and asks again where it was lost. */
  const mayMove = async (): Promise<boolean> => isMovable.value || Boolean((await rules.now())?.isLocScope)

  return { rules, isMovable, mayMove }
}
