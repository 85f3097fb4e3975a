/** An amount that is paid in parts, and the days on which they fall due. */
import dayjs from 'dayjs'

/** A hundredth of the currency unit, where amounts are counted as exactly as the server keeps them. */
const CENT = 1000
const EXACT = 100

/**
 * Equal parts in whole hundredths: those that are left go to the first parts, a single one and whatever is smaller
 * to the last. Amounts are in thousandths, and the parts add up to exactly the whole.
 */
export function splitMoney(money: number, count: number): number[] {
  const whole = Math.round(money * EXACT)
  const share = Math.floor(whole / count / CENT) * CENT
  const rest = whole - share * count
  const larger = rest > CENT ? Math.floor(rest / CENT) : 0
  return Array.from({ length: count }, (_, index) => {
    const more = index < larger ? CENT : 0
    const end = index === count - 1 ? rest - larger * CENT : 0
    return (share + more + end) / EXACT
  })
}

export const cycleUnits = { day: '天', week: '周', month: '月', years: '年' } as const

export interface Cycle {
  /** The first day. */
  time: string
  /** So many units from one day to the next, as typed. */
  date: string
  type: keyof typeof cycleUnits
  /** So many days in all, as typed. */
  num: string
}

/** A month that is too short for its day has its last one in place of it. */
export function cycleDates({ time, date, type, num }: Cycle): string[] {
  const start = dayjs(time)
  const unit = type === 'years' ? 'year' : type
  return Array.from({ length: Number(num) }, (_, index) =>
    start.add(index * Number(date), unit).format('YYYY-MM-DD'),
  )
}

export const LAST_DAY = '3050-01-01'
/** More could not be read, nor drawn in time. */
const MOST_PERIODS = 360

/** What stands in the way of working the days out. */
export function cycleComplaint(cycle: Cycle): string {
  const { time, date, num } = cycle
  if (!time) return '请填写计划回款日期'
  if (!date) return '请填写间隔时间'
  if (!num) return '请填写计划回款条数'
  if (Number(num) > MOST_PERIODS) return `最多生成${MOST_PERIODS}期回款`
  const last = cycleDates(cycle).at(-1) ?? time
  return last.length === LAST_DAY.length && last <= LAST_DAY ? '' : '计划回款日期过晚'
}
