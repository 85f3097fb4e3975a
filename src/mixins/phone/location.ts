import { apiFor } from '@/api/asker'
import { emptyLocation, getLocationH5, getLocationWx, NO_SIGNAL, type LocationResult } from '@/common/webMap'
import type { WecomClient } from '@/mixins/wecom/wecom'
import { showModal } from '@/shell/feedback'
import { phone, type Position } from '@/shell/phone'
import type { Asker } from '@/util/asker'

const FIX_TIME = 5000

async function addressAt(lng: number, lat: number, asker: Asker): Promise<string> {
  try {
    const { data } = await apiFor(asker).getAddress({ lng, lat })
    return data?.formatted_address_poi || data?.formatted_address || ''
  } catch {
    return ''
  }
}

/** By the name of the phone's error. */
const reasons = new Map([
  ['NotAllowedError', '拒绝授权位置信息'],
  ['NetworkError', NO_SIGNAL],
])

/** Never rejects: without a position `address` tells why, and a dialog where somebody waits for it. */
async function located(find: () => Promise<LocationResult>, isQuiet = false): Promise<LocationResult> {
  try {
    return await find()
  } catch (error) {
    const reason = reasons.get((error as Error).name) ?? '位置获取失败'
    if (!isQuiet) void showModal({ content: reason, cancelText: '' })
    return { ...emptyLocation(), address: reason }
  }
}

async function describe({ longitude, latitude }: Position, asker: Asker): Promise<LocationResult> {
  return { ...emptyLocation(), longitude, latitude, address: await addressAt(longitude, latitude, asker) }
}

/** Where the user is. */
export async function getLocation(
  asker: Asker,
  provider?: unknown,
  isQuiet?: boolean,
): Promise<LocationResult> {
  if (provider === 'baidu') return getLocationH5()
  return located(async () => describe(await phone.getPosition(FIX_TIME), asker), isQuiet)
}

/** The same inside WeCom, whose client knows. The web map has the name of the place, too. */
export const getWecomLocation = (
  { position }: Pick<WecomClient, 'position'>,
  mapType: string | undefined,
  isQuiet?: boolean,
): Promise<LocationResult> =>
  located(async () => {
    const point = await position()
    const coord = [point.longitude, point.latitude]
    const named = await getLocationWx({ provider: mapType === 'baidu' ? mapType : 'gaode', coord })
    return named.addressSimplify === undefined ? describe(point, 'staff') : named
  }, isQuiet)
