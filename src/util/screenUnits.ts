/** Sizes are told in units of which 750 are the width of the screen; styles are written for 375 px. */
const UNITS_PER_PIXEL = 2

const SIZE = /^\s*(-?[\d.]+)(?:rpx)?\s*$/

/** The length that a style takes. What is no bare size, such as "auto" or "50%", comes back as it is. */
export function toLength(size: number | string): string {
  const units = SIZE.exec(String(size))?.[1]
  return units ? `${Number(units) / UNITS_PER_PIXEL}px` : String(size)
}
