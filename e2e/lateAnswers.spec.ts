/** What would be moved by an answer that is still to come can't be tapped before. */
import { expect, it } from 'vitest'
import { records } from '@/config/records'
import { visit, type Visit } from './app'
import { onForm } from './form'

const openTabs = (address: string) => async (app: Visit) => {
  await app.open(address)
  await app.top('[role=tablist]').first().waitFor()
}

async function sortByLetter(app: Visit) {
  await app.open('/crm/pages/crmList/crmList?type=customer')
  await app.top('.record-card').first().waitFor()
  await app.page.getByRole('button', { name: '排序' }).first().tap()
  await app.page.getByRole('dialog', { name: '排序' }).getByText('按首字母排序').tap()
  await app.top('.index-list article').first().waitFor()
}

async function openTicket(app: Visit) {
  const [ticket] = await onForm(app).records<{ id: string }>('/ticket/ticket/page')
  await app.open(`${records.ticket.detail}?id=${ticket!.id}`)
}

async function openCustomer(app: Visit) {
  const [customer] = await onForm(app).records<{ id: string }>('/crm/customer/page')
  await app.open(`${records.customer.detail}?id=${customer!.id}`)
  await app.top('.detail-card h2').waitFor()
}

async function searchCompany(app: Visit) {
  const { input, button } = onForm(app)
  await app.open('/crm/pages/createCustomer/createCustomer')
  await input('客户名称').fill('青屿')
  await button('查询工商信息').tap()
  await app.top('').getByText('客户搜索中').waitFor()
}

const newsTabs = [
  'the tabs of news',
  openTabs('/crm/pages/crmPage/dynamic'),
  '/system/consoleMessage/attentionCount',
  '[role=tab]:text("商机")',
] as const
const toDoTabs = [
  'the tabs of what is to do',
  openTabs('/pages/toDeal/index'),
  '/flowable/task/toDoNum',
  '[role=tab]:text("待处理")',
] as const
const pastRegistry = [
  'the way past the registry',
  searchCompany,
  '/crm/tyc/search',
  'button:text("输入客户")',
] as const
const recordActions = [
  'what can be done with a record',
  openCustomer,
  '/auth/getAuth',
  '.action-bar button:text("关注")',
] as const
const ticketTabs = [
  'a ticket below its card',
  openTicket,
  '/flowable/task/processTaskList',
  '[role=tab]:text("工单信息")',
] as const

it.each([
  newsTabs,
  toDoTabs,
  ['the letters of customers', sortByLetter, '/crm/app/customer/nameInitialList', '.index-list nav button'],
  pastRegistry,
  recordActions,
] as const)('holds back %s', async (_, act, path, late) => {
  const app = await visit({ phone: '13800000001' })
  const answer = await app.hold(path, { times: 9 })
  await act(app)
  await answer.asked()
  expect(await app.top(late).count()).toBe(0)
  await answer.release()
  await app.top(late).first().waitFor()
  expect(app.problems).toEqual([])
})

it.each([newsTabs, toDoTabs, pastRegistry, recordActions, ticketTabs])(
  'does not hold back %s for ever',
  async (_, act, path, late) => {
    const app = await visit({ phone: '13800000001' })
    await app.page.clock.install()
    const answer = await app.hold(path, { times: 9 })
    await act(app)
    await answer.asked()
    await app.page.clock.runFor(15_000)
    await app.top(late).first().waitFor()
    expect(app.problems).toEqual([])
  },
)
