/** Regions and streets: large lists that are read and never edited, so they are frozen, not watched. */
import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { apiFor } from '@/api/asker'
import type { RegionNode } from '@/api/types'
import type { Asker } from '@/util/asker'

const CHINA = '100000'
/** A tree that came back empty, or not at all, is asked for again no sooner. */
const QUIET_TIME = 10_000

function nameByCode(
  nodes: readonly RegionNode[],
  names: Record<string, string> = {},
): Record<string, string> {
  for (const { adcode, name, district } of nodes) {
    names[adcode] = name
    if (district?.length) nameByCode(district, names)
  }
  return names
}

export const useNonReactiveDataStore = defineStore('nonReactiveData', () => {
  const regions = shallowRef<readonly RegionNode[]>(Object.freeze([]))
  const flatRegions = shallowRef<Readonly<Record<string, string>>>({})
  const streetMap = shallowRef<Readonly<Record<string, readonly RegionNode[]>>>({})
  let loading = false

  function SET_COUNTRIES(tree: RegionNode[]): void {
    regions.value = Object.freeze(tree)
    const china = tree.find(({ adcode }) => adcode === CHINA)
    flatRegions.value = Object.freeze(nameByCode(china?.district ?? []))
  }

  function SET_STREET({ districtcode, data }: { districtcode: string; data: RegionNode[] }): void {
    streetMap.value = { ...streetMap.value, [districtcode]: Object.freeze(data) }
  }

  /** Callers that come while the tree is on its way get the empty one, and watch `regions`. */
  async function getRegionList(asker: Asker): Promise<readonly RegionNode[]> {
    if (regions.value.length || loading) return regions.value
    loading = true
    try {
      const { data } = await apiFor(asker).getListDistrictTree()
      SET_COUNTRIES(Array.isArray(data) ? data : [])
    } finally {
      setTimeout(() => (loading = false), QUIET_TIME)
    }
    return regions.value
  }

  async function getStreetListByDistrictcode(
    districtcode: string,
    asker: Asker,
  ): Promise<readonly RegionNode[]> {
    const known = streetMap.value[districtcode]
    if (known?.length) return known
    const { data } = await apiFor(asker).getStreetListByDistrictcode({ districtcode })
    SET_STREET({ districtcode, data: Array.isArray(data) ? data : [] })
    return streetMap.value[districtcode] ?? []
  }

  return {
    regions,
    flatRegions,
    streetMap,
    SET_COUNTRIES,
    SET_STREET,
    getRegionList,
    getStreetListByDistrictcode,
  }
})
