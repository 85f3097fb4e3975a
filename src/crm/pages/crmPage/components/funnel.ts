/** The stages of the sales process as they are drawn. */
import { getMoney } from '@/util/money'
import { orDash } from '@/util/shownText'

export interface StageCount {
  /** The stage's id. */
  objectId: string
  /** Its name. */
  value: string
  allCount?: number
  sumMoney?: number
  color?: string
}

/** The stages that end the process. */
export interface OpportunityProcess {
  processLose?: { id: string }
  processTrade?: { id: string }
}

export interface FunnelStage {
  name: string
  /** Beside the stage. */
  labelText: string
  /** Inside it. */
  centerText: string
  /** Of its upper edge; the next stage's is that of its lower one. */
  value: number
  color: string
}

/** The stages grow narrower by this, whatever they count; the last ends at this width. */
export const STEP = 10

const BLUE = [0x35, 0x86, 0xfa]
const GREEN = '#24DDB1'
const GREY = '#BECBDE'

/** Above 1 the blue grows darker. */
export const calculateAlpha = (step: number, count: number): number => 0.2 + (0.8 * (step + 2)) / count

/** The blue laid over white. */
export function hexToHexWithAlpha(factor: number): string {
  const mixed = BLUE.map(channel => Math.round(Math.round(255 * (1 - factor)) + channel * factor))
  const inRange = mixed.map(channel => Math.min(Math.max(channel, 0), 255))
  return `#${inRange.map(channel => channel.toString(16).padStart(2, '0')).join('')}`
}

export function toFunnel(
  stages: readonly StageCount[],
  { processLose, processTrade }: OpportunityProcess,
): FunnelStage[] {
  const colourOf = ({ objectId, color }: StageCount, place: number) => {
    if (color) return color
    if (objectId === processLose?.id) return GREY
    if (objectId === processTrade?.id) return GREEN
    return hexToHexWithAlpha(calculateAlpha(place, stages.length))
  }
  return stages.map((stage, place) => ({
    name: orDash(stage.value),
    labelText: `${orDash(stage.value)}:${stage.allCount ?? 0}`,
    centerText: `￥${getMoney(stage.sumMoney) || 0}`,
    value: STEP * (stages.length + 1 - place),
    color: colourOf(stage, place),
  }))
}
