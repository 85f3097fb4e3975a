import { computed, onBeforeUnmount, onMounted, shallowRef, watch, type ComputedRef, type Ref } from 'vue'
import type { MapView } from '@/util/mapView'
import { latestOnly, orNothing } from '@/util/requests'
import { loadGround, type GroundSource, type MapGround } from './mapGround'

/** Lays a maker's map below the things on a map, where it can be had; answers whether it is there. */
export function useMapGround(
  element: Ref<HTMLElement | null>,
  view: MapView,
  source: () => GroundSource,
): ComputedRef<boolean> {
  const ground = shallowRef<MapGround>()
  const newRequest = latestOnly()

  async function load() {
    const isLatest = newRequest()
    ground.value?.remove()
    ground.value = undefined
    if (!source().key) return
    const loaded = await orNothing(loadGround(element.value!, source()))
    if (isLatest()) ground.value = loaded
    else loaded?.remove()
  }

  onMounted(load)
  watch(() => Object.values(source()).join(), load)
  watch([ground, () => view.centre, () => view.zoom], () => ground.value?.show(view.centre, view.zoom))
  onBeforeUnmount(() => {
    newRequest()
    ground.value?.remove()
  })
  return computed(() => Boolean(ground.value))
}
