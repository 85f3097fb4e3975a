/** Where a video comes from, and how much of it was played. */
import { withQuery } from '@/shell/address'

export interface PlayInfo {
  videoBase: {
    coverURL?: string
    /** Seconds. */
    duration?: number
  }
  /** One address for each definition; "OD" is the film as it was uploaded. */
  playInfoList: { definition: string; playURL: string }[]
}

/** The film as it was uploaded is played only where there is no other. */
const films = ({ playInfoList }: PlayInfo) =>
  playInfoList.length > 1 ? playInfoList.filter(({ definition }) => definition !== 'OD') : playInfoList

export const filmAddress = (info: PlayInfo): string => films(info)[0]?.playURL ?? ''

/** Seconds from the start, for the per cent that were played before. */
export const startTime = (rate: number | string | null | undefined, duration = 0): number =>
  (Math.trunc(Number(rate)) / 100) * duration || 0

/** Whole per cent; nothing as long as the length is not known. */
export function playedRate(seconds: number, duration = 0): number | undefined {
  const rate = Math.floor((seconds / duration) * 100)
  return duration > 0 && isFinite(duration) && rate >= 0 ? Math.min(rate, 100) : undefined
}

/** The page of another player, which lets its user choose the definition. */
export function playerAddress(page: string, info: PlayInfo, time: number): string {
  const { playInfoList, videoBase } = info
  const definitions = Object.fromEntries(films(info).map(({ definition, playURL }) => [definition, playURL]))
  const url = playInfoList.length > 1 ? JSON.stringify(definitions) : filmAddress(info)
  return withQuery(page, { url, cover: videoBase.coverURL, time })
}
