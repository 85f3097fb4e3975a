/*
 * Tests the screen of a single clue: which actions it offers in which state, what they do to the
 * clue and to the lists, and how its stages and their tasks move on. Each test starts with a visit
 * of its own, kept in app and on. A clue is reached in one of three ways: with a made-up reply of
 * the server, through a list, or by looking up one that stands at a given stage. Several tests
 * hold back the reading that follows a change, to see that the screen goes on from the newest
 * state meanwhile.
 */
import { beforeEach, describe, expect, inject, it } from 'vitest'
import { textOf, visit, type Visit } from './app'
import { onDetail, type OnDetail } from './detail'

const MANAGER = { phone: '13800000001', company: '青屿自动化' }
const SCREEN = '/crm/pages/customerDetail/clueDetail'
const OWN = '/crm/pages/crmList/clue?pageType=clue&scope=my'

let app: Visit
let on: OnDetail
beforeEach(async () => {
  app = await visit(MANAGER)
  on = onDetail(app)
})

/** Opens a clue of our own making: the server's reply to the screen's request. */
async function openRecord(record: object) {
  // The record comes last, so it can override the defaults: a clue in a pool sets isAssign back to
  // 0. The reply is used up to nine times, which leaves room for the screen to read the clue
  // again.
  const reply = { code: 200, success: 0, data: { id: '7', isAssign: 1, ...record } }
  await app.server('disturb', { path: '/crm/clue/7', times: 9, reply })
  await app.open(`${SCREEN}?id=7`)
  await app.page.getByText('未成交').waitFor()
}

interface Clue {
  id: string
  processName?: string
  processBoostId?: string
}

/** Opens one of the user's own clues, by its stage. */
async function openAt(stage: string) {
  // Asks the server directly, with a sign-in of its own, because the screen has to be opened with
  // an id that is not known yet.
  const headers = { Authorization: await app.server<string>('signIn', MANAGER), 'Login-Client': 'App' }
  const url = `${inject('appUrl')}api/crm/clue/page?current=1&size=100`
  const reply = await app.page.request.post(url, { headers, data: { scope: 'my', status: ['1', '2'] } })
  const clues: Clue[] = (await reply.json()).data.records
  // A stage name alone is not enough, the clue must also have a processBoostId. If none stands at
  // that stage, the next line throws and the test fails there.
  const clue = clues.find(({ processName, processBoostId }) => processBoostId && processName === stage)
  await app.open(`${SCREEN}?id=${clue!.id}`)
  // Returns once the stage is on the screen, so callers can tap it at once.
  await expect.poll(stageName).toBe(stage)
}

/**
 * Takes what stands between the first full-width colon and the next, if there is one. Without a
 * colon it answers undefined, so a poll simply asks again.
 */
const stageName = async () => (await app.top('.stage-flow__current').innerText()).split('：')[1]?.trim()
/** They open to the owner, once it is known who that is. */
const stages = () => app.top('button.stage-flow__current')

const pooled = { isAssign: 0, isCanDraw: 1, isCanAssign: 1 }
/**
 * In the order of the screen, as the comparison is strict about it. From index 3 on these are 转移,
 * 合并, 分享 and 删除; the case without stages puts 转客户 in front of them.
 */
const withStages = ['写跟进', '关注', '编辑', '转移', '合并', '分享', '删除']

describe('a clue', () => {
  // A clue with stages does not offer 转客户 here, since its stages lead to the conversion. In a
  // pool, isCanDraw and isCanAssign make the difference between the first two cases: without them
  // 领取 and 分配 are gone.
  it.each([
    ['in a pool', { ...pooled, status: 1 }, ['写跟进', '关注', '编辑', '领取', '分配', '删除']],
    ['in a pool of others', { isAssign: 0, status: 1 }, ['写跟进', '关注', '编辑', '删除']],
    ['without stages', { status: 2 }, ['写跟进', '关注', '编辑', '转客户', ...withStages.slice(3)]],
    ['of somebody else', { status: 2, processBoostId: '5' }, withStages],
    ['that became a customer', { status: 3 }, ['关注', '分享', '删除']],
    ['that was deleted', { status: 2, isDeleted: 1 }, []],
  ])('%s offers what can be done', async (_, record, expected) => {
    await openRecord(record)
    await expect.poll(on.actions).toEqual(expected)
  })

  it('tells where it came from', async () => {
    // midInfo is JSON inside a string and names a titleId but no video, so one row shows 88120 and
    // the other two dashes.
    const receptionResourceDetailVo = {
      appName: 'XJ',
      planName: '秋季投放',
      clueSource: 3,
      externalUrl: 'javascript:alert(1)',
      midInfo: '{"titleId":"88120"}',
    }
    await openRecord({ source: 'tengxun', receptionResourceDetailVo })
    await expect.poll(() => app.top('.detail-card dl').innerText()).toContain('蹊径落地⻚')
    await on.tab('线索详情').tap()
    // Labels and values are separated by line breaks that depend on the layout; without white
    // space they can be compared as one run of text.
    const lines = (await app.top('.info-rows').nth(1).innerText()).replace(/\s+/g, '')
    expect(lines).toContain('推广计划名称:秋季投放')
    expect(lines).toContain('线索类型:--线索类型:--落地页链接:javascript:alert(1)标题ID:88120视频ID:--')
    // An address with this scheme is shown as text, and must not become something to tap.
    expect(await on.button('javascript:alert(1)').count()).toBe(0)
  })

  it('is claimed out of a pool, and handed on to a colleague', async () => {
    // The name is kept, as it is the way to find the clue in the list again after the transfer.
    const name = await on.openFromList('/crm/pages/crmList/clue?pageType=cluePool')
    await on.act('领取')
    await on.answer('确认领取线索？', '确定').tap()
    await app.says('领取成功')
    await on.act('转移')
    await on.sheet('选择负责人').getByText('方雨桐').tap()
    await on.sheet('选择负责人').getByRole('button', { name: '确定' }).tap()
    await on.answer('确认将线索转移到【方雨桐】？', '确定').tap()
    await app.says('转移成功')
    // Waits for a card first, because a list that is still loading would also count zero cards
    // with this name.
    await app.top('.record-card').first().waitFor()
    await expect.poll(() => app.top('.record-card').filter({ hasText: name }).count()).toBe(0)
  })

  it('is given back to a pool for a reason', async () => {
    await on.openFromList(OWN)
    await on.act('放弃')
    const sheet = on.sheet('放弃线索')
    await sheet.getByRole('button', { name: '确定' }).tap()
    await app.says('请选择公海')
    await sheet.getByRole('button', { name: /请选择公海/ }).tap()
    await on.sheet('选择公海').getByText('展会线索池').tap()
    await sheet.getByPlaceholder('请填写放弃原因').fill('没有预算')
    // Tapped twice on purpose. The array below must match in length too, so a second request would
    // fail the test.
    await sheet.getByRole('button', { name: '确定' }).dblclick()
    await app.says('操作成功')
    expect(await on.sent('/crm/clue/abandon')).toMatchObject([
      { abandonReason: '没有预算', processFlowId: '' },
    ])
    await app.top('.record-card').first().waitFor()
  })

  it('shows with whom it has just been shared', async () => {
    await on.openFromList(OWN)
    // The list of shares is loaded before anything is shared, so the row at the end proves that
    // the open tab takes up the change.
    await on.tab('分享列表').tap()
    await app.top('.load-note').waitFor()
    await on.act('分享')
    await on.button(/请选择共享员工/).tap()
    const picker = on.sheet('选择负责人')
    await picker.getByText('方雨桐').tap()
    await picker.getByRole('button', { name: '确定' }).tap()
    await picker.waitFor({ state: 'detached' })
    await app.page.getByText('共1人').waitFor()
    await on.button('确定').tap()
    await app.top('.share-row').waitFor()
  })

  it('shows its tags as they are when the answer to their change was lost', async () => {
    await on.openFromList(OWN)
    await on.button('+ 添加标签').tap()
    const picker = on.sheet('标签')
    const tag = picker.locator('[aria-pressed=false]').first()
    // Read before the tap: the locator looks for the first tag that is not pressed each time it is
    // used, and would mean the next tag afterwards.
    const name = await tag.innerText()
    await tag.tap()
    // the browser itself sends again over each other connection that stands
    await app.server('disturb', { path: '/crm/clue/updateTag', drop: 'reply', times: 20 })
    await picker.getByRole('button', { name: '确定' }).tap()
    await on.sheet('内容可能已经提交').getByText('我知道了').tap()
    await picker.getByRole('button', { name: '取消' }).tap()
    // The change was stored although its reply got lost. Even after cancelling, the screen has to
    // show the new tag, and the journey has to tell of it.
    await app.top('.clue-tags').getByText(name, { exact: true }).waitFor()
    await expect.poll(() => app.top('.event').first().innerText()).toContain('编辑了')
  })

  it('is merged with others, whichever of them stays', async () => {
    const name = await on.openFromList(OWN)
    const picker = on.sheet('合并线索')
    const found = picker.getByRole('radio')
    const confirm = on.sheet('选择合并方向').getByRole('button', { name: '确定' })
    const choose = async () => {
      // Finds the name before the tap and gives it back, so the caller can tell later which of the
      // two clues is still there.
      const other = found.first()
      const otherName = await textOf(other)
      await other.tap()
      await picker.getByRole('button', { name: '确定' }).tap()
      return otherName
    }
    const search = async (text: string) => {
      await picker.getByPlaceholder('请输入线索名称').fill(text)
      await picker.getByPlaceholder('请输入线索名称').press('Enter')
    }
    await on.act('合并')
    await search('包装')
    await found.first().tap()
    // what can no longer be seen is no longer chosen
    await search('没有这条线索')
    await picker.getByRole('button', { name: '确定' }).tap()
    await app.says('请选择合并数据')
    await search('包装')
    const merged = await choose()
    // Counted before the merge is confirmed. If three were found, two must be left when the picker
    // opens again.
    const others = (await found.count()) - 1
    await confirm.tap()
    await app.says('操作成功')

    await on.act('合并')
    await expect.poll(() => found.count()).toBe(others)
    expect((await found.allTextContents()).join()).not.toContain(merged)
    const otherName = await choose()
    // Without this step the opened clue stays, as in the first merge. Switched round, the other
    // one stays, and the list must contain that one and no longer the clue that was open.
    await on.button(/点击切换方向/).tap()
    await confirm.tap()
    await app.says('操作成功')
    await expect.poll(() => app.top('.record-card').filter({ hasText: otherName }).count()).toBe(1)
    await expect.poll(() => app.top('.record-card').filter({ hasText: name }).count()).toBe(0)
  })
})

describe('the stages of a clue', () => {
  it('are gone through one by one, and told in the journey', async () => {
    await openAt('已联系')
    await stages().tap()
    // A double tap may advance by one stage only: from 已联系 the clue has to arrive at 有意向.
    await on.button('推进至下一阶段').dblclick()
    await app.says('修改成功！')
    await expect.poll(stageName).toBe('有意向')
    await expect.poll(() => app.top('.event').first().innerText()).toContain('有意向')

    await stages().tap()
    // There is no stage after this one, so the tap gives a hint and the stage remains; a result
    // has to be chosen instead.
    await on.button('推进至下一阶段').tap()
    await app.says('已是最后一个阶段，请直接选择结果')
    expect(await stageName()).toBe('有意向')
    await on.button('转为客户').tap()
    await expect.poll(() => app.page.url()).toMatch(/turnClue\?id=\d+&processFlowId=\d+/)
  })

  it('go on from the one that was reached last, also before that has been read again', async () => {
    await openAt('新线索')
    // The query stands behind the hash, where the search part of a URL does not include it, so the
    // address is split by hand.
    const id = new URLSearchParams(app.page.url().split('?')[1]).get('id')
    const advance = async () => {
      await stages().tap()
      await on.button('推进至下一阶段').tap()
    }
    const reading = await app.hold(`/crm/clue/${id}`)
    await advance()
    await app.says('修改成功！')
    // This task belongs to the stage that has just been left. Tapping it before the clue is read
    // again must not lead away to a follow-up, which the address confirms below.
    await on.button('处理任务：首次电话联系').tap()
    await reading.release()
    await expect.poll(stageName).toBe('已联系')
    expect(app.page.url()).toContain('clueDetail')

    await stages().tap()
    await on.button('新线索').tap()
    await on.answer('确定将线索阶段变更为', '确定').tap()
    await expect.poll(stageName).toBe('新线索')
    // Two advances while the reading is held: from 新线索 to 已联系, then to 有意向. Were the second to
    // start from the stage last read, it would end at 已联系 again.
    const second = await app.hold(`/crm/clue/${id}`)
    await advance()
    await app.says('修改成功！')
    await advance()
    await second.release()
    await expect.poll(stageName).toBe('有意向')
  })

  it('end for a reason, and begin again', async () => {
    await openAt('已联系')
    await stages().tap()
    await on.button('无效').tap()
    const reasons = on.sheet('无效原因')
    // Confirming without a reason is refused, and the sheet stays open for the choice.
    await reasons.getByRole('button', { name: '确定' }).tap()
    await app.says('请选择无效原因！')
    await reasons.getByText('重复线索').tap()
    await reasons.getByRole('button', { name: '确定' }).tap()
    await app.top('.clue-invalid').getByText('无效原因：重复线索').waitFor()

    // no room is kept for it where nobody can tell whether it still holds
    await app.server('disturb', { path: '/crm/processFlow/list', reply: { msg: '系统繁忙' } })
    await app.page.reload()
    const retry = on.button(/^线索阶段加载失败/)
    await retry.waitFor()
    expect(await app.top('.clue-invalid').count()).toBe(0)
    // The refusal was ordered without a count, and the retry is expected to get through: stages
    // and reason come back together.
    await retry.tap()
    await app.top('.clue-invalid').getByText('无效原因：重复线索').waitFor()

    await stages().tap()
    await on.button('重启线索阶段').tap()
    await on.sheet('选择需要重新激活的阶段').getByText('新线索').tap()
    await on.sheet('选择需要重新激活的阶段').getByRole('button', { name: '确定' }).tap()
    await expect.poll(stageName).toBe('新线索')
    expect(app.problems).toEqual([])
  })

  it('open to their owner after a restart, also before the server has told who that is', async () => {
    await openAt('新线索')
    // The stored user has to be there before the reload, as the screen can learn from nothing else
    // who the owner is while the request is held.
    await app.page.waitForFunction(() => localStorage.userInfo)
    const user = await app.hold('/system/user/getMyInfo', { times: 9 })
    await app.page.reload()
    await expect.poll(stageName).toBe('新线索')
    await stages().tap()
    // Has to appear before the release, otherwise the test would not show that the stored user is
    // enough.
    await on.button('推进至下一阶段').waitFor()
    await user.release()
  })

  it('open a task with what was filled in last, however soon that is', async () => {
    await openAt('新线索')
    const open = () =>
      app
        .top('.stage-task')
        .filter({ hasText: '补全需求信息' })
        .getByRole('button', { name: /处理任务/ })
        .tap()
    const editor = on.sheet('编辑线索字段')
    const text = editor.getByRole('textbox', { name: '需求描述' })
    await open()
    await text.fill('两条装箱线')
    // Held before saving, so the reading caused by the save waits while the task is opened a
    // second time.
    const reading = await app.hold('/crm/processFlow/list', { times: 9 })
    await editor.getByRole('button', { name: '保存' }).tap()
    await app.says('提交成功')
    await open()
    // Makes sure that the request is under way. Until it is answered the editor shows no field at
    // all, rather than one with the old text.
    await reading.asked()
    expect(await text.count()).toBe(0)
    await reading.release()
    await expect.poll(() => text.inputValue()).toBe('两条装箱线')
  })

  it('have tasks: fields to fill in, and follow-ups to write', async () => {
    await openAt('新线索')
    const task = (name: string) => app.top('.stage-task').filter({ hasText: name })
    await task('补全需求信息')
      .getByRole('button', { name: /处理任务/ })
      .tap()
    const editor = on.sheet('编辑线索字段')
    await editor.getByRole('textbox', { name: '需求描述' }).fill('两条装箱线，节拍 12 箱每分钟')
    // Unlike 保存 in the test before, this button is expected to close the task, which then carries
    // 已完成 and shows the text when unfolded.
    await editor.getByRole('button', { name: '完成任务' }).tap()
    await app.says('提交成功')
    await expect.poll(() => task('补全需求信息').innerText()).toContain('已完成')
    await task('补全需求信息').getByRole('button', { name: '展开' }).tap()
    await expect.poll(() => task('补全需求信息').innerText()).toContain('节拍 12 箱每分钟')

    await task('首次电话联系')
      .getByRole('button', { name: /处理任务/ })
      .tap()
    // The follow-up form gets the task's id in its address, which ties the record to the task.
    await expect.poll(() => app.page.url()).toMatch(/newFollowupRecord\?.*processTaskId=\d+/)
  })
})
