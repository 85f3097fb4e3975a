/** What a list can be narrowed by, told as sections. `FilterSheet` draws them. */
import { JSONparse } from './data'
import type { DefineFormVo } from './defineForm/model'
import { quickRange, type QuickRange } from './timeRanges'

export interface Chip {
  id: string
  name: string
  /** Chips of one group stand under its name. */
  group?: string
}

/** Those of a function are asked for when the sheet opens, until they have come. */
export type Chips = readonly Chip[] | (() => Promise<readonly Chip[]>)

/** By section: ids, the ends of a range, or a single text. */
export type Chosen = Partial<Record<string, string[]>>

/** What a section asks with. */
export type FilterWidget =
  | { kind: 'one'; chips: Chips; /** A second tap takes nothing back. */ always?: true }
  | { kind: 'several'; chips: Chips; /** Sent in the order of the taps. */ asTapped?: true }
  | { kind: 'staff'; placeholder: string; /** Only those whom this scope takes in. */ scope?: string }
  | { kind: 'branches'; placeholder: string }
  | { kind: 'records'; placeholder: string; /** The kind of record that is offered. */ type: FilteredRecord }
  | { kind: 'inputs'; placeholders?: string[]; unit?: string; isNumber?: true }
  | { kind: 'address'; /** The country, and the levels below it. */ levels: DefineFormVo[] }
  | {
      kind: 'range'
      /** Fewer ranges, and days only for those who ask for their own: one of them will do. */
      isShort?: true
      /** These days are there from the start, until a range is chosen. */
      startsWithDays?: true
      /** Whoever asks for their own begins with those that stand. */
      keepsDays?: true
      /** The years to choose from begin here. */
      firstYear?: number
    }
  | { kind: 'scope' | 'days' | 'region' | 'tags' }

interface FilteredRecord {
  value: string
  name: string
}

export type FilterSection = FilterWidget & {
  /** Keeps the choice. */
  key: string
  /** Without one the section goes on with that above it. */
  title?: string
  /** Chosen from the start. */
  start?: string[]
  disabled?: boolean
  /** Puts right, on confirmation, what makes no sense. */
  settle?: (values: string[]) => string[]
  /** Shown only then. */
  when?: (chosen: Chosen) => boolean
  /** The members of the request that take the texts one by one. Without them `key` takes them as a list. */
  members?: string[]
  /** What else the request is told. */
  send?: (values: string[], chosen: Chosen) => object
}

export const startOf = (sections: readonly FilterSection[]): Chosen =>
  Object.fromEntries(sections.flatMap(({ key, start }) => (start ? [[key, start]] : [])))

/** What a box for numbers takes of a text: its digits, and the first point. */
export function numberTyped(text: string): string {
  const [whole = '', ...rest] = text.replace(/[^\d.]/g, '').split('.')
  return rest.length ? `${whole}.${rest.join('')}` : whole
}

function settle(section: FilterSection, chosen: string[]): string[] {
  const isTyped = section.kind === 'inputs' && section.isNumber
  // nobody has gone on after the point
  const values = isTyped ? chosen.map(text => text.replace(/\.$/, '')) : chosen
  return section.settle?.(values) ?? values
}

/** The quick choice that a range came from. It stands behind the ends; most are numbers of days. */
export const quickChoice = ([, , choice = '']: string[]): QuickRange =>
  (Number(choice) || choice) as QuickRange

/** What was chosen before today: quick ranges have moved on since. The same object where there are none. */
export function asOfToday(sections: readonly FilterSection[], chosen: Chosen): Chosen {
  const moved = sections.flatMap(({ kind, key }): [string, string[]][] => {
    const values = chosen[key] ?? []
    const choice = quickChoice(values)
    // it may stand there as a mere offer, without days
    if (kind !== 'range' || !choice || !values[0]) return []
    const { startTime, endTime } = quickRange(choice)
    return [[key, [startTime, endTime, String(choice)]]]
  })
  return moved.length ? { ...chosen, ...Object.fromEntries(moved) } : chosen
}

/** What was chosen, once it is confirmed. */
export const settled = (sections: readonly FilterSection[], chosen: Chosen): Chosen => ({
  ...chosen,
  ...Object.fromEntries(
    sections.flatMap(section => {
      const values = chosen[section.key]
      return values ? [[section.key, settle(section, values)]] : []
    }),
  ),
})

/** What is still to be chosen before the choices can count; an empty text when nothing is. */
export function complaintOf(sections: readonly FilterSection[], chosen: Chosen): string {
  for (const section of sections) {
    if (section.kind !== 'range' || section.isShort) continue
    const [start, end] = chosen[section.key] ?? []
    if (Boolean(start) !== Boolean(end)) return start ? '请选择结束时间' : '请选择开始时间'
  }
  return ''
}

/** Records are kept with their names, which only their picker knows. */
const idsOf = (records: string[]): string[] =>
  records.map(record => JSONparse<{ id: string }>(record)?.id ?? '')

function sent(section: FilterSection, chosen: Chosen): object {
  const kept = chosen[section.key] ?? []
  const values = section.kind === 'records' ? idsOf(kept) : kept
  if (section.send) return section.send(values, chosen)
  if (!section.members) return { [section.key]: values }
  return Object.fromEntries(section.members.map((member, index) => [member, values[index] ?? '']))
}

/** What the request of a list is told of the choices. */
export const filterRecord = (sections: readonly FilterSection[], chosen: Chosen): Record<string, unknown> =>
  Object.assign({}, ...sections.map(section => sent(section, chosen)))

/** The titles of the sections in which something was chosen that did not stand there from the start. */
export function narrowedBy(
  sections: readonly FilterSection[],
  chosen: Chosen,
  start: Chosen = startOf(sections),
): string[] {
  const textOf = (values: string[] = []) => values.filter(Boolean).join()
  const isNew = ({ key }: FilterSection) =>
    chosen[key]?.some(Boolean) && textOf(chosen[key]) !== textOf(start[key])
  return [...new Set(sections.filter(isNew).flatMap(({ title }) => title ?? []))]
}

/** The sections that have something to choose now; `loaded` holds the chips that came from the server. */
export const shownSections = (
  sections: readonly FilterSection[],
  chosen: Chosen,
  loaded: Partial<Record<string, readonly Chip[]>> = {},
): { section: FilterSection; chips: readonly Chip[] }[] =>
  sections
    .filter(({ when }) => when?.(chosen) ?? true)
    .map(section => {
      if (!('chips' in section)) return { section, chips: [] }
      return { section, chips: Array.isArray(section.chips) ? section.chips : (loaded[section.key] ?? []) }
    })
    .filter(({ section, chips }) => chips.length > 0 || !('chips' in section))

/** What a list is narrowed by, for those who find nothing in it. */
export const conditionNames = (keyword: string, titles: readonly string[]): string[] =>
  keyword ? [`“${keyword}”`, ...titles] : [...titles]
