export interface Position {
  longitude: number
  latitude: number
}

const RADIUS = 6378245
const ECCENTRICITY = 0.006693421622965943
const { PI, sin, cos, sqrt, abs } = Math

const isInChina = ({ longitude, latitude }: Position): boolean =>
  longitude > 72.004 && longitude < 137.8347 && latitude > 0.8293 && latitude < 55.8271

/** The wave that both shifts share. */
const wave = (x: number): number => ((sin(6 * x * PI) + sin(2 * x * PI)) * 40) / 3

function shiftNorth(x: number, y: number): number {
  const plane = -100 + 2 * x + 3 * y + 0.2 * y * y + 0.1 * x * y + 0.2 * sqrt(abs(x))
  const waves =
    20 * sin(y * PI) + 40 * sin((y / 3) * PI) + 160 * sin((y / 12) * PI) + 320 * sin((y * PI) / 30)
  return plane + wave(x) + (waves * 2) / 3
}

function shiftEast(x: number, y: number): number {
  const plane = 300 + x + 2 * y + 0.1 * x * x + 0.1 * x * y + 0.1 * sqrt(abs(x))
  const waves =
    20 * sin(x * PI) + 40 * sin((x / 3) * PI) + 150 * sin((x / 12) * PI) + 300 * sin((x / 30) * PI)
  return plane + wave(x) + (waves * 2) / 3
}

/** From the datum of satellites to that of Chinese maps, which is shifted by some hundred metres. */
export function toGcj02(position: Position): Position {
  if (!isInChina(position)) return position
  const { longitude, latitude } = position
  const x = longitude - 105
  const y = latitude - 35
  const angle = (latitude / 180) * PI
  const flattening = 1 - ECCENTRICITY * sin(angle) ** 2
  const degreesNorth = ((RADIUS * (1 - ECCENTRICITY)) / flattening ** 1.5 / 180) * PI
  const degreesEast = ((RADIUS / sqrt(flattening)) * cos(angle) * PI) / 180
  return {
    longitude: longitude + shiftEast(x, y) / degreesEast,
    latitude: latitude + shiftNorth(x, y) / degreesNorth,
  }
}

export function getPosition(timeout: number): Promise<Position> {
  return new Promise((resolve, reject) => {
    if (!navigator.geolocation) throw new DOMException('This browser has no position', 'NotSupportedError')
    navigator.geolocation.getCurrentPosition(
      ({ coords: { longitude, latitude } }) => resolve(toGcj02({ longitude, latitude })),
      ({ code, PERMISSION_DENIED, message }) =>
        reject(new DOMException(message, code === PERMISSION_DENIED ? 'NotAllowedError' : 'NetworkError')),
      { enableHighAccuracy: true, timeout },
    )
  })
}
