/** Taps at one place that follow each other faster than anybody can see what the first one has brought. */
import { beforeEach, expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { onDetail } from './detail'
import { MANAGER, onForm } from './form'

let app: Visit
beforeEach(async () => {
  app = await visit({ ...MANAGER, isHasty: true })
  await app.page.clock.install()
  return () => expect(app.problems).toEqual([])
})

/**
 * However long the taps take here, the page takes them for quick ones. What has just opened stands in its place then,
 * and can be measured.
 */
async function inHaste() {
  const { clock } = app.page
  await clock.pauseAt(await app.page.evaluate(() => Date.now() + 60_000))
  await clock.runFor(5000)
}

async function tapAt(x: number, y: number) {
  await app.page.touchscreen.tap(x, y)
  await app.page.clock.runFor(100)
}

it('is not told to delete a record by the second tap on 删除, but by one that has seen the question', async () => {
  const on = onDetail(app)
  await on.openFromList('/crm/pages/crmList/contacts')
  await on.button('更多').tap()
  await on.button('删除').waitFor()
  await inHaste()
  const action = (await on.button('删除').boundingBox())!
  const question = on.sheet('确定删除联系人？')
  const deletions = async () => (await app.requests('/crm/contacts*', 'DELETE')).length
  // 确定 will lie there
  const tap = () => tapAt(action.x + 20, action.y + 50)

  await tap()
  await question.waitFor()
  await tap()
  await tap()
  expect([await question.isVisible(), await deletions()]).toEqual([true, 0])

  // nor does the second tap on an answer reach what lay below it
  const no = (await question.getByRole('button', { name: '取消' }).boundingBox())!
  await tapAt(no.x + 40, no.y + 20)
  await tapAt(no.x + 40, no.y + 20)
  expect([await question.count(), await on.button('写跟进').isVisible()]).toEqual([0, true])

  await on.button('更多').tap()
  await app.page.clock.runFor(5000)
  await tap()
  await app.page.clock.runFor(5000)
  await tap()
  await app.says('删除成功')
  expect(await deletions()).toBe(1)
})

it('removes one row for a double tap, not the next one, too, nor one that has just moved up', async () => {
  const on = onForm(app)
  const templates = await on.ask<{ approvalTemplateVoList: { id: string; templateTypeId: string }[] }[]>(
    'get',
    '/crm/approvalTemplateType/formList',
  )
  const { id, templateTypeId } = templates.flatMap(type => type.approvalTemplateVoList)[0]!
  await app.open(
    `/crm/pages/newApprovalForm/newApprovalForm?templateId=${id}&typeId=${templateTypeId}&templateName=x`,
  )
  for (let times = 0; times < 4; times++) await on.button('添加审核人').tap()
  const removers = on.button('移除审核人')
  expect(await removers.count()).toBe(4)

  await inHaste()
  const { x, y } = (await removers.first().boundingBox())!
  const next = (await removers.nth(1).boundingBox())!
  await tapAt(x + 20, y + 20)
  await tapAt(x + 20, y + 20)
  expect(await removers.count()).toBe(3)

  await app.page.clock.runFor(5000)
  await tapAt(x + 20, y + 20)
  await tapAt(next.x + 20, next.y + 20)
  expect(await removers.count()).toBe(2)
})

it('saves no record for the second tap on 编辑, however late its form comes', async () => {
  const on = onDetail(app)
  await on.openFromList('/crm/pages/crmList/contacts')
  const form = await app.hold('/crm/contacts/form')
  const { x, y } = (await on.button('编辑').boundingBox())!
  const saves = async () => (await app.requests('/crm/contacts*', 'PUT')).length
  await inHaste()
  const tap = () => tapAt(x + 20, y + 20)

  await tap()
  await form.asked()
  await on.button('提交').waitFor()
  // answers of several seconds each
  await app.page.clock.runFor(10_000)
  await app.server('release', {})
  await expect.poll(() => on.button('提交').isEnabled()).toBe(true)
  await tap()
  await app.page.clock.runFor(1000)
  expect(await saves()).toBe(0)
  await tap()
  await expect.poll(saves).toBe(1)
})

it('ticks a task off for a double tap, and opens it again for a later one', async () => {
  const { records } = await onForm(app).ask<{ records: { id: string }[] }>(
    'post',
    '/system/workTasks/myPage',
    {},
  )
  await app.open(`/pages/workTasks/detail?id=${records[0]!.id}`)
  const box = app.top('').getByRole('checkbox', { name: '完成' })
  await expect.poll(() => box.isEnabled()).toBe(true)
  await inHaste()
  const { x, y } = (await box.boundingBox())!
  // beside the box, on its label
  const tap = () => tapAt(x - 4, y - 4)
  await tap()
  await expect.poll(() => box.isEnabled()).toBe(true)
  await tap()
  expect(await box.isChecked()).toBe(true)
  await app.page.clock.runFor(1000)
  await tap()
  await expect.poll(() => box.isChecked()).toBe(false)
})

it('ticks one task after the other where they stand, before the first answer has come', async () => {
  const complete = '/system/workTasks/complete/*'
  await app.open('/pages/toDeal/index')
  await app.page.getByRole('tab', { name: /^任务/ }).tap()
  const boxes = app.top('.task-row').getByRole('checkbox')
  await boxes.nth(2).waitFor()
  const { records } = await onForm(app).ask<{ records: { id: string }[] }>(
    'post',
    '/system/workTasks/myPage',
    { complete: ['0'] },
  )
  const places = await boxes.evaluateAll(inputs =>
    inputs.map(input => input.getBoundingClientRect().toJSON()),
  )
  await app.hold(complete)
  await inHaste()
  for (const { x, y } of places.slice(0, 2)) await tapAt(x + 8, y + 8)
  const ticked = async () => (await app.requests(complete)).map(({ url }) => url.split('/').at(-1))
  await expect.poll(ticked).toEqual(records.slice(0, 2).map(({ id }) => id))
  expect(await boxes.count()).toBe(places.length)
  await app.server('release', {})
  for (const box of [boxes.first(), boxes.nth(1)]) await expect.poll(() => box.isEnabled()).toBe(true)
  await app.page.clock.runFor(2000)
  await expect.poll(() => boxes.count()).toBe(places.length - 2)
  // meant for the row that stood there before the others moved up
  await tapAt(places[0]!.x + 8, places[0]!.y + 8)
  expect(await ticked()).toHaveLength(2)
})

it('stays on the tab that was tapped when another one comes late, and lies there by the second tap', async () => {
  const on = onDetail(app)
  const modules = '/system/module/formStyleList'
  // however often they are asked for, while the ticket is on its way too
  const busy = `**/api${modules}*`
  await app.page.route(busy, request => request.fulfill({ json: { msg: '系统繁忙' } }))
  await on.openFromList('/tallwick/pages/ticketList/ticketList?type=allTicket')
  await on.tab('流程记录').waitFor()
  await on.act('编辑')
  await app.top('.edit-frame').waitFor()
  await app.page.unroute(busy)
  const late = await app.hold(modules)
  await inHaste()
  await app.page.goBack()
  await late.asked()
  const { x, y } = (await on.tab('流程记录').boundingBox())!

  await tapAt(x + 20, y + 20)
  await app.server('release', {})
  await on.tab('备件明细').waitFor()
  await tapAt(x + 20, y + 20)
  expect(await on.tab('流程记录').getAttribute('aria-selected')).toBe('true')
})

it('turns a wheel on by one for each tap beside its middle', async () => {
  await app.open('/pages/schedule/form')
  await app.top('').getByRole('button', { name: /09:00/ }).tap()
  const wheel = app.page.getByRole('spinbutton', { name: '分' })
  await wheel.waitFor()
  await inHaste()
  const { x, y, width, height } = (await wheel.boundingBox())!
  for (let times = 0; times < 3; times++) await tapAt(x + width / 2, y + (height * 5) / 6)
  expect(await wheel.getAttribute('aria-valuetext')).toBe('03')
})

it('hides one tab after the other for quick taps at one place, and a single one for a double tap', async () => {
  await app.open('/crm/pages/setLabelBar/setLabelBar')
  const hide = app.top('').getByRole('button', { name: /^隐藏/ })
  await hide.first().waitFor()
  const names = await hide.evaluateAll(buttons => buttons.map(button => button.ariaLabel))
  await inHaste()
  const { x, y } = (await hide.first().boundingBox())!
  const at = [x + 8, y + 8] as const
  const under = () =>
    app.page.evaluate(([x, y]) => document.elementFromPoint(x, y)?.closest('button')?.ariaLabel, at)
  await tapAt(...at)
  await expect.poll(under).toBe(names[1])
  await tapAt(...at)
  expect(await hide.count()).toBe(names.length - 1)
  await app.page.clock.runFor(300)
  await tapAt(...at)
  expect(await hide.count()).toBe(names.length - 2)

  // the finger is on its way to a tile that the last one to leave has moved
  await app.page.clock.runFor(5000)
  const next = (await hide.nth(1).boundingBox())!
  await tapAt(...at)
  await tapAt(next.x + 8, next.y + 8)
  expect(await hide.count()).toBe(names.length - 3)

  const edit = (await app.top('').getByRole('button', { name: '编辑' }).boundingBox())!
  for (let times = 0; times < 2; times++) await tapAt(edit.x + 20, edit.y + 20)
  expect(await app.top('').getByRole('button', { name: '完成' }).count()).toBe(1)
})
