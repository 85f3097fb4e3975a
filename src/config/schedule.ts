/** Schedules and work tasks: their states and levels, when one is overdue, what one is linked to. */
import { groupSignal } from '@/util/list'
import { formatTime_, type TimeInput } from '@/util/time'
import { getObjType } from './businessTypes'
import { frozen, vocabulary, type Vocabulary } from './vocabulary'

interface Named {
  name: string
  color: string
}

const choices = (table: Vocabulary<Named>) => Object.entries(table).map(([id, { name }]) => ({ id, name }))

const OPEN = 0
const DONE = 1
const OVERDUE = 2

/** By a record's `isComplete`. */
export const completeState = vocabulary<Named>({
  [OPEN]: { name: '未完成', color: '#A4B5CF' },
  [DONE]: { name: '已完成', color: '#8DCA37' },
  [OVERDUE]: { name: '已超时', color: '#E91C47' },
})

export const completeStateList = Object.keys(completeState)

const normal: Named = { name: '正常', color: '#30B4FF' }
const general: Named = { name: '一般', color: '#22CC81' }
const important: Named = { name: '重要', color: '#FFAB00' }
const emergency: Named = { name: '紧急', color: '#FB3E8A' }

/** By the `level` of a schedule. */
export const levelTag = vocabulary({ normal, general, important, emergency })
export const levelTagList = choices(levelTag)

/** By the `priority` of a work task. */
export const taskPriority = vocabulary({ 1: normal, 2: general, 3: important, 4: emergency })
export const taskPriorityList = choices(taskPriority)

/** How many milliseconds before its start a schedule reminds. */
export const reminderList = frozen([
  // a text, since the number 0 counts as an empty field
  { name: '开始时', value: '0' },
  { name: '5分钟前', value: 300_000 },
  { name: '10分钟前', value: 600_000 },
  { name: '15分钟前', value: 900_000 },
  { name: '30分钟前', value: 1_800_000 },
  { name: '1小时前', value: 3_600_000 },
  { name: '2小时前', value: 7_200_000 },
  { name: '1天前', value: 86_400_000 },
  { name: '2天前', value: 172_800_000 },
])

function durationText(seconds: number): string {
  const days = Math.floor(seconds / 86_400)
  const hours = Math.floor(seconds / 3600) % 24
  const minutes = Math.floor(seconds / 60) % 60
  const rest = seconds % 60
  if (days) return `${days}天${hours}小时${minutes}分`
  if (hours) return `${hours}小时${minutes}分`
  if (minutes) return `${minutes}分${rest ? `${rest}秒` : ''}`
  return `${rest}秒`
}

const inSeconds = (time: TimeInput) => Math.floor(formatTime_(time, 'stamp') / 1000)

/** A number of seconds in words. */
export function getTimeDiff(seconds: number): string
/** How far a time lies past its end, in words. */
export function getTimeDiff(end: TimeInput, now: TimeInput): string
export function getTimeDiff(start: TimeInput, end?: TimeInput): string {
  if (end) return `超时${durationText(Math.abs(inSeconds(end) - inSeconds(start)))}`
  return durationText(Math.max(0, Math.floor(Number(start))) || 0)
}

export interface Timed {
  endTime?: TimeInput
  isComplete?: number
  /** For how long the record is overdue, in words. */
  diffText?: string
}

/** Marks an open record that is past its end as overdue. */
export function timeoutCalculation(record: Timed, now = new Date()): string | undefined {
  if (record.isComplete !== DONE && inSeconds(record.endTime) < inSeconds(now)) {
    record.isComplete = OVERDUE
    record.diffText = getTimeDiff(record.endTime, now)
  }
  return record.diffText
}

interface Plan extends Timed {
  level?: string
}

/** A plan as it is shown now; it may lack what is usual. */
export function shownPlan<Stored extends Plan>(plan: Stored): Stored & Plan & { level: string } {
  const shown: Stored & Plan & { level: string } = {
    ...plan,
    level: plan.level || 'normal',
    isComplete: plan.isComplete || OPEN,
  }
  timeoutCalculation(shown)
  return shown
}

/** A business record to which a schedule is linked. */
export interface LinkedRecord {
  modularType: string
  modularId: string
  name?: string
}

export interface LinkGroup<Link extends LinkedRecord = LinkedRecord> {
  id: string
  modularType: string
  name: string | undefined
  modularId: string[]
  modularData: Link[]
}

/** A linked record on a chip: its kind, and its name. */
export const linkText = ({ modularType, name = '' }: Partial<LinkedRecord>): string =>
  `(${getObjType('data', modularType) ?? ''})${name}`

/** The linked records by their kind. Follow-ups have no name of their own. */
export const anModular = <Link extends LinkedRecord>(links: Link[]): LinkGroup<Link>[] =>
  groupSignal(links, 'modularType').map(({ type, list }) => {
    const name = getObjType('data', type)
    return {
      id: type,
      modularType: type,
      name,
      modularId: list.map(link => link.modularId),
      modularData: type === 'follow' ? list.map(link => ({ ...link, name: link.name || name })) : list,
    }
  })
