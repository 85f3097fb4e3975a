/** The ranges of days that filters offer at one tap. */
import { get1MonthBefor, get3MonthBefor, getDay, today } from './time'

export interface TimeRange {
  startTime: string
  endTime: string
}

/** How a range came about: by a quick choice, or empty by days of the user's own. */
export type QuickRange = 1 | 'yesterday' | 7 | 30 | 90 | ''

const startOf = (day: string) => `${day} 00:00:00`
const endOf = (day: string) => `${day} 23:59:59`

const ranges: Record<QuickRange, () => TimeRange> = {
  1: () => ({ startTime: startOf(today()), endTime: endOf(today()) }),
  yesterday: () => ({ startTime: startOf(getDay(-1)), endTime: endOf(getDay(-1)) }),
  7: () => ({ startTime: startOf(getDay(-7)), endTime: endOf(today()) }),
  30: () => ({ startTime: get1MonthBefor(today()), endTime: endOf(today()) }),
  90: () => ({ startTime: get3MonthBefor(today()), endTime: endOf(today()) }),
  '': () => ({ startTime: '', endTime: '' }),
}

export const quickRange = (range: QuickRange): TimeRange => ranges[range]()
