import { beforeEach, expect, inject, it } from 'vitest'
import { visit, type Visit } from './app'
import { onDetail, type OnDetail } from './detail'

const MANAGER = { phone: '13800000001', company: '青屿自动化' }

let app: Visit
let on: OnDetail
beforeEach(async () => {
  app = await visit(MANAGER)
  on = onDetail(app)
})

interface Opportunity {
  id: string
  processName?: string
  processBoostId?: string
}

const stageName = async () => (await app.top('.stage-flow__current').innerText()).split('：')[1]?.trim()

async function post<T>(path: string, data: object): Promise<T> {
  const headers = { Authorization: await app.server<string>('signIn', MANAGER), 'Login-Client': 'App' }
  const reply = await app.page.request.post(`${inject('appUrl')}api/crm/opportunity${path}`, {
    headers,
    data,
  })
  return (await reply.json()).data
}

const openRecord = (id: string) => app.open(`/crm/pages/customerDetail/opportunityDetail?id=${id}`)

/** Opens one of the user's own that has a sales process, by its stage. */
async function open(stage: string) {
  const { records } = await post<{ records: Opportunity[] }>('/page?current=1&size=100', { scope: 'my' })
  const found = records.find(({ processName, processBoostId }) => processBoostId && processName === stage)
  await openRecord(found!.id)
}

async function openAt(stage: string) {
  await open(stage)
  await expect.poll(stageName).toBe(stage)
}

it('is brought through its stages, and won', async () => {
  await openAt('初步接洽')
  for (const next of ['需求确认', '方案报价', '商务谈判']) {
    await on.act('修改商机阶段')
    await on.button('推进至下一个阶段').dblclick()
    await expect.poll(stageName).toBe(next)
  }

  await on.act('修改商机阶段')
  await on.button('推进至下一个阶段').tap()
  await app.says('已是最后一个阶段，请直接选择结果')
  await on.sheet('商机阶段').getByRole('button', { name: '赢单' }).tap()
  await on.answer('确定将商机阶段变更为', '确定').tap()
  await app.says('恭喜赢单！')
  await expect.poll(stageName).toBe('赢单')
  await expect.poll(on.actions).not.toContain('修改商机阶段')
  expect(app.problems).toEqual([])
})

it('says that its stages could not be read, and reads them again', async () => {
  await app.server('disturb', { path: '/crm/processFlow/list', reply: { msg: '流程已停用' } })
  await open('初步接洽')
  await app.says('流程已停用')
  expect(await app.top('.stage-flow').innerText()).not.toContain('该阶段任务')
  // a follow-up would find no stage to choose
  expect(await app.page.evaluate(() => localStorage.getItem('processBoostList'))).toBeNull()
  await app.top('.stage-flow').getByRole('button', { name: '点击重试' }).tap()
  await expect.poll(stageName).toBe('初步接洽')
  await app.top('.stage-flow').getByText('该阶段任务').waitFor()
})

it('without a sales process is moved by hand, and lost for a reason', async () => {
  await openRecord((await post<Opportunity>('', {})).id)
  await expect.poll(stageName).toBe('初步接洽')
  expect(await app.top('.stage-task').count()).toBe(0)
  await on.act('修改商机阶段')
  await on.sheet('商机阶段').getByRole('button', { name: '需求确认' }).tap()
  await on.answer('确定将商机阶段变更为', '取消').tap()
  await on.sheet('商机阶段').getByRole('button', { name: '需求确认' }).tap()
  await on.answer('确定将商机阶段变更为', '确定').tap()
  await expect.poll(stageName).toBe('需求确认')

  await on.act('修改商机阶段')
  await on.sheet('商机阶段').getByRole('button', { name: '输单' }).tap()
  const reasons = on.sheet('输单原因')
  await reasons.getByRole('button', { name: '确定' }).tap()
  await app.says('请选择失单原因！')
  await reasons.getByText('选择同行').tap()
  await reasons.getByRole('button', { name: '确定' }).tap()
  await expect.poll(stageName).toBe('输单')
  await expect.poll(() => app.top('.event').first().innerText()).toContain('选择同行')
  expect((await on.sent('/crm/opportunity/updateProcess')).at(-1)).toMatchObject({ reason: '选择同行' })
})

it('ties contacts to itself, hidden ones included, and nobody before it knows who is tied', async () => {
  await openAt('初步接洽')
  const sheet = on.sheet('绑定联系人')
  const confirm = sheet.getByRole('button', { name: '确定' })

  const tied = await app.hold('/crm/opportunity/contactsList', { reply: {} })
  await on.act('绑定联系人')
  await sheet.getByRole('checkbox').first().waitFor()
  await tied.release()
  await confirm.tap()
  await app.says('已绑定的联系人加载失败，请重新打开')
  expect(await on.sent('/crm/opportunity/bindContacts', 'POST')).toEqual([])
  await sheet.getByRole('button', { name: '取消' }).tap()

  await on.act('绑定联系人')
  const boxes = sheet.getByRole('checkbox')
  await expect.poll(() => sheet.getByRole('checkbox', { checked: true }).count()).toBe(1)
  await sheet.getByRole('checkbox', { checked: false }).first().tap()
  await sheet.getByPlaceholder('搜索').fill('没有这个人')
  await sheet.getByPlaceholder('搜索').press('Enter')
  await expect.poll(() => boxes.count()).toBe(0)
  await confirm.tap()
  await app.says('操作成功')
  const [{ contactsIdList }] = await on.sent('/crm/opportunity/bindContacts', 'POST')
  expect(contactsIdList).toHaveLength(2)
  await expect.poll(() => app.top('.event').first().innerText()).toContain('编辑了')
  await on.tab('联系人').tap()
  await expect.poll(() => app.top('.link-row').count()).toBe(2)
})

it('watches its competitors', async () => {
  await openAt('初步接洽')
  await on.act('新建竞争对手')
  const form = on.sheet('添加竞争对手')
  await form.getByRole('button', { name: '确认提交' }).tap()
  await app.says('请输入对手名称')
  await form.getByRole('textbox', { name: '对手名称' }).fill('无锡锐捷<视觉>')
  await app.page.goBack()
  const question = app.page.getByRole('dialog').filter({ hasText: '内容尚未保存' })
  await question.getByRole('button', { name: '取消' }).tap()
  await form.getByRole('button', { name: '确认提交' }).dblclick()
  await app.says('操作成功')

  await on.tab('竞争对手').tap()
  await app.top('.link-row').filter({ hasText: '无锡锐捷<视觉>' }).tap()
  await on.sheet('竞争对手详情').getByRole('button', { name: '编辑' }).tap()
  await on.sheet('编辑竞争对手').getByRole('textbox', { name: '策略' }).fill('比交期')
  await on.sheet('编辑竞争对手').getByRole('button', { name: '确认提交' }).tap()
  await app.top('.link-row').filter({ hasText: '无锡锐捷<视觉>' }).tap()
  const detail = on.sheet('竞争对手详情')
  await detail.getByText('比交期').waitFor()
  await detail.getByRole('button', { name: '删除' }).tap()
  await on.answer('确认删除竞争对手？', '确定').tap()
  await app.says('删除成功')
  await expect.poll(() => app.top('.link-row').filter({ hasText: '无锡锐捷' }).count()).toBe(0)
  expect(app.problems).toEqual([])
})
