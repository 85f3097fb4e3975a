/** Short ways to write into the books of a company. */
import dayjs from 'dayjs'
import { textOf } from '../../call.ts'
import type { Person } from '../../company.ts'
import { fieldOf, type Form } from '../forms.ts'
import { tables } from '../tables.ts'
import type { Columns, Row, Store } from '../store.ts'
import * as words from './words.ts'

export type Entry = string | number | string[]

const DAY = 'YYYY-MM-DD'
const SECOND = 'YYYY-MM-DD HH:mm:ss'

/** The hours between which the company works. */
const OPENING = 8
const CLOSING = 18

/** Told by the names of fields, options by their labels, money in yuan. */
export const valuesFrom = (form: Form | undefined, entries: Record<string, Entry | undefined>) =>
  Object.fromEntries(
    Object.entries(entries).flatMap(([systemField, entry]) => {
      const field = form && fieldOf(form, systemField)
      if (!field || entry === undefined || entry === '') return []
      const key = (label: string) =>
        field.formOptionVoList.find(option => option.value === label)?.identification ?? label
      const stored = {
        radio: () => key(String(entry)),
        checkbox: () => JSON.stringify([entry].flat().map(label => key(String(label)))),
        date_range: () => JSON.stringify(entry),
        amount: () => String(Math.round(Number(entry) * 1000)),
      }[field.formType]
      return [[field.id, stored?.() ?? String(entry)]]
    }),
  )

const latest = (...times: unknown[]): string => times.map(textOf).sort().at(-1)!

interface FollowSeed {
  at: string
  note: string
  type: Row
  contact?: Row
  nextContactTime?: string
}

export type Books = ReturnType<typeof openBooks>

export function openBooks(store: Store) {
  const { random, users } = store.company
  const sellers = users.filter(user => user.rights.includes('crm/customer/customer'))

  /** No later than now: all of today has happened in the part of it that is over, in the same order at any hour. */
  function past(daysAgo: number): string {
    const time = moment(Math.max(daysAgo, 0))
    const now = dayjs()
    if (!time.isSame(now, 'day')) return time.format(SECOND)
    const opening = time.startOf('day').hour(OPENING)
    const closing = opening.hour(CLOSING)
    // in the night the day has lasted for an hour
    const start = Math.min(+opening, +now.subtract(1, 'hour'))
    const share = time.diff(opening) / closing.diff(opening)
    const times = [start + share * (Math.min(+closing, +now) - start), +now]
    // in an hour that comes twice, what is over may have the later time
    return times.map(at => dayjs(at).format(SECOND)).sort()[0]!
  }

  const firstBrand = random.between(0, 255)

  /** A moment of a working day; days in the future are below 0. */
  const moment = (daysAgo: number) =>
    dayjs()
      .subtract(daysAgo, 'day')
      .hour(random.between(OPENING, CLOSING - 1))
      .minute(random.between(0, 59))
      .second(random.between(0, 59))

  return {
    store,
    random,
    sellers,
    past,
    /** Some time ago, but after the record was made. */
    since: (row: Row, daysAgo: number) => latest(past(daysAgo), row.columns.createTime),
    future: (days: number) => moment(-days).format(SECOND),
    day: (daysAgo: number) => dayjs().subtract(daysAgo, 'day').format(DAY),
    phone: () =>
      `1${random.pick(['35', '38', '39', '50', '58', '86', '88'])}${String(random.between(0, 99_999_999)).padStart(8, '0')}`,
    /** Each number has its own. */
    brand: (number: number) => words.brand((firstBrand + number) % 256),
    person: () => random.pick(words.surnames) + random.pick(words.givenNames),

    /** Writes a record, which is no older than what it came from. */
    write(table: string, by: Person, columns: Columns, entries: Record<string, Entry | undefined> = {}): Row {
      const values = valuesFrom(store.formOf({ table: tables[table]!, columns }), entries)
      const origins = store.above({ columns }).map(id => store.find(id).columns.createTime)
      const time = columns.createTime ? { createTime: latest(columns.createTime, ...origins) } : {}
      return store.add(table, { status: 2, isDeleted: 0, ...columns, ...time }, values, by)
    },
  }
}

/** One of several customers, the oldest of whom stand first, who was there at the time. */
export const customerAt = (customers: Row[], number: number, time: string): Row =>
  customers
    .slice(0, (number % customers.length) + 1)
    .findLast(({ columns }) => textOf(columns.createTime) < time) ?? customers[0]!

/** What was said with a customer, in the journey of what it was about and, as the latest, on the record itself. */
export function writeFollow(
  store: Store,
  row: Row,
  by: Person,
  { at, note, type, contact, nextContactTime = '' }: FollowSeed,
): void {
  const followVo = {
    content: `<p>${note}</p>`,
    contactsId: contact?.id ?? '',
    contactsName: contact ? store.nameOf(contact) : '',
    followTypeId: type.id,
    followTypeName: type.columns.name,
    nextContactTime,
    uploadFileVoList: [],
  }
  store.record(row, 'follow', by, { at, followVo })
  Object.assign(row.columns, { lastFollowTime: at, lastFollowUserId: by.id })
}

/** How many days have passed since, the same at any hour; what is told of a record is no older than it. */
export const daysSince = (time: unknown): number =>
  Math.min(90, dayjs().startOf('day').diff(textOf(time), 'day'))

export const ageOf = ({ columns }: Row): number => daysSince(columns.createTime)
