/** Dates and durations, read and written in the user's local time. */
import dayjs from 'dayjs'
import 'dayjs/locale/zh-cn'
import { startOfToday } from '@/shell/day'

// weeks run from Monday to Sunday
dayjs.locale('zh-cn')

export type TimeInput = Date | number | string | null | undefined

const DATE = 'YYYY-MM-DD'
const DATE_TIME = 'YYYY-MM-DD HH:mm:ss'
const MIDNIGHT = 'YYYY-MM-DD 00:00:00'

const LOCAL_TIME =
  /^\s*(\d{4})[-/](\d{1,2})(?:[-/](\d{1,2}))?(?:[ T]+(\d{1,2}):(\d{1,2})(?::(\d{1,2})(?:\.\d+)?)?)?\s*$/
const ZONED_TIME = /^\d{4}-\d\d-\d\dT.*(?:Z|[+-]\d\d:?\d\d)$/

/**
 * Reads a time: `null` when none was given, an invalid date when it can't be read. Whether a text of digits
 * alone counts as epoch milliseconds is the caller's choice.
 */
export function toDate(input: TimeInput, { digits = true } = {}): Date | null {
  if (!input) return null
  if (typeof input !== 'string') return new Date(input)
  if (digits && /^\d+$/.test(input)) return new Date(Number(input))
  const parts = LOCAL_TIME.exec(input)
  if (parts) return localDate(parts)
  // an iPhone reads the zone only with its colon
  return new Date(ZONED_TIME.test(input) ? input.replace(/([+-]\d\d)(\d\d)$/, '$1:$2') : NaN)
}

function localDate([, year, month, day = '1', hours = '0', minutes = '0', seconds = '0']: string[]): Date {
  const date = new Date(Number(year), Number(month) - 1, Number(day))
  if (date.getMonth() !== Number(month) - 1) return new Date(NaN)
  date.setHours(Number(hours), Number(minutes), Number(seconds))
  return date
}

/** Callers write the year as `yyyy` too, which the date library takes for plain text. */
const write = (time: Date | null, pattern: string): string =>
  dayjs(time).format(pattern.replace(/\[[^\]]*]|yyyy/g, part => (part === 'yyyy' ? 'YYYY' : part)))

interface Calendar {
  today: string
  yesterday: string
  tomorrow: string
  /** Up to six days away. */
  near: string
  other: string
}

function onCalendar(input: TimeInput, patterns: Calendar): string {
  const time = toDate(input, { digits: false })
  const days = dayjs(time).startOf('day').diff(startOfToday(), 'day')
  const names: Record<string, string> = {
    '0': patterns.today,
    '-1': patterns.yesterday,
    '1': patterns.tomorrow,
  }
  return write(time, names[days] ?? (Math.abs(days) <= 6 ? patterns.near : patterns.other))
}

function period(input: TimeInput, unit: 'month' | 'week', pattern = DATE_TIME): [string, string] {
  const time = dayjs(toDate(input))
  return [write(time.startOf(unit).toDate(), pattern), write(time.endOf(unit).toDate(), pattern)]
}

function dayOfWeek(input: TimeInput, index = 0): Date {
  const time = dayjs(toDate(input, { digits: false }))
  const monday = time.subtract((time.day() + 6) % 7, 'day')
  return monday.add(index, 'day').toDate()
}

const named = { today: '[今天] HH:mm', yesterday: '[昨天] HH:mm:ss', tomorrow: '[明天] HH:mm:ss' }
const withSeconds = { ...named, near: 'MM月DD日 HH:mm:ss', other: 'MM月DD日 HH:mm:ss' }
const toTheMinute = { ...named, near: 'M月DD日 HH:mm', other: 'M月DD日 HH:mm' }
const shortWhenFar = { ...toTheMinute, other: 'YYYY/MM/DD' }
const daysOnly = {
  today: '[今天]',
  yesterday: '[昨天] ',
  tomorrow: '[明天]',
  near: 'YYYY年 M月DD日',
  other: 'YYYY年 M月DD日',
}

const modes: Record<string, (input: TimeInput, option?: never) => unknown> = {
  calendar: (input: TimeInput) => onCalendar(input, withSeconds),
  calendar1: (input: TimeInput) => onCalendar(input, toTheMinute),
  calendar2: (input: TimeInput) => onCalendar(input, shortWhenFar),
  calendar3: (input: TimeInput) => onCalendar(input, daysOnly),
  calendar4: (input: TimeInput) =>
    input ? write(toDate(input, { digits: false }), 'YYYY-M-DD HH:mm') : '--',
  /** A duration in seconds. */
  int: (input: TimeInput) => s_to_HMS(Number(input)),
  /** Epoch milliseconds. */
  stamp: (input: TimeInput) => toDate(input, { digits: false })?.getTime() ?? NaN,
  /** The day with this index, 0 for Monday, of the week that holds the time. */
  weekday: dayOfWeek,
  month: (input: TimeInput, pattern?: string) => period(input, 'month', pattern),
  week: (input: TimeInput, pattern?: string) => period(input, 'week', pattern),
}

export function formatTime_(time: TimeInput, mode: 'stamp'): number
export function formatTime_(time: TimeInput, mode: 'weekday', index: number): Date
export function formatTime_(time: TimeInput, mode: 'month' | 'week', pattern?: string): [string, string]
/**
 * A time by a named mode, or written with a pattern. With a pattern, an unreadable time gives an empty text,
 * and no time is taken as now, except on a page that shows a record's time: there it stays empty.
 */
export function formatTime_(time?: TimeInput, mode?: string, option?: 'page'): string
export function formatTime_(input?: TimeInput, mode = '', option?: unknown): unknown {
  if (Object.hasOwn(modes, mode)) return modes[mode]!(input, option as never)
  const time = toDate(input)
  if (!time && option === 'page') return ''
  return Number.isNaN(time?.getTime()) ? '' : write(time ?? new Date(), mode || DATE_TIME)
}

/** A day as it is sent: the stored time stands for as long as its day does, and another day begins at midnight. */
export const timeOnDay = (day: string, stored?: TimeInput): string =>
  formatTime_(formatTime_(stored, DATE, 'page') === day ? stored : day)

export const timestampToTimeM = (seconds: number): string => write(new Date(seconds * 1000), DATE_TIME)

export const dateToTimestamp = (text: string): number => formatTime_(text, 'stamp')

/** The date so many days from now, by the calendar: a day may have an hour more or less. */
export const getDay = (days: number): string => dayjs(startOfToday()).add(days, 'day').format(DATE)

/** Whatever is made of it follows to the next day, as do the names of days. */
export const today = (): string => getDay(0)

/** The same day one month earlier, or that month's last day. */
export const get1MonthBefor = (date: string): string =>
  dayjs(toDate(date)).subtract(1, 'month').format(MIDNIGHT)

/** The same day three months earlier; days that the month lacks carry over into the next one. */
export function get3MonthBefor(date: string): string {
  const time = toDate(date) ?? new Date(NaN)
  return write(new Date(time.getFullYear(), time.getMonth() - 3, time.getDate()), MIDNIGHT)
}

/** Whole minutes from one time to another. */
export function timeDiff(from: TimeInput, to: TimeInput): number | undefined {
  const [start, end] = [toDate(from), toDate(to)]
  if (!start || !end) return undefined
  const seconds = Math.floor(end.getTime() / 1000) - Math.floor(start.getTime() / 1000)
  return Math.round(seconds / 60)
}

function clock(seconds: number): [string, string, string] {
  const whole = Math.floor(seconds) || 0
  const parts = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60]
  return parts.map(part => String(part).padStart(2, '0')) as [string, string, string]
}

/** Hours, minutes and seconds of a duration; whole days are dropped. */
export function s_to_HMS(seconds: number): string
export function s_to_HMS(seconds: number, mode: 'arr'): [string, string, string]
export function s_to_HMS(seconds: number, mode?: 'arr'): string | string[] {
  const parts = clock(seconds % 86_400)
  return mode === 'arr' ? parts : parts.join(':')
}

/** Hours, minutes and seconds that are left, however many hours. */
export const countDown = (seconds: number): string => clock(seconds).join(':')
