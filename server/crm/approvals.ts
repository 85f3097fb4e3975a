/** Approval forms: what somebody asks colleagues' consent for, one after another. */
import { textOf, type Routes, type StaffCall } from '../call.ts'
import type { User } from '../company.ts'
import { Refusal } from '../reply.ts'
import { requireChange } from './access.ts'
import { follow, journeyOf } from './journey.ts'
import { waitsFor } from './lists.ts'
import { addRecord, rowIn, rowOfForm, updateRecord } from './records.ts'
import { approvalTemplates, approvalTemplateTypes } from './seeds/approvals.ts'
import type { Columns, Store } from './store.ts'
import { shownWhole } from './view.ts'

const templateOf = (id: unknown) => {
  const template = approvalTemplates.find(template => template.id === id)
  if (!template) throw new Refusal(500, '模板不存在或已停用')
  return template
}

/** What an approval form is shown with, beside what was filled in. */
export function approvalColumns({ company: { users } }: Store, by: User, sent: Columns): Columns {
  const { id, name, typeName, templateTypeId } = templateOf(sent.approvalTemplateId)
  const people = (ids: unknown) =>
    users.filter(user => [ids].flat().includes(user.id)).map(({ id, name }) => ({ id, name }))
  return {
    ...sent,
    // the only one that the app asks for
    type: 1,
    name: `${by.name}的${name}`,
    approvalTemplateId: id,
    approvalTemplateName: name,
    approvalTemplateTypeId: templateTypeId,
    approvalTemplateTypeName: typeName,
    assistUserUserList: people(sent.assistUserId),
    reviewUserList: people(sent.reviewUserId),
  }
}

const toApprovals = (call: StaffCall): StaffCall => ({ ...call, path: { table: 'approval' } })

function form(call: StaffCall) {
  const { store } = call.company
  const approval = rowOfForm(toApprovals(call))
  const { fields, style } = store.forms[templateOf(call.query.approvalTemplateId).id]!
  return {
    approval: approval && shownWhole(call, approval),
    approvalTemplate: { defineFormList: fields, formStyle: style },
  }
}

const add = (call: StaffCall) =>
  addRecord(toApprovals(call), approvalColumns(call.company.store, call.me, call.fields))

/** Those who decide on a form may fill it in, too. */
function update(call: StaffCall) {
  const row = rowIn(toApprovals(call))
  if (!waitsFor(call.company.store, row, call.me.id)) requireChange(call, row)
  return updateRecord(toApprovals(call), row)
}

/** The answers under a form. */
const replies = (call: StaffCall, objectId: string) =>
  journeyOf({ ...call, fields: { objectId, type: ['follow'] }, query: { size: '1000' } }).records

export const approvalRoutes: Routes = {
  'GET /crm/approvalTemplateType/formList': () => approvalTemplateTypes,
  'GET /crm/approval/form': form,
  'POST /crm/approval': add,
  'PUT /crm/approval': update,
  'GET /crm/reviewHistory/approvalFollowEventList': call =>
    replies(call, call.company.store.flow.find(call.query.processInstanceId).subjectId),
  'POST /crm/reviewHistory/approvalFollow': follow,
  'GET /crm/count/myApproval': ({ company, me }) =>
    company.store.all('approval').filter(({ columns }) => textOf(columns.creator) === me.id).length,
}
