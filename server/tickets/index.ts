/** Tickets, as far as the CRM shows them: the templates to start from, and those of a customer. */
import type { Area } from '../admission.ts'
import type { StaffCall } from '../call.ts'
import { ticketTemplateTypes } from './seeds/templates.ts'

const templates = ticketTemplateTypes.flatMap(type =>
  type.ticketTemplateVoList.map(template => ({ ...template, typeName: type.name })),
)

/** Customers to whom something was delivered have a few. */
function ofCustomer({ company: { store }, query }: StaffCall) {
  const customer = store.find(query.customerId)
  if (!customer.columns.isMake) return []
  return templates.slice(0, 3).map(({ typeName }, index) => ({
    id: String(BigInt(customer.id) + 700_000n + BigInt(index)),
    ticketTemplateTypeName: typeName,
    ticketNum: `GD${customer.id.slice(-6)}${index + 1}`,
    reviewStatus: [5, 7, 4][index],
    priority: index + 1,
    creatorUser: { name: store.company.users[index]!.name },
  }))
}

export const tickets: Area = {
  staff: {
    'GET /ticket/ticketTemplateType/formList': () => ticketTemplateTypes,
    'GET /ticket/ticket/listInCustomer': ofCustomer,
  },
}
