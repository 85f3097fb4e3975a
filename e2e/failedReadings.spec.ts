/** What could not be read is no empty answer: the user is told, and asks again. */
import { expect, it } from 'vitest'
import { records } from '@/config/records'
import { visit, type Visit } from './app'
import { onDetail } from './detail'
import { MANAGER, onForm } from './form'

interface Row {
  id: string
  name: string
}

/**
 * Makes a plan of its own instead of relying on stored ones. The summary saved with it carries
 * 一切正常, the very text that the first case waits for once its results have been read.
 */
async function openPlan(app: Visit) {
  const { ask } = onForm(app)
  const { id: me } = await ask<{ id: string }>('get', '/system/user/getMyInfo')
  // The Swedish locale writes a date as year-month-day in local time, such as 2027-01-05, so a
  // time of day can simply be put after it.
  const day = new Date().toLocaleDateString('sv')
  const plan = {
    title: '巡检',
    startTime: `${day} 08:00:00`,
    endTime: `${day} 09:00:00`,
    playersList: [me],
    type: 1,
  }
  const scheduleId = await ask<string>('post', '/system/schedule', plan)
  await ask('post', '/system/schedule/saveSummary', { scheduleId, content: '一切正常', isComplete: 0 })
  await app.open(`/pages/schedule/detail?id=${scheduleId}`)
}

async function openConversion(app: Visit) {
  const clues = await onForm(app).records<
    Row & { status: number; isAssign: number; processBoostId?: string }
  >('/crm/clue/page')
  // A clue qualifies when it is assigned, its status is not 3 and it has no processBoostId yet.
  // Without such a clue among the records, the next line fails on undefined.
  const clue = clues.find(
    ({ status, isAssign, processBoostId }) => status !== 3 && isAssign === 1 && !processBoostId,
  )!
  await app.open(`${records.clue.detail}?id=${clue.id}`)
  await onDetail(app).act('转客户')
}

const openContact = (app: Visit) => app.open('/crm/pages/newContact/newContact')

async function chooseTitle(app: Visit) {
  const on = onForm(app)
  const [invoice] = await on.records<{ customerId: string; customerName: string }>('/crm/makeInvoice/page')
  const { customerId, customerName } = invoice!
  await app.open(`/crm/pages/newInvoice/newInvoice?${new URLSearchParams({ customerId, customerName })}`)
  await on.button('选择发票信息').tap()
}

it.each([
  ['the results of a plan', openPlan, '/system/schedule/listResult', '一切正常'],
  ['the rules of a form', openContact, '/system/formSet/findNew', '姓名'],
  ['what a clue hands on', openConversion, '/system/objectMapping/formList', '详细地址'],
  ['what invoices are made out with', chooseTitle, '/crm/invoice/list', '开户行:'],
])('%s', async (_, open, path, text) => {
  const app = await visit(MANAGER)
  // as what stands before the company's server answers
  await app.server('disturb', { path, reply: { msg: '系统繁忙', success: null } })
  // The disturbance is set before the screen opens, so that the first reading meets it. The retry
  // has to get the real answer.
  await open(app)
  await app.page.locator('.load-note').getByRole('button', { name: '重试' }).tap()
  await app.page.getByText(text).first().waitFor()
  // One request that failed and one from the button: a silent repetition would make it three.
  expect(await app.requests(path)).toHaveLength(2)
  expect(app.problems).toEqual([])
})
