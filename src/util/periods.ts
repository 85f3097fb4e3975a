/** The periods that statistics are asked for, and the days of a week. */
import { formatTime_, type TimeInput } from './time'

type Span = [firstMonth: number, months: number]

const quarter = (month: number): number => month - (month % 3)

/** Where each period starts, given this month: in months from January of this year. */
const spans = {
  lastMonth: (month): Span => [month - 1, 1],
  month: (month): Span => [month, 1],
  nextMonth: (month): Span => [month + 1, 1],
  lastQuarter: (month): Span => [quarter(month) - 3, 3],
  quarter: (month): Span => [quarter(month), 3],
  nextQuarter: (month): Span => [quarter(month) + 3, 3],
  year: (): Span => [0, 12],
  /** The first half of this year. */
  lastYear: (): Span => [0, 6],
  /** The second half of this year. */
  nextYear: (): Span => [6, 6],
} satisfies Record<string, (month: number) => Span>

export type Period = keyof typeof spans

/** A number as a text of two digits. */
export const repairZero = (number: number): string => String(number).padStart(2, '0')

/**
 * The months of a period, and the year in which they lie, as the server expects them: this month and this year as
 * texts, and of the others those that need a zero.
 */
export function getTimeDataMonth(
  period: Period,
  today = new Date(),
): { month: (string | number)[]; year: string | number } {
  const [first, months] = spans[period](today.getMonth())
  const start = new Date(today.getFullYear(), first)
  const year = start.getFullYear()
  const sent = (month: number) => (month < 10 || period === 'month' ? repairZero(month) : month)
  return {
    month: Array.from({ length: months }, (_, index) => sent(start.getMonth() + index + 1)),
    year: year === today.getFullYear() ? String(year) : year,
  }
}

const SECOND = 1000

/** The first and the last second of a period. */
export function periodRange(period: Period, today = new Date()): { beginTime: string; endTime: string } {
  const [first, months] = spans[period](today.getMonth())
  const startOf = (month: number) => new Date(today.getFullYear(), month).getTime()
  return {
    beginTime: formatTime_(startOf(first)),
    endTime: formatTime_(startOf(first + months) - SECOND),
  }
}

/** The dates of the week that holds a day, from Monday on. */
export const cycle = (date: TimeInput): string[] =>
  Array.from({ length: 7 }, (_, index) => formatTime_(formatTime_(date, 'weekday', index), 'YYYY-MM-DD'))
