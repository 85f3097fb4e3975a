import { expect, it } from 'vitest'
import { visit, type Visit } from './app'

let app: Visit

async function enter(address: string) {
  app = await visit({ phone: '13800000001' })
  await app.open(address)
}
const button = (name: string) => app.top('').getByRole('button', { name }).first()

it('sends a material into the open chat, and nothing that could not be uploaded', async () => {
  await enter('/qwAssistant/pages/database/database?sourceType=2')
  await app.page.getByText('常用话术').tap()
  await app.top('.material').filter({ hasText: '节日问候' }).getByText('发送').tap()
  await app.says('已发到企微会话：您好，祝您节日快乐')
  await app.page.getByRole('button', { name: '基础库' }).tap()
  await app.page.getByText('报价模板').tap()
  await app.server('disturb', { path: '/corp/corpDocument/wxUpload', reply: { msg: '文件已过期' } })
  await app.top('.material').filter({ hasText: '标准报价单' }).getByText('发送').tap()
  await app.says('文件已过期')
  expect(await app.requests('/corp/corpDocument/click')).toHaveLength(2)
  expect(app.problems).toEqual([])
})

it('reports a planned message once all of it has been sent', async () => {
  await enter('/qwAssistant/pages/sop/sop')
  const task = () => app.top('article').filter({ hasText: '方案我已更新' })
  await app.server('disturb', { path: '/corp/corpDocument/wxUpload', reply: { msg: '文件已过期' } })
  await task().getByText('发送').tap()
  await app.says('文件已过期')
  expect(await app.requests('/corp/corpSopDate/sendByDetailDateId')).toEqual([])
  await task().getByText('发送').tap()
  await expect.poll(async () => (await app.requests('/corp/corpSopDate/sendByDetailDateId')).length).toBe(1)
})

it('puts what a customer waits for to the AI, and its answer into the chat', async () => {
  await enter('/qwAssistant/pages/ai/index')
  await app.page.getByText('下单后多久能到货？').tap()
  await app.page.getByText('常规交期为合同生效后').waitFor()
  await button('发送回复').tap()
  await app.says('已发到企微会话：常规交期')
})

it('finds an article, follows it and asks for the right to another', async () => {
  await enter('/qwAssistant/pages/knowledge/index')
  await app.top('button').filter({ hasText: '全部知识库' }).last().tap()
  await app.top('.paged-list button').filter({ hasText: '销售手册' }).tap()
  await app.top('.nav-tree button').filter({ hasText: '客户拜访流程' }).tap()
  // the diagram is a picture: nothing in it can run
  await app.top('.language-mermaid img').waitFor()
  await button('关注').tap()
  await expect.poll(async () => (await app.requests('/app/knowledgeCollectRecord')).length).toBe(1)
  await app.page.goBack()
  await app.top('.nav-tree button').filter({ hasText: '大客户底价' }).tap()
  await app.server('disturb', { path: '/app/knowledgeApplyAuth/apply', reply: { msg: '审批人已离职' } })
  await button('发送申请').tap()
  await app.says('审批人已离职')
  await button('发送申请').tap()
  await app.page.getByText('权限申请中...请稍后再试').waitFor()
})
