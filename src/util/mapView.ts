/** A flat map behind a window: which point of the earth stands where in it. */
import type { MapPoint } from './map'

export interface MapView {
  centre: MapPoint
  zoom: number
}

/** Pixels right of the window's middle, and below it. */
export interface Offset {
  x: number
  y: number
}

/** Pixels of the whole earth at zoom 0, in the scale of AMap; Baidu counts its zoom in metres. */
export const AMAP_SCALE = 256
export const BAIDU_SCALE = 40_075_017 / 2 ** 18

/** On a square of 1. */
const project = ({ lng, lat }: MapPoint): Offset => {
  const sine = Math.sin((lat * Math.PI) / 180)
  return { x: lng / 360 + 0.5, y: 0.5 - Math.atanh(sine) / (2 * Math.PI) }
}

const unproject = ({ x, y }: Offset): MapPoint => ({
  lng: (x - 0.5) * 360,
  lat: (Math.asin(Math.tanh((0.5 - y) * 2 * Math.PI)) * 180) / Math.PI,
})

const pixelsOfEarth = ({ zoom }: MapView, scale: number): number => scale * 2 ** zoom

export function offsetOf(point: MapPoint, view: MapView, scale = AMAP_SCALE): Offset {
  const [at, centre, size] = [project(point), project(view.centre), pixelsOfEarth(view, scale)]
  return { x: (at.x - centre.x) * size, y: (at.y - centre.y) * size }
}

export function pointAt({ x, y }: Offset, view: MapView, scale = AMAP_SCALE): MapPoint {
  const [centre, size] = [project(view.centre), pixelsOfEarth(view, scale)]
  return unproject({ x: centre.x + x / size, y: centre.y + y / size })
}
