/** The web maps of AMap and Baidu: loading them, and asking them where a point is. */
import { withQuery } from '@/shell/address'
import { loadScript } from '@/util/loadScript'
import { bd09ToGcj02, distance, toBd09Point, type MapPoint } from '@/util/map'

export interface LocationResult {
  /** GCJ-02; 0 when there is no position. */
  longitude: number
  latitude: number
  city: string
  area: string
  street: string
  /** The full address, or why there is none. */
  address: string
  /** Of the place that lies there. */
  name?: string
  /** City, area and street in one. */
  addressSimplify?: string
}

export type MapProvider = 'gaode' | 'baidu'

interface AMapPlace {
  name: string
  address?: string
  location?: Partial<MapPoint>
}

interface AMapAddress {
  info: string
  regeocode: {
    addressComponent: Record<'province' | 'city' | 'district' | 'township' | 'street', string | undefined>
    aois?: AMapPlace[]
    pois?: AMapPlace[]
  }
}

interface AMapApi {
  plugin(name: string, ready: () => void): void
  Geocoder: new (options: object) => {
    getAddress(at: [number, number], done: (status: string, result: AMapAddress) => void): void
  }
  Geolocation: new (options: object) => {
    getCurrentPosition(done: (status: string, result: { position: MapPoint }) => void): void
  }
}

interface BaiduAddress {
  address: string
  addressComponents: Record<'province' | 'city' | 'district' | 'street' | 'streetNumber', string | undefined>
  surroundingPois?: { title: string; address?: string; point: MapPoint }[]
}

interface BaiduApi {
  Map?: unknown
  Point: new (lng: number, lat: number) => MapPoint
  Geocoder: new () => { getLocation(point: MapPoint, done: (result: BaiduAddress | null) => void): void }
  Geolocation: new () => {
    getStatus(): number
    getCurrentPosition(done: (result: { point: MapPoint }) => void): void
  }
}

/** What the makers' scripts leave on the page. */
const page = globalThis as typeof globalThis & {
  AMap?: AMapApi
  BMap?: BaiduApi
  BMapGL?: BaiduApi
  _AMapSecurityConfig?: object
}

export const NO_SIGNAL = '定位失败，由于设备当前 GPS 状态差,建议持设备到相对开阔的露天场所再次尝试'

/** Older clients stored why there was no position in place of an address. */
export const isLocationFailure = (address: string): boolean =>
  /^(定位失败|拒绝授权位置信息$|位置获取失败$)/.test(address)

export const emptyLocation = (): LocationResult => ({
  longitude: 0,
  latitude: 0,
  city: '',
  area: '',
  street: '',
  address: '',
})

const AMAP_HOST = import.meta.env.VITE_AMAP_HOST ?? 'https://webapi.amap.com'
const BAIDU_HOST = import.meta.env.VITE_BAIDU_HOST ?? 'https://api.map.baidu.com'

let baiduLoading: Promise<BaiduApi> | null = null

/** Baidu's script tells by a global function when the map is there. */
async function loadBaidu(key: string): Promise<BaiduApi> {
  const callback = `__baiduMapInit_${Date.now()}_${Math.floor(Math.random() * 10_000)}`
  const globals = page as unknown as Record<string, unknown>
  const ready = new Promise(resolve => (globals[callback] = resolve))
  try {
    await loadScript(withQuery(`${BAIDU_HOST}/api`, { v: '3.0', ak: key, callback }))
    await ready
  } finally {
    delete globals[callback]
  }
  if (!page.BMap?.Map) throw new Error('BMap loaded but BMap.Map is not available')
  return page.BMap
}

/** Loads the web map of the company's choice: AMap for "gaode", Baidu for any other. */
export async function loadBaiduMap(key: string, mapType?: string, securityCode = ''): Promise<unknown> {
  if (mapType === 'gaode') {
    page._AMapSecurityConfig = { securityJsCode: securityCode }
    return loadScript(withQuery(`${AMAP_HOST}/maps`, { v: '2.0', key }))
  }
  if (page.BMap?.Map) return page.BMap
  baiduLoading ??= loadBaidu(key).finally(() => (baiduLoading = null))
  return baiduLoading
}

const simplified = (result: LocationResult): LocationResult => ({
  ...result,
  addressSimplify: result.city + result.area + result.street,
})

async function describeByAMap(start: LocationResult, radius: number): Promise<LocationResult> {
  const { AMap } = page
  if (!AMap) {
    return { ...start, address: '定位失败：未检测到高德 AMap 对象，请确认已正确引入高德 JS SDK' }
  }
  await new Promise<void>(resolve => AMap.plugin('AMap.Geocoder', resolve))
  const found = await new Promise<AMapAddress['regeocode'] | null>(resolve =>
    new AMap.Geocoder({ radius, extensions: 'all' }).getAddress(
      [start.longitude, start.latitude],
      (status, result) => resolve(status === 'complete' && result.info === 'OK' ? result.regeocode : null),
    ),
  )
  if (!found) return { ...start, address: NO_SIGNAL }

  const { province = '', city = '', district = '', township = '', street = '' } = found.addressComponent
  const place = found.aois?.[0] ?? found.pois?.[0]
  const point = found.aois?.length ? undefined : found.pois?.[0]
  return simplified({
    longitude: point?.location?.lng ?? start.longitude,
    latitude: point?.location?.lat ?? start.latitude,
    city: city || province,
    area: district || township,
    street,
    address: point?.address || province + city + district + township + street,
    name: place?.name ?? '',
  })
}

async function describeByBaidu(start: LocationResult): Promise<LocationResult> {
  const api = page.BMapGL ?? page.BMap
  if (!api) {
    return {
      ...start,
      address: '定位失败：未检测到百度 BMapGL/BMap 对象，请确认已正确引入百度地图 JS SDK',
    }
  }
  const at = toBd09Point({ lng: start.longitude, lat: start.latitude })
  const found = await new Promise<BaiduAddress | null>(resolve =>
    new api.Geocoder().getLocation(new api.Point(at.lng, at.lat), resolve),
  )
  if (!found) return { ...start, address: '定位失败：百度逆地理解析返回为空' }

  const { province = '', city = '', district = '', street = '', streetNumber = '' } = found.addressComponents
  const [nearest] = [...(found.surroundingPois ?? [])].sort(
    (a, b) => distance(at, a.point) - distance(at, b.point),
  )
  return simplified({
    ...start,
    city: city || province,
    area: district,
    street: street + streetNumber,
    address: nearest?.address || found.address,
    name: nearest?.title ?? '',
  })
}

const unknownProvider = (provider: string) => new Error(`未知 provider: ${provider}`)

export interface PlaceQuery {
  provider?: string
  /** Longitude and latitude, in GCJ-02. */
  coord: number[]
  /** Metres around the point. */
  radius?: number
}

/** What lies at a point, as the page's web map tells it. */
export async function getLocationWx({ provider = 'baidu', coord, radius = 1000 }: PlaceQuery) {
  const [longitude, latitude] = Array.isArray(coord) && coord.length === 2 ? coord : []
  if (longitude === undefined || latitude === undefined) throw new Error('coord 必须是 [lng, lat]')
  const start = { ...emptyLocation(), longitude, latitude }
  if (provider === 'gaode') return describeByAMap(start, radius)
  if (provider === 'baidu') return describeByBaidu(start)
  throw unknownProvider(provider)
}

const located = (point: MapPoint | null): LocationResult =>
  point
    ? { ...emptyLocation(), longitude: point.lng, latitude: point.lat }
    : { ...emptyLocation(), address: NO_SIGNAL }

async function locateByAMap(): Promise<LocationResult> {
  const { AMap } = page
  if (!AMap) return { ...emptyLocation(), address: '定位失败：未检测到高德 AMap SDK' }
  await new Promise<void>(resolve => AMap.plugin('AMap.Geolocation', resolve))
  return new Promise(resolve =>
    new AMap.Geolocation({ enableHighAccuracy: true, timeout: 10_000 }).getCurrentPosition((status, result) =>
      resolve(located(status === 'complete' ? result.position : null)),
    ),
  )
}

async function locateByBaidu(): Promise<LocationResult> {
  const api = page.BMapGL ?? page.BMap
  if (!api) return { ...emptyLocation(), address: '定位失败：未检测到百度地图 SDK' }
  const finder = new api.Geolocation()
  return new Promise(resolve =>
    finder.getCurrentPosition(result =>
      resolve(located(finder.getStatus() === 0 ? bd09ToGcj02(result.point) : null)),
    ),
  )
}

/** Where the device is, as the page's web map tells it. */
export async function getLocationH5({
  provider = 'baidu',
}: { provider?: string } = {}): Promise<LocationResult> {
  if (provider === 'gaode') return locateByAMap()
  if (provider === 'baidu') return locateByBaidu()
  throw unknownProvider(provider)
}
