/** Regions and streets: large lists that are read and never edited, so they are frozen, not watched. */
import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { apiFor } from '@/api/asker'
import type { RegionNode } from '@/api/types'
import { hasWorked } from '@/common/reply'
import type { Asker } from '@/util/asker'
import type { LoadState } from '@/util/requests'

const CHINA = '100000'
/** A tree that came back empty, or not at all, is asked for again no sooner. */
const QUIET_TIME = 10_000

function nameByCode(
  nodes: readonly RegionNode[],
  names: Record<string, string> = {},
): Record<string, string> {
  for (const { adcode, name = '', district } of nodes) {
    names[adcode] = name
    if (district?.length) nameByCode(district, names)
  }
  return names
}

export const useNonReactiveDataStore = defineStore('nonReactiveData', () => {
  const regions = shallowRef<readonly RegionNode[]>(Object.freeze([]))
  const flatRegions = shallowRef<Readonly<Record<string, string>>>({})
  const streetMap = shallowRef<Readonly<Record<string, readonly RegionNode[]>>>({})
  /** Of the latest question for the regions. */
  const regionState = shallowRef<LoadState>('loading')
  let isAsking = false
  let quietUntil = -Infinity

  function SET_COUNTRIES(tree: RegionNode[]): void {
    regions.value = Object.freeze(tree)
    const china = tree.find(({ adcode }) => adcode === CHINA)
    flatRegions.value = Object.freeze(nameByCode(china?.district ?? []))
  }

  function SET_STREET({ districtcode, data }: { districtcode: string; data: RegionNode[] }): void {
    streetMap.value = { ...streetMap.value, [districtcode]: Object.freeze(data) }
  }

  /**
   * Callers that come while the tree is on its way get the empty one, and watch `regions`. A user who asks again
   * does not wait for the quiet time.
   */
  async function getRegionList(asker: Asker, isUrgent = false): Promise<readonly RegionNode[]> {
    const isQuiet = !isUrgent && performance.now() < quietUntil
    if (regions.value.length || isAsking || isQuiet) return regions.value
    isAsking = true
    regionState.value = 'loading'
    let hasCome = false
    try {
      const reply = await apiFor(asker).getListDistrictTree()
      SET_COUNTRIES(Array.isArray(reply.data) ? reply.data : [])
      hasCome = hasWorked(reply)
    } finally {
      isAsking = false
      quietUntil = performance.now() + QUIET_TIME
      regionState.value = hasCome ? 'ready' : 'failed'
    }
    return regions.value
  }

  async function getStreetListByDistrictcode(
    districtcode: string,
    asker: Asker,
  ): Promise<readonly RegionNode[]> {
    const known = streetMap.value[districtcode]
    if (known?.length) return known
    const reply = await apiFor(asker).getStreetListByDistrictcode({ districtcode })
    // some districts have none
    const data = Array.isArray(reply.data) ? reply.data : []
    if (data.length || hasWorked(reply)) SET_STREET({ districtcode, data })
    return streetMap.value[districtcode] ?? []
  }

  return {
    regions,
    regionState,
    flatRegions,
    streetMap,
    SET_COUNTRIES,
    SET_STREET,
    getRegionList,
    getStreetListByDistrictcode,
  }
})
