/** The web map that the company has a key to. */
import { coreApi } from '@/api/core'
import type { MapKeyData } from '@/api/types'
import { orNothing } from '@/util/requests'

/** Empty where there is none: maps have a plain ground then. */
async function fetchGaoDeKey(): Promise<MapKeyData> {
  const reply = await orNothing(coreApi.getGaoDeKey())
  return (reply?.code === 200 && reply.data) || {}
}

/** Loads its script ahead of the first map. */
export async function prepareMap(): Promise<void> {
  const { h5Key, mapType, appKey } = await fetchGaoDeKey()
  if (!h5Key) return
  const loaded = import('@/common/webMap').then(({ loadBaiduMap }) => loadBaiduMap(h5Key, mapType, appKey))
  await orNothing(loaded)
}
