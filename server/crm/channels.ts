/** Agents and partners: the customers bound to them, and what becomes of those when one goes. */
import { textOf, type Routes, type StaffCall } from '../call.ts'
import { Refusal, Said } from '../reply.ts'
import { findToChange } from './access.ts'
import { isWithin } from './related.ts'

type Channel = 'agent' | 'deputy'

function bindCustomers({ company: { store }, fields }: StaffCall, channel: Channel) {
  for (const customerId of fields.customerIdList as string[])
    store.find(customerId).columns[`${channel}Id`] = fields.id
}

function unbindCustomer({ company: { store }, fields }: StaffCall, channel: Channel) {
  store.find(fields.customerId).columns[`${channel}Id`] = ''
  return new Said('解绑成功')
}

/** Others take over what stands below it, or nobody does. */
function remove(call: StaffCall, channel: Channel) {
  const { store } = call.company
  const { fields, me } = call
  const row = findToChange(call, call.path.id)
  const heir = channel === 'agent' ? 'Agent' : 'Deputy'
  if (fields[`customerTo${heir}Id`] === row.id || isWithin(store, row, fields[`to${heir}Id`]))
    throw new Refusal(500, `不能迁移到该${row.table.label}自己或其下级`)
  for (const child of store.all(channel))
    if (child.columns.parentId === row.id) child.columns.parentId = textOf(fields[`to${heir}Id`]) || '0'
  for (const customer of store.all('customer'))
    if (customer.columns[`${channel}Id`] === row.id)
      customer.columns[`${channel}Id`] = textOf(fields[`customerTo${heir}Id`])
  store.record(row, 'deleted', me)
  store.rows.delete(row.id)
  return new Said('删除成功')
}

const routesOf = (channel: Channel): Routes => ({
  [`POST /crm/${channel}/bindCustomer`]: call => bindCustomers(call, channel),
  [`PUT /crm/${channel}/isNotBindCustomer`]: call => unbindCustomer(call, channel),
  [`DELETE /crm/${channel}/:id{\\d+}`]: call => remove(call, channel),
})

export const channelRoutes: Routes = { ...routesOf('agent'), ...routesOf('deputy') }
