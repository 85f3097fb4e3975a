/*
 * Finds the position with the phone, looks up its address for whoever asks, and returns both as
 * one result. A failed position is shown to the user, and its reason takes the place of the
 * address.
 */
import { apiFor } from '@/api/asker'
import { emptyLocation, getLocationH5, NO_SIGNAL, type LocationResult } from '@/common/webMap'
import { showModal } from '@/shell/feedback'
import { phone } from '@/shell/phone'
import type { Asker } from '@/util/asker'

const FIX_TIME = 5000

async function addressAt(lng: number, lat: number, asker: Asker): Promise<string> {
  try {
    const { data } = await apiFor(asker).getAddress({ lng, lat })
    return data?.formatted_address_poi || data?.formatted_address || ''
  } catch {
    // A failed lookup costs only the address: caught here, it cannot reach the catch of
    // `getLocation`, which would drop the coordinates as well.
    return ''
  }
}

/** By the name of the phone's error. */
const reasons = new Map([
  ['NotAllowedError', '拒绝授权位置信息'],
  ['NetworkError', NO_SIGNAL],
])

/** Where the user is. Never rejects: without a position `address` tells why. */
export async function getLocation(asker: Asker, provider?: unknown): Promise<LocationResult> {
  if (provider === 'baidu') return getLocationH5()
  try {
    const { longitude, latitude } = await phone.getPosition(FIX_TIME)
    return { ...emptyLocation(), longitude, latitude, address: await addressAt(longitude, latitude, asker) }
  } catch (error) {
    const reason = reasons.get((error as Error).name) ?? '位置获取失败'
    void showModal({ content: reason, cancelText: '' })
    return { ...emptyLocation(), address: reason }
  }
}
