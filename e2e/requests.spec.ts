import { expect, it } from 'vitest'
import { visit } from './app'
import { MANAGER } from './form'

const customers = ['/crm/customer/formPage', 'current q size'] as const

it.each([
  ['/crm/pages/newTurnover/newTurnover', ...customers],
  ['/crm/pages/receiptDetail/receiptInformation?id=1', ...customers],
  [
    '/crm/pages/crmList/invoice',
    '/crm/makeInvoice/page',
    'current dataPermission dataPermissions moneyMax moneyMin q size ticketTemplateId typeDataPermission',
  ],
])('%s asks %s for no more than %s', async (address, path, members) => {
  const app = await visit(MANAGER)
  await app.open(address)
  await expect.poll(async () => (await app.requests(path, 'POST')).length).toBeGreaterThan(0)
  const [request] = await app.requests(path, 'POST')
  expect(Object.keys(JSON.parse(request!.body)).sort().join(' ')).toBe(members)
})
