/** The looks of labels, tags and avatars. */
import { JSONparse } from './data'

export interface LabelStyle {
  fontSize?: number | string
  fontWeight?: number | string
  color?: string
  customWidth?: number | string
}

/** The style that the company gave a field's label; its width counts where the layout has one. */
export function getFormStyle(
  style: LabelStyle | string | null | undefined,
  layout?: { width?: unknown },
): Record<string, string> {
  const { fontSize, fontWeight, color, customWidth } = JSONparse<LabelStyle | null>(style) || {}
  return {
    ...(fontSize && { 'font-size': `${parseFloat(String(fontSize))}px` }),
    ...(fontWeight && { 'font-weight': String(fontWeight) }),
    ...(color && { color }),
    ...(customWidth && layout?.width ? { width: `${customWidth}%` } : {}),
  }
}

const tagColours = ['b8d900', 'ff8911', 'e03636', '3290f9', '9c2189', '1dbaae', 'febc08', '6c5ac9']

/** The colour of a tag, without "#"; tags are counted from 1. */
export const getTagcol = (index?: number | string | null): string | undefined =>
  tagColours[Number(index || 1) - 1]

const avatarColours = ['#3093fd', '#10c6b3', '#6c5ac9', '#ff9500', '#ff644c']

/** The ground of an avatar without a picture: always the same for one id. */
export function getRandomColor(id?: string | number | null): string {
  // ids have more digits than a number keeps, and the last one tells the remainder by 5
  const lastDigit = /^\d*(\d)/.exec(String(id))?.[1]
  return avatarColours[Number(lastDigit ?? 0) % avatarColours.length]!
}
