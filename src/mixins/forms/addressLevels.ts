/** The server's regions as an address is chosen from them: level by level, each within the one before. */
import { shallowRef } from 'vue'
import type { RegionNode } from '@/api/types'
import { useNonReactiveDataStore } from '@/store/nonReactiveData'
import { useAsker } from '@/util/asker'
import { addressLevels, type AddressLevel } from '@/util/defineForm/model'
import { matchingObj } from '@/util/list'
import { orNothing } from '@/util/requests'

/** A region of each level; what is not chosen has neither code nor name. */
export type ChosenLevels = Partial<Record<AddressLevel, Partial<RegionNode>>>

export interface AreaInfo extends ChosenLevels {
  /** The chosen names, joined by commas. */
  fullAreaTextInitial?: string
  fullAreaText?: string
}

export const findRegion = (regions: readonly RegionNode[] = [], code: unknown): RegionNode | undefined =>
  code ? matchingObj(code, regions, 'adcode') : undefined

export const namesOf = (chosen: ChosenLevels): string[] =>
  addressLevels.flatMap(level => chosen[level]?.name || [])

export function useAddressLevels() {
  const store = useNonReactiveDataStore()
  const asker = useAsker()

  /** What may be chosen at each level, given what is chosen above it. */
  function listsBelow(chosen: ChosenLevels): Record<AddressLevel, readonly RegionNode[]> {
    const country = store.regions
    const province = findRegion(country, chosen.country?.adcode)?.district ?? []
    const city = findRegion(province, chosen.province?.adcode)?.district ?? []
    const district = findRegion(city, chosen.city?.adcode)?.district ?? []
    const street = store.streetMap[chosen.district?.adcode ?? ''] ?? []
    return { country, province, city, district, street }
  }

  /** Levels that came as bare codes get their names, as far as the lists have come. */
  function withNames(chosen: ChosenLevels): ChosenLevels {
    const lists = listsBelow(chosen)
    return Object.fromEntries(
      addressLevels.map(level => [
        level,
        chosen[level]?.name
          ? chosen[level]
          : (findRegion(lists[level], chosen[level]?.adcode) ?? chosen[level]),
      ]),
    )
  }

  const failedStreets = shallowRef('')

  /** Both fill the lists when they come; whoever looks at them later asks again. */
  const loadRegions = (isUrgent = false) => void orNothing(store.getRegionList(asker, isUrgent))
  async function loadStreets(district?: string): Promise<void> {
    if (!district) return
    failedStreets.value = ''
    await orNothing(store.getStreetListByDistrictcode(district, asker))
    if (!store.streetMap[district]) failedStreets.value = district
  }

  /** Of the list that a level is chosen from: only streets come apart from the others. */
  function stateOf(level: AddressLevel, { district }: ChosenLevels) {
    if (!store.regions.length) return store.regionState
    const code = district?.adcode
    if (level !== 'street' || !code || store.streetMap[code]) return 'ready'
    return failedStreets.value === code ? 'failed' : 'loading'
  }

  return { listsBelow, withNames, stateOf, loadRegions, loadStreets }
}
