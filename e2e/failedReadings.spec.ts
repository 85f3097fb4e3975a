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

async function openPlan(app: Visit) {
  await app.open('/pages/toDeal/index')
  const { ask } = onForm(app)
  const plans = await ask<{ id: string }[]>('get', '/schedule/schedule/all')
  throw new Error(JSON.stringify(plans).slice(0, 300))
}

async function openConversion(app: Visit) {
  const clues = await onForm(app).records<Row & { status: number; isAssign: number; processBoostId?: string }>(
    '/crm/clue/page',
  )
  const clue = clues.find(
    ({ status, isAssign, processBoostId }) => status !== 3 && isAssign === 1 && !processBoostId,
  )!
  await app.open(`${records.clue.detail}?id=${clue.id}`)
  await onDetail(app).act('转客户')
}

const openContact = (app: Visit) => app.open('/crm/pages/newContact/newContact')

/** As what stands before the company's server answers. */
const busy = { msg: '系统繁忙', success: null }

it.each([
  ['the rules of a form', openContact, '/system/formSet/findNew', '姓名'],
  ['what a clue hands on', openConversion, '/system/objectMapping/formList', '详细地址'],
])('%s', async (_, open, path, field) => {
  const app = await visit(MANAGER)
  await app.server('disturb', { path, reply: busy })
  await open(app)
  await app.top('.load-note:has-text("系统繁忙")').getByRole('button', { name: '重试' }).tap()
  await onForm(app).input(field).waitFor()
  expect(app.problems).toEqual([])
})
