/** Reading, writing and deleting records of any kind. */
import { textOf, type Fields, type PersonCall, type Routes, type StaffCall } from '../call.ts'
import { fileInfo } from '../files/index.ts'
import type { Handlers } from '../flow/engine.ts'
import { tell } from '../notices/index.ts'
import { transferNotice } from '../notices/tasks.ts'
import { Refusal, Said, UnknownPath } from '../reply.ts'
import { findToChange, requireChange } from './access.ts'
import { changes, linkChanges } from './changes.ts'
import { editRow } from './edits.ts'
import { endContract } from './figures.ts'
import type { Form } from './forms.ts'
import { follow, journeyOf } from './journey.ts'
import { listPage } from './lists.ts'
import { newColumns } from './newColumns.ts'
import { askedNodes, submitAgain, submitRecord } from './review.ts'
import { now, type Columns, type Row } from './store.ts'
import { isWithin } from './related.ts'
import { references, tableIn, tables, type Table } from './tables.ts'
import { readValues } from './values.ts'
import { shownWhole } from './view.ts'

/** A record of the table in the path; the body or the address names it. */
export function rowIn(call: StaffCall, id: unknown = call.path.id ?? call.fields.id ?? call.query.id): Row {
  const row = call.company.store.find(id)
  if (row.table !== tableIn(call)) throw new Refusal(500, '数据不存在或已被删除')
  return row
}

function rowToChange(call: StaffCall): Row {
  const row = rowIn(call)
  requireChange(call, row)
  return row
}

/** Sent with every form, and no columns of the record. */
const formMembers = [
  'id',
  'values',
  'contactsList',
  'formSetId',
  'formStyleId',
  'isTyc',
  'ticketModuleObj',
  'ticketModuleListList',
  'processorId',
  'processInstanceId',
  'taskId',
  // given once, when the record is filed
  'generateNum',
]

/** The names of other records follow from their ids, but for the one that an invoice is made out to. */
const isReferenceName = (table: Table, name: string) =>
  table.name !== 'invoice' && name.endsWith('Name') && name.replace(/Name$/, 'Id') in references

/** Forms send an empty list where they did not ask for contacts: that unbinds nobody. */
const unbindsNobody = (name: string, value: unknown) =>
  name === 'contactsIdList' && Array.isArray(value) && !value.length

/** Files are sent by their ids, and kept with their names. */
export const columnsIn = ({ world }: PersonCall, table: Table, fields: Fields): Columns => ({
  ...Object.fromEntries(
    Object.entries(fields).filter(
      ([name, value]) =>
        !formMembers.includes(name) &&
        !name.endsWith('DetailList') &&
        !isReferenceName(table, name) &&
        !unbindsNobody(name, value),
    ),
  ),
  ...(Array.isArray(fields.uploadFileId) && {
    uploadFileList: fields.uploadFileId.map(id => fileInfo(world, textOf(id))),
  }),
})

function create(call: StaffCall, table: Table, fields: Fields): Row {
  const { store } = call.company
  const values = readValues(fields[`${table.name}DetailList`])
  store.requireUnique(table, values)
  const columns = { ...newColumns(call, table.name), ...columnsIn(call, table, fields) }
  columns.userId = columns.isAssign === 0 ? '' : columns.userId || call.me.id
  const row = store.add(table.name, columns, values, call.me)
  submitRecord(store, row, submissionOf(call))
  return row
}

/** Forms name the handlers of some nodes. */
const submissionOf = ({ me, fields }: StaffCall) => ({
  by: me,
  chosen: fields.flowTaskIn as Handlers | undefined,
})

/** A contract answers with its bare id, all others with their names too. */
const created = ({ company: { store } }: StaffCall, row: Row) =>
  new Said('添加成功', row.table.name === 'contract' ? row.id : { id: row.id, name: store.nameOf(row) })

/**
 * Their owners change by deeds of their own: the forms merely send back whom they have read. That of a contact
 * changes with its customer.
 */
const keepsOwner = ({ table: { name }, columns }: Row, { customerId }: Columns) =>
  ['customer', 'clue'].includes(name) ||
  (name === 'contacts' && Boolean(customerId) && customerId === columns.customerId)

export function updateRecord(call: StaffCall, row = rowIn(call)) {
  const { store } = call.company
  const values = readValues(call.fields[`${row.table.name}DetailList`], row.values)
  store.requireUnique(row.table, values, row.id)
  const columns = columnsIn(call, row.table, call.fields)
  // nor does a form that names none take an owner or a pool away
  if (!columns.userId || keepsOwner(row, columns)) delete columns.userId
  if (!columns.poolId) delete columns.poolId
  if (columns.parentId && isWithin(store, row, columns.parentId))
    throw new Refusal(500, `${row.table.label}不能以自己或下级为上级`)
  editRow(store, row, call.me, values, columns)
  submitAgain(store, row, submissionOf(call))
  return new Said('提交成功', { id: row.id, name: store.nameOf(row) })
}

export function deleteRecords(call: StaffCall) {
  const { store } = call.company
  const rows = (call.path.ids ?? '').split(',').map(id => findToChange(call, id))
  for (const row of rows) {
    store.record(row, 'deleted', call.me)
    store.remove(row.id)
    if (row.table.name === 'contract') endContract(store, row.id)
  }
  return new Said('删除成功')
}

/** They go with their customer, be it to a colleague, into the pool or out of it. */
function handOverContacts({ company: { store } }: StaffCall, { id, columns }: Row, before: unknown) {
  for (const contact of store.all('contacts'))
    if (contact.columns.customerId === id && contact.columns.userId === before)
      contact.columns.userId = columns.userId
}

function change(call: StaffCall, kinds: typeof changes, findRow: typeof rowIn) {
  const wanted = kinds[call.path.change ?? '']
  if (!wanted) throw new UnknownPath()
  const { store, users } = call.company
  const row = findRow(call)
  const before = row.columns.userId
  // both take it out of a pool: somebody was faster
  if (before && ['assign', 'draw'].includes(wanted.event))
    throw new Refusal(500, `${row.table.label}已被领取`)
  Object.assign(row.columns, wanted.columns(call, row), { updateTime: now() })
  handOverContacts(call, row, before)
  const userName = (id: unknown) => users.find(user => user.id === id)?.name ?? ''
  const reason = textOf(call.fields.reason ?? call.fields.abandonReason)
  const newOwner = {
    systemField: 'userId',
    systemFieldName: '负责人',
    content: userName(before),
    updateContent: userName(row.columns.userId),
  }
  // who claims or gives up a record is told by the entry itself
  const content = ['transfer', 'assign'].includes(wanted.event) ? [newOwner] : reason && { reason }
  // a friend's own journey tells of it too
  const friendsId = call.fields.corpFriendsId ?? call.fields.wxFriendsId
  store.record(row, wanted.event, call.me, { content, friendsId })
  const owner = textOf(row.columns.userId)
  if (owner !== before && owner !== call.me.id)
    tell(
      call.company,
      [owner],
      transferNotice(call.me, { id: row.id, type: row.table.type, name: store.nameOf(row) }),
    )
  return new Said(wanted.message ?? '操作成功')
}

/** Follows and unfollows by turns. */
function attention(call: StaffCall) {
  const { followers } = call.company.store
  const { id } = rowIn(call)
  const users = followers.get(id) ?? new Set()
  followers.set(id, users)
  if (!users.delete(call.me.id)) users.add(call.me.id)
}

/** A contract's form has its layout in two parts, and the fields of its products among its own. */
function mixedForm({ company: { store } }: PersonCall) {
  const { contract, product } = store.forms as Record<string, Form>
  const { id, content } = contract!.style
  const places = JSON.parse(content) as unknown[]
  const parts = [places.slice(0, 6), places.slice(6)]
  return {
    defineFormList: [...contract!.fields, ...product!.fields],
    formStyleList: parts.map((part, index) => ({
      id: String(BigInt(id) + BigInt(index)),
      content: JSON.stringify(part),
    })),
  }
}

/** An invoice's form tells the number of its order, not its own. */
const numberInForm = ({ company: { store } }: PersonCall, { table, columns }: Row) =>
  table.name === 'makeInvoice' && {
    generateNum: store.rows.get(textOf(columns.contractId))?.columns.generateNum,
  }

/** The record whose form is asked for; there is none yet for a new one. */
export function rowOfForm(call: StaffCall): Row | undefined {
  const id = call.query[`${tableIn(call).name}Id`]
  return id ? rowIn(call, id) : undefined
}

/** The form of a record or, without one, of a new one. */
export function recordForm(call: StaffCall, { name, type }: Table, row?: Row) {
  const form = call.company.store.forms[type]
  return {
    [name]: row ? { ...shownWhole(call, row), ...numberInForm(call, row) } : null,
    ...(name === 'contract'
      ? mixedForm(call)
      : { defineFormList: form?.fields ?? [], formStyle: form?.style }),
    formSetVo: form?.set,
    flowTaskIn: askedNodes(type),
  }
}

/** A customer may bring its contacts along; a refused one keeps out the customer too. */
export function addRecord(call: StaffCall, fields = call.fields) {
  const { store } = call.company
  const contacts = (fields.contactsList ?? []) as Fields[]
  for (const { contactsDetailList } of contacts)
    store.requireUnique(tables.contacts!, readValues(contactsDetailList))
  const row = create(call, tableIn(call), fields)
  for (const contact of contacts) create(call, tables.contacts!, { ...contact, customerId: row.id })
  return created(call, row)
}

/** Takes the values that one clue lacks from another, which is gone then. The older dates stand. */
function merge(call: StaffCall) {
  const { store } = call.company
  const [row, other] = [findToChange(call, call.fields.id), findToChange(call, call.fields.mergeId)]
  for (const [id, value] of Object.entries(other.values)) row.values[id] ||= value
  for (const column of ['createTime', 'drawTime']) {
    const times = [row.columns[column], other.columns[column]].map(textOf).filter(Boolean)
    row.columns[column] = times.sort()[0]
  }
  for (const column of ['corpFriendsId', 'corpFriendsName', 'wxFriendsId', 'wxFriendsName'])
    row.columns[column] ||= other.columns[column]
  store.record(row, 'merge', call.me, { content: `合并了线索【${store.nameOf(other)}】` })
  store.rows.delete(other.id)
  return new Said('合并成功')
}

export const recordRoutes: Routes = {
  'POST /crm/:table/eventPage': journeyOf,
  'POST /crm/:table/:kind{\\w*[Pp]age}': call => listPage(call, tableIn(call).name, call.path.kind!),
  'GET /crm/:table/form': call => recordForm(call, tableIn(call), rowOfForm(call)),
  'POST /crm/:table/attention': attention,
  'POST /crm/:table/unAttention': attention,
  'POST /crm/:table/follow': follow,
  'POST /crm/:table/batch': call => {
    const rows = (call.body as Fields[]).map(fields => create(call, tableIn(call), fields))
    return created(call, rows[0]!)
  },
  'POST /crm/:table/poolSave': call => addRecord(call, { ...call.fields, isAssign: 0, abandonTime: now() }),
  'POST /crm/:table/saveUnAllot': call => addRecord(call, { ...call.fields, isAssign: 0 }),
  'POST /crm/:table/:kind{relevance\\w+Create\\w+}': call => addRecord(call),
  'POST /crm/:table/:change{(relevance|untie)\\w+}': call => change(call, linkChanges, rowIn),
  'POST /crm/:table/:change{bind\\w+}': call => change(call, changes, rowToChange),
  'GET /crm/:table/:id{\\d+}': call => shownWhole(call, rowIn(call)),
  'DELETE /crm/:table/:ids{[\\d,]+}': deleteRecords,
  'DELETE /crm/:table/:kind{batch|branch}/:ids{[\\d,]+}': deleteRecords,
  'PUT /crm/clue/merge': merge,
  'PUT /crm/:table/poolUpdate': call => updateRecord(call, rowToChange(call)),
  // clues are given out of a pool by this name
  'PUT /crm/clue/updateUserId': call =>
    change({ ...call, path: { table: 'clue', change: 'assign' } }, changes, rowToChange),
  'PUT /crm/:table/:change': call => change(call, changes, rowToChange),
  'POST /crm/:table': call => addRecord(call),
  'PUT /crm/:table': call => updateRecord(call, rowToChange(call)),
}
