/** Dates that are chosen part by part, as exact as a field asks for. */
import { formatTime_ } from './time'

export const dateUnits = ['年', '月', '日', '时', '分', '秒']

const FIRST_YEAR = 1900
const LAST_YEAR = 2100

/** How many parts a date has: the day alone unless its format asks for less or more. */
const partCounts: Record<string, number> = { 'Y-m': 2, 'Y-m-d H:i': 5, 'Y-m-d H:i:s': 6 }

const EXACT = 'YYYY-MM-DD HH:mm:ss'

const twoDigits = (number: number) => String(number).padStart(2, '0')

/** Year, month, day … of a date; of the present moment when there is none. */
export function datePartsOf(date: string, dateFormat = ''): string[] {
  const exact = formatTime_(date, EXACT) || formatTime_('', EXACT)
  return exact.split(/\D/).slice(0, partCounts[dateFormat] ?? 3)
}

export const joinDateParts = ([year, month, day, ...time]: string[]): string =>
  [[year, month, day].filter(Boolean).join('-'), time.join(':')].filter(Boolean).join(' ')

/** Where the years to choose from begin: no later than the one that is held. */
export const firstYearOf = (parts: string[], firstYear = FIRST_YEAR): number =>
  Math.min(firstYear, Number(parts[0]))

const daysIn = ([year, month]: string[]) => new Date(Number(year), Number(month), 0).getDate()

/** A month that lacks the day takes its last one. */
export const withinMonth = (parts: string[]): string[] =>
  parts.map((part, index) => (index === 2 && Number(part) > daysIn(parts) ? String(daysIn(parts)) : part))

const range = (first: number, length: number) =>
  Array.from({ length }, (_, index) => twoDigits(first + index))

/** What each part may become: a month offers the days that it has. */
export function datePartOptions(
  parts: string[],
  firstYear = FIRST_YEAR,
): { value: string; text: string }[][] {
  const ranges = [
    range(firstYear, LAST_YEAR - firstYear + 1),
    range(1, 12),
    range(1, daysIn(parts)),
    range(0, 24),
    range(0, 60),
    range(0, 60),
  ]
  return parts.map((_, index) => ranges[index]!.map(value => ({ value, text: value + dateUnits[index] })))
}
