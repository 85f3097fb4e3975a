/** The days of a month as a calendar shows them: whole weeks from Monday on. */
import { formatTime_ } from './time'

export interface DayCell {
  day: number
  /** YYYY-MM-DD */
  date: string
  /** A neighbour's day fills the first or the last week. */
  type: 'month' | 'other'
}

export const weekdays = ['一', '二', '三', '四', '五', '六', '日']

const DAY = 'YYYY-MM-DD'

export const dayOf = (time: string | number | Date): string => formatTime_(time, DAY)

export const today = (): string => dayOf(new Date())

/** The first day of the month so many months away from a day's. */
export function monthFrom(date: string, steps: number): string {
  const [year = 0, month = 1] = date.split('-').map(Number)
  return dayOf(new Date(year, month - 1 + steps, 1))
}

export function weeksOfMonth(date: string): DayCell[][] {
  const [year = 0, month = 1] = date.split('-').map(Number)
  const first = new Date(year, month - 1, 1)
  const lead = (first.getDay() + 6) % 7
  const days = new Date(year, month, 0).getDate()
  const weeks = Math.ceil((lead + days) / 7)
  const cell = (index: number): DayCell => {
    const day = new Date(year, month - 1, 1 + index - lead)
    return { day: day.getDate(), date: dayOf(day), type: day.getMonth() === month - 1 ? 'month' : 'other' }
  }
  return Array.from({ length: weeks }, (_, week) =>
    Array.from({ length: 7 }, (_, day) => cell(week * 7 + day)),
  )
}
