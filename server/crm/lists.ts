/** The lists of records: whose, which, in what order. */
import dayjs from 'dayjs'
import { textOf, type StaffCall } from '../call.ts'
import { cents, passes, toPage, wantedValues } from '../paging.ts'
import { Refusal } from '../reply.ts'
import { usersInScope } from '../staff/index.ts'
import { figuresOf } from './figures.ts'
import type { Field } from './forms.ts'
import type { Row, Store } from './store.ts'
import { shown } from './view.ts'
import { tables } from './tables.ts'

function waitsFor({ flow }: Store, { columns }: Row, userId: string): boolean {
  const process = flow.processes.get(textOf(columns.processInstanceId))
  return Boolean(process && flow.openStep(process)?.candidates.includes(userId))
}

/** What each kind of page holds. */
const pages: Record<string, (row: Row, call: StaffCall) => boolean> = {
  page: ({ columns }) => columns.isAssign !== 0,
  poolPage: ({ columns }) => columns.isAssign === 0 && Boolean(columns.abandonTime || columns.poolId),
  unAllotPage: ({ columns }) => columns.isAssign === 0,
  formPage: ({ columns }) => columns.isAssign !== 0,
  isBoundPage: ({ columns }) => columns.isBound === 1,
  isNotBoundPage: ({ columns }) => columns.isBound === 0,
  promptPage: ({ columns }) => columns.isPrompt === 1,
  notReviewPage: (row, { company: { store }, me }) => waitsFor(store, row, me.id),
  isReviewPage: ({ columns }, { company: { store }, me }) =>
    Boolean(
      store.flow.processes
        .get(textOf(columns.processInstanceId))
        ?.steps.some(({ by, node }) => by?.id === me.id && node.category === 1),
    ),
  assistPage: ({ columns }, { me }) => [columns.assistUserId].flat().includes(me.id),
  unPromptPage: ({ columns }) => columns.isPrompt !== 1,
}

/** They are narrowed by more than whose a record is. */
const ofAnybody = ['formPage', 'notReviewPage', 'isReviewPage', 'assistPage']

/** A record without an owner is for everybody who may see the pool. */
function isMine(call: StaffCall): (row: Row) => boolean {
  const { dataPermission = '', dataPermissions, typeDataPermission } = call.query
  const scopes = [call.me.scope, dataPermission || 'all', typeDataPermission || 'all'].map(scope =>
    usersInScope(call, scope),
  )
  const chosen = wantedValues(dataPermissions?.split(','))
  return ({ columns: { userId, shareStatus } }) => {
    const isShared = shareStatus === 2
    if (dataPermission === 'dataShare') return isShared
    if (!userId || (isShared && ['', 'all'].includes(dataPermission))) return chosen.length === 0
    const owner = String(userId)
    return scopes.every(users => users.has(owner)) && (chosen.length === 0 || chosen.includes(owner))
  }
}

export interface Condition {
  defineFormId: string
  formType: string
  defineFormContent: unknown
}

const flat = (text: string) => text.replace(/[[\]"]/g, '')

export function meets(row: Row, { defineFormId, formType, defineFormContent }: Condition): boolean {
  const wanted = wantedValues(defineFormContent)
  const stored = row.values[defineFormId] ?? ''
  if (wanted.length === 0) return true
  if (formType === 'date' && wanted.length === 2) return stored >= wanted[0]! && stored <= `${wanted[1]!} 24`
  if (formType === 'amount') return stored !== '' && wanted.some(value => cents(value) === cents(stored))
  return wanted.some(value => flat(stored).includes(flat(value)))
}

const conditionsOf = (fields: StaffCall['fields']): Condition[] =>
  Object.entries(fields).flatMap(([name, list]) =>
    name.endsWith('DetailList') && Array.isArray(list) ? (list as Condition[]) : [],
  )

function isFollowed({ followers }: Store, { fields }: StaffCall): (row: Row) => boolean {
  if (Number(fields.isAttention) !== 1) return () => true
  const wanted = wantedValues(fields.attentionUserId)
  return row => {
    const users = [...(followers.get(row.id) ?? [])]
    return wanted.length ? users.some(user => wanted.includes(user)) : users.length > 0
  }
}

function inOrder(store: Store, table: string, { fields }: StaffCall): (a: Row, b: Row) => number {
  const sortField = textOf(fields.sortField ?? fields.sortType) || 'createTime'
  const form = store.forms[tables[table]!.type]
  const field = form?.fields.find((field: Field) => [field.systemField, field.id].includes(sortField))
  const key = ({ columns, values }: Row) => textOf(field ? values[field.id] : columns[sortField])
  const isNumber = field && ['amount', 'number', 'percent'].includes(field.formType)
  const compare = (a: string, b: string) => (isNumber ? Number(a) - Number(b) : a < b ? -1 : a > b ? 1 : 0)
  const direction = fields.orderType === 'asc' ? 1 : -1
  return (a, b) => direction * compare(key(a), key(b)) || (a.id < b.id ? 1 : -1)
}

/** What a word is looked for in: a record without a form of its own goes by its customer, too. */
export function wordsOf(store: Store, row: Row): string {
  const { table, columns } = row
  const customer = store.forms[table.type] ? undefined : store.rows.get(textOf(columns.customerId))
  return [store.nameOf(row), textOf(columns.generateNum), customer && store.nameOf(customer)].join('\n')
}

/** All that a list holds, in its order. */
export function listedRows(call: StaffCall, table: string, kind: string): Row[] {
  const { fields, me, company } = call
  const { store } = company
  const belongs = pages[kind]
  if (!belongs) throw new Refusal(404, `no page ${kind}`)

  const q = textOf(fields.q).trim()
  const conditions = conditionsOf(fields)
  const mine = isMine(call)
  const followed = isFollowed(store, call)
  const today = dayjs().format('YYYY-MM-DD 24')
  const ids = wantedValues(fields.id)

  return store
    .all(table)
    .filter(({ id }) => ids.length === 0 || ids.includes(id))
    .filter(row => belongs(row, call))
    .filter(row =>
      passes(
        { ...row.columns, ...figuresOf(store, row) },
        { ...fields, userId: fields.scope === 'my' ? me.id : '' },
      ),
    )
    .filter(row => !q || wordsOf(store, row).includes(q))
    .filter(
      row => !fields.toFollow || (row.columns.nextContactTime && textOf(row.columns.nextContactTime) < today),
    )
    .filter(row => conditions.every(condition => meets(row, condition)))
    .filter(row => (ofAnybody.includes(kind) || mine(row)) && followed(row))
    .sort(inOrder(store, table, call))
}

export function listPage(call: StaffCall, table: string, kind: string) {
  const page = toPage(listedRows(call, table, kind), call)
  return { ...page, records: page.records.map(row => shown(call, row, false)) }
}
