/** The fixed region table, fetched when a screen first needs it. */
import { computed, shallowRef, type ComputedRef } from 'vue'
import { certainRegions, readRegions, type RegionCodeNode, type RegionTable } from '@/config/regions'
import { useSetupStore } from './setup'

const table = shallowRef<RegionTable>()
let loading: Promise<void> | undefined

/** It was asked for, and did not come. */
export const areRegionCodesLost = shallowRef(false)

async function load(): Promise<void> {
  areRegionCodesLost.value = false
  try {
    const { default: text } = await import('@/config/regions.txt?raw')
    table.value = readRegions(text)
  } catch {
    // without a network; asked for again by the next one who needs it
    loading = undefined
    areRegionCodesLost.value = true
  }
}

export const loadRegionCodes = (): void => void (loading ??= load())

/**
 * Empty until the table has come. Codes from a stand-in must not reach a company's records, so that only the
 * sample server gets to see an incomplete table as a whole.
 */
export function useRegionCodes(): ComputedRef<readonly RegionCodeNode[]> {
  const setup = useSetupStore()
  loadRegionCodes()
  return computed(() => {
    const { complete, tree } = table.value ?? { complete: true, tree: [] }
    return complete || setup.adminSetting.isSample ? tree : certainRegions(tree)
  })
}
