/** Approvals, from the waiting task to the decision. */
import { beforeEach, describe, expect, it } from 'vitest'
import { visit, type Visit } from './app'

const MANAGER = { phone: '13800000001', company: '青屿自动化' }

let app: Visit
beforeEach(async () => {
  app = await visit(MANAGER)
  return () => expect(app.problems).toEqual([])
})

const button = (name: string | RegExp) => app.page.getByRole('button', { name, exact: true })
const tab = (name: string | RegExp) => app.page.getByRole('tab', { name })
const dialog = () => app.page.getByRole('dialog')
const remark = () => app.page.getByRole('textbox', { name: '备注' })
const decisions = async (call: string) =>
  (await app.requests(`/flowable/task/${call}`)).map(({ body }) => JSON.parse(body))
/** The number on a tab such as 待审核(42). */
const count = async (name: string) =>
  Number((await tab(new RegExp(`^${name}\\(`)).innerText()).match(/\d+/)![0])

describe('the list of tasks', () => {
  it('a handled task leaves the waiting ones, wherever it stood, and the counts follow', async () => {
    await app.open('/pages/toDeal/index')
    const task = app.top('.flow-task')
    await task.first().waitFor()
    const waiting = await count('待审核')
    await task.nth(19).scrollIntoViewIfNeeded()
    await expect.poll(() => task.count()).toBe(40)
    await task.first().getByRole('button', { name: '拒绝' }).tap()
    await button('确定').tap()
    await app.says('请填写意见')
    await remark().fill('内容太少')
    await button('确定').dblclick()
    await app.says('操作成功')
    await expect.poll(() => count('待审核')).toBe(waiting - 1)
    await expect.poll(() => count('待审')).toBe(waiting - 1)
    expect(await task.count()).toBe(40)
    expect((await decisions('reject')).map(({ comment }) => comment)).toEqual(['内容太少'])

    await tab('已审核').tap()
    await expect.poll(() => task.first().innerText()).toContain('已拒绝')
  })

  it('keeps the remark when the server refuses, and drops it with the dialog', async () => {
    await app.open('/pages/toDeal/index')
    await app.top('.flow-task').first().getByRole('button', { name: '同意' }).tap()
    await remark().fill('请尽快回访')
    const refusal = { code: 500, success: 1, msg: '任务已被处理' }
    await app.server('disturb', { path: '/flowable/task/complete', reply: refusal })
    await button('确定').tap()
    await app.says('任务已被处理')
    expect(await remark().inputValue()).toBe('请尽快回访')
    await button('取消').tap()
    await expect.poll(() => dialog().count()).toBe(0)
  })
})
