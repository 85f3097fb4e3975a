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
  await on.screen.getByRole('textbox', { name: '请输入审批内容' }).fill('试跑一周')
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
