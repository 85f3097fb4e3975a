/** The map of AMap or Baidu as the ground below what the app draws: it shows where it is told, and takes no touch. */
import { loadBaiduMap, type MapProvider } from '@/common/webMap'
import type { MapPoint } from '@/util/map'

export interface MapGround {
  show(centre: MapPoint, zoom: number): void
  remove(): void
}

interface AMapMap {
  setZoomAndCenter(zoom: number, centre: [number, number], immediately: boolean): void
  destroy(): void
}

interface BaiduMap {
  centerAndZoom(centre: MapPoint, zoom: number): void
}

/** What the makers' scripts leave on the page. */
const page = globalThis as {
  AMap?: { Map: new (element: HTMLElement, options: object) => AMapMap }
  BMap?: {
    Map: new (element: HTMLElement, options: object) => BaiduMap
    Point: new (lng: number, lat: number) => MapPoint
  }
}

function groundOfAMap(element: HTMLElement): MapGround {
  const map = new page.AMap!.Map(element, { viewMode: '2D', animateEnable: false })
  return {
    show: ({ lng, lat }, zoom) => map.setZoomAndCenter(zoom, [lng, lat], true),
    remove: () => map.destroy(),
  }
}

function groundOfBaidu(element: HTMLElement): MapGround {
  const { Map, Point } = page.BMap!
  const map = new Map(element, { enableMapClick: false })
  return {
    show: ({ lng, lat }, zoom) => map.centerAndZoom(new Point(lng, lat), zoom),
    remove: () => element.replaceChildren(),
  }
}

export interface GroundSource {
  provider: MapProvider
  key: string
  /** AMap's security code. */
  code?: string
}

/** Rejects where the map can't be had, as without the internet. */
export async function loadGround(
  element: HTMLElement,
  { provider, key, code }: GroundSource,
): Promise<MapGround> {
  const isLoaded = provider === 'baidu' ? page.BMap : page.AMap
  if (!isLoaded) await loadBaiduMap(key, provider, code)
  return provider === 'baidu' ? groundOfBaidu(element) : groundOfAMap(element)
}
