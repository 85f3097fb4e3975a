/** The modules of tickets: repeatable parts with fields of their own, some of which are decided on apart. */
import { textOf, type Fields, type PersonCall, type Routes, type StaffCall } from '../call.ts'
import type { Person } from '../company.ts'
import { editRow } from '../crm/edits.ts'
import { now, type Row, type Store } from '../crm/store.ts'
import { readValues, wholeDetailList } from '../crm/values.ts'
import { shown } from '../crm/view.ts'
import { forTask } from '../flow/index.ts'
import { Refusal, Said } from '../reply.ts'
import { eventsOf } from './events.ts'
import { ticketModules } from './seeds/templates.ts'
import { states, templateOf, ticketIn } from './tickets.ts'

/** A module as forms and tabs know it. */
export function styleOf({ forms }: Store, type: string) {
  const { style, fields, set } = forms[type]!
  const { name: moduleName } = ticketModules[type]!
  return { ...style, type, moduleName, defineFormVoList: fields, formSetVo: set }
}

export const stylesOf = (store: Store, templateId: unknown) =>
  templateOf(templateId).modules.map(type => styleOf(store, type))

const rowsOf = (store: Store, ticketId: string, type: string): Row[] =>
  store.all('module').filter(({ columns }) => columns.ticketId === ticketId && columns.objectType === type)

export function shownModule(call: PersonCall, row: Row) {
  const { store } = call.company
  const type = textOf(row.columns.objectType)
  const { moduleDetailVoList: _values, detailMap: _map, ...common } = shown(call, row) as Fields
  return {
    ...common,
    objectTypeName: ticketModules[type]!.name,
    formStyleVo: styleOf(store, type),
    // of its links, only the one to its own ticket
    detailVoList: wholeDetailList(store, row).filter(
      ({ formType, defineFormContent }) => formType !== 'master' || defineFormContent,
    ),
  }
}

/** The ticket's rows, one list for each module that has any. */
export const moduleLists = (call: PersonCall, { id, columns }: Row) =>
  templateOf(columns.ticketTemplateId)
    .modules.map(type => rowsOf(call.company.store, id, type).map(row => shownModule(call, row)))
    .filter(rows => rows.length > 0)

/** Some rows wait for a manager's consent. */
function askConsent(store: Store, row: Row, by: Person, at?: string): void {
  const { name, needsConsent } = ticketModules[textOf(row.columns.objectType)]!
  row.columns.reviewStatus = needsConsent ? states.review : states.noReview
  if (!needsConsent) return
  const manager = store.company.users.find(({ scope }) => scope === 'all')!
  const process = store.flow.start({
    plan: {
      name: `${name}审核`,
      systemType: 'ticket',
      objectType: textOf(row.columns.objectType),
      nodes: [
        {
          key: 'consent',
          name: `${name}审核`,
          selectValue: 'ASSIGNEE',
          category: 1,
          operations: [
            { type: 'agree', label: '同意' },
            { type: 'refuse', label: '拒绝' },
            { type: 'edit', label: '填写' },
          ],
        },
      ],
    },
    subjectId: row.id,
    subjectName: () => `${name} ${textOf(row.columns.generateNum)}`,
    starter: by,
    handlers: { consent: manager.id },
    at,
    settle(turn, { by, comment, finishTime }) {
      const reviewStatus = turn === 'agreed' ? states.passed : states.rejected
      Object.assign(row.columns, { reviewStatus, reason: comment })
      store.record(row, 'modify_status', by!, { content: String(reviewStatus), at: finishTime })
    },
  })
  row.columns.processInstanceId = process.id
}

export function addModule(
  store: Store,
  ticket: Row,
  type: string,
  values: Row['values'],
  by: Person,
  createTime = now(),
): Row {
  const master = store.forms[type]!.fields.find(
    ({ masterTableId }) => masterTableId === ticket.columns.ticketTemplateId,
  )
  const columns = { createTime, objectType: type, moduleTemplateId: type, ticketId: ticket.id }
  const row = store.add('module', columns, { ...values, ...(master && { [master.id]: ticket.id }) }, by)
  askConsent(store, row, by, createTime)
  return row
}

/** Whatever the form sends of the link to the ticket, it stands. */
function fillIn(store: Store, row: Row, by: Person, entries: unknown): void {
  const links = store.formOf(row)!.fields.filter(({ masterTableId }) => masterTableId)
  const kept = Object.fromEntries(links.map(({ id }) => [id, row.values[id] ?? '']))
  editRow(store, row, by, { ...readValues(entries, row.values), ...kept })
}

/** Rows as a ticket's form sends them; those that it no longer has are gone. */
export function saveModules({ company: { store }, me, fields }: PersonCall, ticket: Row): void {
  const sent = ((fields.ticketModuleListList ?? []) as Fields[][]).flat()
  if (!fields.ticketModuleObj && sent.length === 0) return
  for (const { id, columns } of store.all('module'))
    if (columns.ticketId === ticket.id && !sent.some(row => row.id === id)) store.remove(id)
  for (const { id, objectType, moduleDetailList } of sent) {
    const row = store.rows.get(textOf(id))
    if (row) fillIn(store, row, me, moduleDetailList)
    else addModule(store, ticket, textOf(objectType), readValues(moduleDetailList), me)
  }
}

/** A draft's rows belong to the ticket that it has become. */
export function moveModules(store: Store, draft: Row, ticket: Row): void {
  for (const { columns, values } of store.all('module')) {
    if (columns.ticketId !== draft.id) continue
    columns.ticketId = ticket.id
    for (const [field, value] of Object.entries(values)) if (value === draft.id) values[field] = ticket.id
  }
}

const moduleIn = ({ company, path, query, fields }: StaffCall): Row => {
  const row = company.store.find(path.id ?? query.moduleId ?? fields.id)
  if (row.table.name !== 'module') throw new Refusal(500, '数据不存在或已被删除')
  return row
}

function save(call: StaffCall) {
  const { store } = call.company
  const row = moduleIn(call)
  fillIn(store, row, call.me, call.fields.moduleDetailList)
  if (row.columns.reviewStatus === states.rejected) askConsent(store, row, call.me)
  return new Said('提交成功')
}

function reject(call: StaffCall) {
  const { store } = call.company
  for (const id of call.fields.idList as string[]) {
    const row = store.find(id)
    const process = store.flow.processes.get(textOf(row.columns.processInstanceId))
    if (process && store.flow.openStep(process)) store.flow.close(process)
    Object.assign(row.columns, { reviewStatus: states.rejected, reason: call.fields.reason })
    store.record(row, 'modify_status', call.me, { content: String(states.rejected) })
  }
  return new Said('驳回成功')
}

export const moduleRoutes: Routes = {
  'GET /system/module/formStyleList': ({ company: { store }, query }) => {
    const ticket = store.rows.get(query.objectId ?? '')
    return ticket?.table.name === 'ticket' ? stylesOf(store, ticket.columns.ticketTemplateId) : []
  },
  'GET /ticket/module/list': call =>
    rowsOf(call.company.store, ticketIn(call, call.query.ticketId).id, call.query.objectType ?? '').map(row =>
      shownModule(call, row),
    ),
  'GET /ticket/module/form': call => ({ module: shownModule(call, moduleIn(call)), flowTaskIn: [] }),
  'GET /ticket/module/eventList': call => eventsOf(call, moduleIn(call).id).map(({ event }) => event),
  'GET /ticket/module/:id{\\d+}': call => shownModule(call, moduleIn(call)),
  'PUT /ticket/module': save,
  'PUT /ticket/reviewHistory/updateModule': forTask(save),
  'POST /ticket/ticket/rejectModule': reject,
}
