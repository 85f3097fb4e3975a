/**
 * Points on Chinese maps. The app stores and sends GCJ-02; Baidu's maps shift it once more, to BD-09.
 */
export type MapPoint = {
  lng: number
  lat: number
}

const X_PI = (Math.PI * 3000) / 180

/**
 * Takes the pair as a flat vector, stretches and turns it by tiny waves, then shifts both axes.
 */
export function toBd09Point({ lng, lat }: MapPoint): MapPoint {
  const radius = Math.hypot(lng, lat) + 0.00002 * Math.sin(lat * X_PI)
  const angle = Math.atan2(lat, lng) + 0.000003 * Math.cos(lng * X_PI)
  return { lng: radius * Math.cos(angle) + 0.0065, lat: radius * Math.sin(angle) + 0.006 }
}

/**
 * Undoes the steps in reverse, so the shift comes off first. The waves are taken from the BD-09
 * position, which makes the way back very close but not exact.
 */
export function bd09ToGcj02(point: MapPoint): MapPoint {
  const lng = point.lng - 0.0065
  const lat = point.lat - 0.006
  const radius = Math.hypot(lng, lat) - 0.00002 * Math.sin(lat * X_PI)
  const angle = Math.atan2(lat, lng) - 0.000003 * Math.cos(lng * X_PI)
  return { lng: radius * Math.cos(angle), lat: radius * Math.sin(angle) }
}

const EARTH_RADIUS = 6371
const radians = (degrees: number) => (degrees * Math.PI) / 180

/** Kilometres along the surface. */
export function distance(from: MapPoint, to: MapPoint): number {
  const half = (a: number, b: number) => Math.sin(radians(b - a) / 2) ** 2
  const chord =
    half(from.lat, to.lat) + Math.cos(radians(from.lat)) * Math.cos(radians(to.lat)) * half(from.lng, to.lng)
  // A quarter of the equator gives a chord of 0.5, hence 2 * 6371 * π / 4, about 10,008 km.
  return 2 * EARTH_RADIUS * Math.asin(Math.sqrt(chord))
}
