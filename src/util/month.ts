/** The days of a month as a calendar shows them: whole weeks from Monday on. Days are YYYY-MM-DD. */
import { formatTime_, type TimeInput } from './time'

export interface DayCell {
  day: number
  date: string
  /** A neighbour's day fills the first or the last week. */
  type: 'month' | 'other'
}

export const weekdays = ['一', '二', '三', '四', '五', '六', '日']

/** Today when no time is given. */
export const dayOf = (time?: TimeInput): string => formatTime_(time, 'YYYY-MM-DD')

const partsOf = (date: string) => date.split('-').map(Number) as [number, number, number]

/** The first day of the month so many months away. */
export function monthFrom(date: string, steps: number): string {
  const [year, month] = partsOf(date)
  return dayOf(new Date(year, month - 1 + steps, 1))
}

/** The same weekday so many weeks away. */
export function weekFrom(date: string, steps: number): string {
  const [year, month, day] = partsOf(date)
  return dayOf(new Date(year, month - 1, day + 7 * steps))
}

export const isSameMonth = (one: string, other: string): boolean => one.slice(0, 7) === other.slice(0, 7)

export function weeksOfMonth(date: string): DayCell[][] {
  const [year, month] = partsOf(date)
  const lead = (new Date(year, month - 1, 1).getDay() + 6) % 7
  const days = new Date(year, month, 0).getDate()

  function cell(index: number): DayCell {
    const day = new Date(year, month - 1, 1 + index - lead)
    return { day: day.getDate(), date: dayOf(day), type: day.getMonth() === month - 1 ? 'month' : 'other' }
  }
  return Array.from({ length: Math.ceil((lead + days) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, day) => cell(week * 7 + day)),
  )
}

export const weekOf = (date: string): DayCell[] =>
  weeksOfMonth(date).find(week => week.some(cell => cell.date === date)) ?? []
