/** The lists of records: whose, which, in what order. */
import dayjs from 'dayjs'
import { textOf, type Routes, type StaffCall } from '../call.ts'
import { cents, passes, toPage, wantedValues } from '../paging.ts'
import { Refusal } from '../reply.ts'
import { chosenUsers, usersInScope } from '../staff/index.ts'
import { figuresOf } from './figures.ts'
import { isMoney, isNumber, type Field } from './forms.ts'
import { initialOf } from './initials.ts'
import { shareStatus } from './shares.ts'
import type { Row, Store } from './store.ts'
import { shown } from './view.ts'
import { tables } from './tables.ts'

export function waitsFor({ flow }: Store, { columns }: Row, userId: string): boolean {
  const process = flow.processes.get(textOf(columns.processInstanceId))
  return Boolean(process && flow.openStep(process)?.candidates.includes(userId))
}

/** What lies in a pool has no owner, nor have the contacts of a customer there. */
const hasOwner = ({ columns }: Row) => Boolean(columns.userId)

/** What each kind of page holds. */
const pages: Record<string, (row: Row, call: StaffCall) => boolean> = {
  page: hasOwner,
  poolPage: ({ columns }) => columns.isAssign === 0 && Boolean(columns.abandonTime || columns.poolId),
  unAllotPage: ({ columns }) => columns.isAssign === 0,
  formPage: hasOwner,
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
  const { dataPermission = '' } = call.query
  const users = usersInScope(call)
  const chosen = chosenUsers(call)
  return row => {
    const owner = textOf(row.columns.userId)
    const isShared = shareStatus(call, row) === 2
    const isChosen = chosen.length === 0 || chosen.includes(owner)
    if (dataPermission === 'dataShare') return isShared && isChosen
    if (!owner || (isShared && ['', 'all'].includes(dataPermission))) return isChosen
    return users.has(owner)
  }
}

export interface Condition {
  defineFormId: string
  formType: string
  defineFormContent: unknown
}

const flat = (text: string) => text.replace(/[[\]"]/g, '')

/** Some lists ask for a choice by its name, others by its id. */
function idsOf({ forms }: Store, type: string, condition: Condition): Condition {
  const field = forms[type]?.fields.find(({ id }) => id === condition.defineFormId)
  const idOf = (name: string) =>
    field?.formOptionVoList?.find(({ value }) => value === name)?.identification ?? name
  return { ...condition, defineFormContent: wantedValues(condition.defineFormContent).map(idOf) }
}

export function meets(row: Row, condition: Condition): boolean {
  const { defineFormId, formType, defineFormContent } = condition
  const wanted = wantedValues(defineFormContent)
  const stored = row.values[defineFormId] ?? ''
  if (wanted.length === 0) return true
  if (formType === 'date' && wanted.length === 2) return stored >= wanted[0]! && stored <= `${wanted[1]!} 24`
  if (isMoney(condition)) return stored !== '' && wanted.some(value => cents(value) === cents(stored))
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

function byInitial({ nameOf }: Store): (a: Row, b: Row) => number {
  const key = (row: Row) => initialOf(nameOf(row)) + nameOf(row)
  return (a, b) => (key(a) < key(b) ? -1 : 1)
}

function inOrder(store: Store, table: string, { fields }: StaffCall): (a: Row, b: Row) => number {
  const asked = textOf(fields.sortField ?? fields.sortType) || 'createTime'
  if (asked === 'initial') return byInitial(store)
  const sortField = asked === 'followTime' ? 'lastFollowTime' : asked
  const form = store.forms[tables[table]!.type]
  const field = form?.fields.find((field: Field) => [field.systemField, field.id].includes(sortField))
  const key = ({ columns, values }: Row) => textOf(field ? values[field.id] : columns[sortField])
  const compare = (a: string, b: string) =>
    field && isNumber(field) ? Number(a) - Number(b) : a < b ? -1 : a > b ? 1 : 0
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
  const conditions = conditionsOf(fields).map(condition => idsOf(store, tables[table]!.type, condition))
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

/** The page on which a letter begins, from there on. */
function pageFrom(call: StaffCall, rows: Row[], isWanted: (row: Row) => boolean) {
  const { size } = toPage(rows, call)
  const first = Math.max(rows.findIndex(isWanted), 0)
  const current = Math.floor(first / size) + 1
  const page = toPage(rows, { ...call, query: { ...call.query, current: String(current) } })
  return { ...page, records: page.records.slice(first % size) }
}

export function listPage(
  call: StaffCall,
  table: string,
  kind: string,
  isOffered: (row: Row) => boolean = () => true,
) {
  const { nameOf } = call.company.store
  const initial = textOf(call.fields.initial)
  const rows = listedRows(call, table, kind).filter(isOffered)
  const page = initial ? pageFrom(call, rows, row => initialOf(nameOf(row)) === initial) : toPage(rows, call)
  return {
    ...page,
    records: page.records.map(row => ({ ...shown(call, row, false), nameInitial: initialOf(nameOf(row)) })),
  }
}

/** Those that the list has, with the sign for all others in front. */
function initials(call: StaffCall): string[] {
  const { store } = call.company
  const rows = listedRows({ ...call, fields: call.query }, 'customer', 'page')
  return [...new Set(rows.map(row => initialOf(store.nameOf(row))))].sort()
}

export const listRoutes: Routes = {
  'GET /crm/app/customer/nameInitialList': initials,
  // forms offer the customers that the user's list holds
  'POST /crm/customer/formPage': call => listPage(call, 'customer', 'page'),
}
