/** Where the user is during a visit. It is looked up anew as long as the user does nothing else. */
import { computed, nextTick, shallowRef, type Ref } from 'vue'
import type { MapKeyData } from '@/api/types'
import { getLocation, getWecomLocation } from '@/mixins/phone/location'
import { repeatWhileShown } from '@/mixins/screens/repeatWhileShown'
import { onReturn } from '@/mixins/server/loaded'
import { useWecom } from '@/mixins/wecom/wecom'
import { onShow } from '@/shell/screen'
import { isInWecom } from '@/util/host'

type Degrees = number | string

export interface VisitPlace {
  latitude?: Degrees
  longitude?: Degrees
  /** Without a position, why there is none. */
  address?: string
  name?: string
  /** When the phone told it. A place that was chosen on the map is as old as the one with which that opened. */
  foundAt?: number
}

const RELOCATE_TIME = 300_000
/** Whoever comes back to an older place may be anywhere by now: it is not sent. */
const OUTDATED_TIME = 1_800_000

interface VisitPlaceConfig {
  mapKey: () => MapKeyData
  /** What the user does now needs the place to stay as it is. */
  isHeld: () => boolean
}

/** `place` is the one that counts; the user may have moved it on the map. */
export function useVisitPlace(place: Ref<VisitPlace>, { mapKey, isHeld }: VisitPlaceConfig) {
  const hasPlace = computed(() => Boolean(place.value.latitude && place.value.longitude))
  /** A position whose address was lost says little. */
  const isNamed = computed(() => hasPlace.value && Boolean(place.value.address || place.value.name))
  const isLocating = shallowRef(false)
  /** As the phone told it last. */
  let source: VisitPlace = {}

  /** A position stays until another one is known. */
  async function locate(isQuiet = false): Promise<void> {
    if (isLocating.value) return
    isLocating.value = true
    const before = place.value
    const client = wecom?.value
    const found = await (client
      ? getWecomLocation(client, mapKey().mapType, isQuiet)
      : getLocation('staff', undefined, isQuiet))
    isLocating.value = false
    if (place.value !== before || (!found.latitude && hasPlace.value)) return
    place.value = { ...found, foundAt: Date.now() }
    source = found
  }

  const follow = () => hasPlace.value && !isHeld() && locate(true)
  const begin = () => hasPlace.value || locate()

  // inside WeCom its client has to be there first
  const wecom = isInWecom() ? useWecom(begin) : undefined
  if (wecom) onReturn(follow)
  else void begin()
  repeatWhileShown(RELOCATE_TIME, follow)
  onShow(() => {
    const { foundAt = Infinity } = place.value
    const isOutdated = Date.now() - foundAt > OUTDATED_TIME
    const isNameless = hasPlace.value && !isNamed.value
    if (isOutdated) place.value = {}
    // the component above has the place: here it changes a moment later
    if (isOutdated || isNameless) void nextTick(() => locate(true))
  })

  return {
    hasPlace,
    isNamed,
    isLocating,
    locate,
    /** What the map begins with, and goes back to. */
    forMap: () => ({
      ...place.value,
      latitudeInitialize: source.latitude,
      longitudeInitialize: source.longitude,
      addressInitialize: source.address,
    }),
  }
}
