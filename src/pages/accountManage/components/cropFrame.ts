/** Where a picture lies behind the square through which it is cut. */
export interface Placement {
  /** Pixels on the screen for each pixel of the picture. */
  scale: number
  /** From the middle of the frame to the middle of the picture, in pixels on the screen. */
  x: number
  y: number
}

export interface Size {
  width: number
  height: number
}

/** How far the picture can be magnified beyond the scale at which it fills the frame. */
const MAX_ZOOM = 8

const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/** The picture fills the frame, whatever the fingers ask for. */
export function keepFilled({ scale, x, y }: Placement, { width, height }: Size, frame: number): Placement {
  const least = frame / Math.min(width, height)
  const kept = clamp(scale, least, least * MAX_ZOOM)
  const spareX = (width * kept - frame) / 2
  const spareY = (height * kept - frame) / 2
  return { scale: kept, x: clamp(x, -spareX, spareX), y: clamp(y, -spareY, spareY) }
}

/** Magnifies around a point of the frame, given from its middle: what lies there stays there. */
export function zoomAt({ scale, x, y }: Placement, factor: number, at: { x: number; y: number }): Placement {
  return { scale: scale * factor, x: at.x + (x - at.x) * factor, y: at.y + (y - at.y) * factor }
}

/** The part of the picture that shows in the frame, in its own pixels. */
export function cutOut({ scale, x, y }: Placement, { width, height }: Size, frame: number) {
  const side = frame / scale
  return { left: width / 2 - x / scale - side / 2, top: height / 2 - y / scale - side / 2, side }
}
