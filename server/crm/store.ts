/** The records of one company, with everything that happened to them. */
import dayjs from 'dayjs'
import type { Company, Person } from '../company.ts'
import { createFlow } from '../flow/engine.ts'
import { Refusal } from '../reply.ts'
import type { Plan } from '../toDo/plans.ts'
import { approvalTemplates } from './seeds/approvals.ts'
import { formSeeds } from './seeds/forms.ts'
import { attributesOf, createForm, fieldOf, type Field, type Form } from './forms.ts'
import { ticketModules, ticketTemplates } from '../tickets/seeds/templates.ts'
import type { Share } from './shares.ts'
import { references, tables, type Table } from './tables.ts'

export type Columns = Record<string, unknown>

export interface Row {
  id: string
  table: Table
  columns: Columns
  /** What the company's own fields hold, by their ids, as it is sent. */
  values: Record<string, string>
}

/** One entry of a record's journey. */
export interface JourneyEvent {
  id: string
  type: string
  objectType: string
  objectId: string
  objectName: string
  /** Ids of all records in whose journey it stands. */
  about: string[]
  creator: string
  createTime: string
  /** JSON text. */
  content: string
  likes: Set<string>
  comments: Columns[]
  /** Members that only some types have. */
  more: Columns
}

export const now = () => dayjs().format('YYYY-MM-DD HH:mm:ss')

export type Store = ReturnType<typeof createStore>

export function createStore(company: Company) {
  const { newId } = company
  const forms: Record<string, Form> = Object.fromEntries(
    Object.entries(formSeeds).map(([type, seed]) => [type, createForm(type, seed, newId)]),
  )
  for (const { id, form } of approvalTemplates) forms[id] = createForm('approval', form, newId)
  for (const { id, form } of ticketTemplates) forms[id] = createForm('ticket', form, newId)
  for (const [type, { form }] of Object.entries(ticketModules)) forms[type] = createForm(type, form, newId)
  const rows = new Map<string, Row>()
  const events: JourneyEvent[] = []
  const shares: Share[] = []
  /** Record → the users who follow it. */
  const followers = new Map<string, Set<string>>()
  const counts: Record<string, number> = {}
  const plans = new Map<string, Plan>()
  const flow = createFlow(company)

  const all = (table: string): Row[] => [...rows.values()].filter(row => row.table.name === table)

  function find(id: unknown): Row {
    const row = rows.get(String(id))
    if (!row) throw new Refusal(500, '数据不存在或已被删除')
    return row
  }

  /** Some kinds of record have a form for each of their templates. */
  const formOf = ({ table, columns }: Pick<Row, 'table' | 'columns'>): Form | undefined =>
    forms[String(columns[`${table.name}TemplateId`])] ?? forms[table.type]

  function nameOf(row: Row): string {
    const form = formOf(row)
    const field = form && (fieldOf(form, 'name') ?? fieldOf(form, 'title'))
    return String((field && row.values[field.id]) || row.columns.name || row.columns.generateNum || '')
  }

  /** The records above one: its customer, its contract … What happens to it is their news too. */
  const above = (row: Pick<Row, 'columns'>): string[] =>
    Object.keys(references)
      .filter(column => ['customerId', 'opportunityId', 'contractId', 'quotationId'].includes(column))
      .map(column => row.columns[column])
      .filter((id): id is string => typeof id === 'string' && rows.has(id))

  function record(
    row: Row,
    type: string,
    by: Person,
    { content = '', at = now(), ...more }: { content?: unknown; at?: string; [member: string]: unknown } = {},
  ): JourneyEvent {
    const event: JourneyEvent = {
      id: newId(),
      type,
      objectType: row.table.type,
      objectId: row.id,
      // it may be renamed later
      get objectName() {
        return nameOf(row)
      },
      about: type === 'follow' ? [row.id, ...above(row)] : [row.id],
      creator: by.id,
      createTime: at,
      content: typeof content === 'string' ? content : JSON.stringify(content),
      likes: new Set(),
      comments: [],
      more,
    }
    events.push(event)
    return event
  }

  function add(table: string, columns: Columns, values: Row['values'], by: Person): Row {
    const at = typeof columns.createTime === 'string' ? columns.createTime : now()
    const kind = tables[table]!
    const number = (counts[table] = (counts[table] ?? 0) + 1)
    const generateNum =
      kind.prefix && `${kind.prefix}${at.slice(0, 10).replaceAll('-', '')}${String(number).padStart(4, '0')}`
    const row: Row = {
      id: newId(),
      table: kind,
      columns: { userId: by.id, creator: by.id, createTime: at, updateTime: at, generateNum, ...columns },
      values,
    }
    rows.set(row.id, row)
    record(row, 'create', by, { at })
    return row
  }

  /** With the flow that it was on. */
  function remove(id: string): void {
    rows.delete(id)
    flow.forget(id)
  }

  return {
    company,
    forms,
    rows,
    events,
    shares,
    followers,
    plans,
    flow,
    all,
    find,
    formOf,
    nameOf,
    above,
    record,
    add,
    remove,

    /** Refuses a value that another record has in a field where each must be the only one. */
    requireUnique(table: Table, values: Row['values'], id?: string) {
      const unique = (field: Field) => Boolean(attributesOf(field).isUnique)
      for (const field of forms[table.type]?.fields.filter(unique) ?? []) {
        const value = values[field.id]
        const twin = value && all(table.name).find(row => row.id !== id && row.values[field.id] === value)
        if (twin) throw new Refusal(10702, `${field.name}【${value}】已存在`)
      }
    },
  }
}
