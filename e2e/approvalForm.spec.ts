import { beforeEach, expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { MANAGER, onForm, type OnForm } from './form'

const FORM = '/crm/pages/newApprovalForm/newApprovalForm'

interface Template {
  id: string
  name: string
  templateTypeId: string
}

let app: Visit
let on: OnForm
beforeEach(async () => {
  app = await visit(MANAGER)
  on = onForm(app)
  return () => expect(app.problems).toEqual([])
})

async function templateOf(name: string) {
  const types = await on.ask<{ approvalTemplateVoList: Template[] }[]>(
    'get',
    '/crm/approvalTemplateType/formList',
  )
  const template = types.flatMap(type => type.approvalTemplateVoList).find(other => other.name === name)!
  return new URLSearchParams({
    templateName: name,
    templateId: template.id,
    typeId: template.templateTypeId,
  })
}

/** As somebody on a phone of their own: the first waiting task about the form. */
async function openTask(person: Visit, form: string) {
  await person.open('/pages/toDeal/index')
  const pane = person.page.getByRole('tab', { name: /^待(审|处理)(\(|$)/ })
  const task = person.top('.flow-task').filter({ hasText: form }).first()
  await expect
    .poll(async () => {
      for (const tab of await pane.all()) {
        await tab.tap()
        await person.page.waitForLoadState('networkidle')
        if (await task.isVisible()) return true
      }
      return false
    })
    .toBe(true)
  await task.getByRole('heading').tap()
  await person.top('.detail-card').waitFor()
}

async function choosePerson(name: string) {
  await on.sheet().getByText(name).tap()
  await on.sheet().getByRole('button', { name: '确定' }).tap()
}

it('goes to its reviewers one after another, with the fields of its template', async () => {
  await app.open(`${FORM}?${await templateOf('样机借用')}`)
  await on.field('所属客户').tap()
  await on.sheet().locator('.choice-row').first().tap()
  await on.button('提交').tap()
  await app.says('请选择审核人')
  await on.field('审核人').first().tap()
  await choosePerson('方雨桐')
  await on.button('添加审核人').tap()
  await on.button('添加审核人').tap()
  await on.field('审核人').last().tap()
  await choosePerson('陈志远')
  await on.button('提交').tap()
  await app.says('请填写审批内容')
  await on.screen.getByRole('textbox', { name: '审批内容' }).fill('试跑一周')
  await on.input('样机型号').fill('VS-100')
  for (const end of ['开始时间', '结束时间']) {
    await on.screen.getByText(end).tap()
    await on.sheet().getByText('确定').tap()
  }
  await on.screen.getByRole('checkbox', { name: '治具' }).tap()
  await on.button('提交').dblclick()
  await app.says('提交成功')

  const forms = await on.sent<{ reviewUserId: string[]; approvalDetailList: { systemField: string }[] }>(
    'POST',
    '/crm/approval',
  )
  expect(forms).toHaveLength(1)
  expect(forms[0]).toMatchObject({
    name: '',
    flowType: 'other',
    content: expect.stringContaining('试跑一周'),
  })
  // the line that stayed empty counts for nobody
  expect(forms[0]!.reviewUserId).toHaveLength(2)
  const [stored] = await on.records<{ id: string; name: string }>('/crm/approval/page')
  expect(stored!.name).toContain('样机借用')

  await app.open(`${FORM}?id=${stored!.id}&${await templateOf('样机借用')}`)
  await expect.poll(() => on.input('样机型号').inputValue()).toBe('VS-100')
  expect(await on.field('审核人').first().isDisabled()).toBe(true)
  await on.button('提交').tap()
  await app.says('提交成功')
  const [change] = await on.sent('PUT', '/crm/approval')
  expect(change).toMatchObject({ id: stored!.id, name: stored!.name, flowType: 'other' })
})

it('is written by its content alone where the template has no fields', async () => {
  const template = await templateOf('样机借用')
  const path = `/crm/approval/form?approvalTemplateId=${template.get('templateId')}`
  const data = await on.ask<{ approvalTemplate: object }>('get', path)
  const approvalTemplate = { ...data.approvalTemplate, defineFormList: null }
  await app.server('disturb', {
    path: '/crm/approval/form',
    reply: { code: 200, data: { approvalTemplate } },
  })
  const [customer] = await on.records<{ id: string; name: string }>('/crm/customer/page')
  template.append('customerId', customer!.id)
  await app.open(`${FORM}?${template}`)
  await on.field('审核人').tap()
  await choosePerson('方雨桐')
  await on.screen.getByRole('textbox', { name: '审批内容' }).fill('试跑一周')
  await on.button('提交').tap()
  await app.says('提交成功')
  expect(await on.sent('POST', '/crm/approval')).toMatchObject([{ approvalDetailList: [] }])
})

it('is mended from its task when it was sent back, and goes to its reviewer again', async () => {
  const author = await visit({ phone: '13800000002', world: app.world })
  const mine = onForm(author, { phone: '13800000002', company: MANAGER.company })
  const template = await templateOf('样机借用')
  const [customer] = await on.records<{ id: string }>('/crm/customer/page')
  const { id: manager } = await on.ask<{ id: string }>('get', '/system/user/getMyInfo')
  const { defineFormList } = (
    await on.ask<{ approvalTemplate: { defineFormList: { id: string; formType: string }[] } }>(
      'get',
      `/crm/approval/form?approvalTemplateId=${template.get('templateId')}`,
    )
  ).approvalTemplate
  await mine.ask('post', '/crm/approval', {
    approvalTemplateId: template.get('templateId'),
    customerId: customer!.id,
    content: '<p>试跑一周</p>',
    reviewUserId: [manager],
    approvalDetailList: defineFormList.map(({ id, formType }) => ({
      defineFormId: id,
      defineFormContent: formType === 'date_range' ? '["2026-12-24","2026-12-31"]' : '',
    })),
  })

  await openTask(app, '样机借用')
  await app.page.getByRole('button', { name: '驳回', exact: true }).tap()
  await app.page.getByRole('textbox', { name: '请输入备注' }).fill('写明型号')
  await app.page.getByRole('button', { name: '确定', exact: true }).tap()
  await app.says('操作成功')

  await openTask(author, '样机借用')
  await author.page.getByRole('button', { name: '填写', exact: true }).tap()
  await expect.poll(() => mine.screen.getByRole('textbox', { name: '审批内容' }).innerText()).toBe('试跑一周')
  await mine.input('样机型号').fill('VS-100')
  await mine.button('提交').tap()
  await author.says('提交成功')
  await author.top('.detail-card').waitFor()
  expect(author.problems).toEqual([])

  await openTask(app, '样机借用')
  await app.top('.detail-card').getByText('样机借用').waitFor()
  await app.page.getByText('VS-100').waitFor()
  await app.page.getByRole('button', { name: '同意', exact: true }).tap()
  await app.page.getByRole('button', { name: '确定', exact: true }).tap()
  await app.says('操作成功')
})
