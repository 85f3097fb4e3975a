/** Values as detail screens show them. */
import { formatTime_, type TimeInput } from './time'

/** A dash stands for what a record lacks. */
export const orDash = (value?: string | number | null): string => String(value || '--')

export const timeText = (time?: TimeInput, pattern = 'yyyy-MM-DD HH:mm'): string =>
  orDash(formatTime_(time, pattern, 'page'))

/** A name with how many there are of it, once that is known. */
export const withCount = (name: string, count?: number): string =>
  count === undefined ? name : `${name}(${count})`
