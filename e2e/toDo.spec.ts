/** Plans, work tasks and visits, as colleagues see them of each other. */
import { describe, expect, it } from 'vitest'
import { drawPng } from '../server/png'
import { chooseFiles, loseAnswer, visit, type Visit } from './app'
import { onForm } from './form'

const MANAGER = { phone: '13800000001', company: '青屿自动化' }
const SALESPERSON = { phone: '13800000002' }
/**
 * These titles are how plan() finds its rows, so both plans must exist in the world from the
 * start.
 */
const VISIT = '到现场看产线布局'
const CALL = '回访验收进度'

/**
 * A world is passed when a second person is to see what the first one did. Without it the visit
 * does not depend on another one in the test.
 */
async function openToDo(person: { phone: string; company?: string; world?: string }) {
  const app = await visit(person)
  await app.open('/pages/toDeal/index')
  // what is overdue depends on the time of day
  const folded = app.top('.fold-box__head [aria-expanded=false]')
  // At least one folded box is expected; without any, this wait times out.
  await folded.first().waitFor()
  // A tapped box no longer matches aria-expanded=false, so first() is the next folded one each
  // time, and the loop ends when none is left.
  while (await folded.count()) await folded.first().tap()
  return app
}

/**
 * A string matches any part of a button's text, and the first hit wins. Where one label is
 * contained in another, as '签到' is in '确认签到', callers pass an anchored pattern instead.
 */
const button = (app: Visit, name: string | RegExp) =>
  app.top('button:visible').filter({ hasText: name }).first()
const tab = (app: Visit, name: string | RegExp) => app.page.getByRole('tab', { name })
const plan = (app: Visit, title: string) => app.top('.schedule-row:visible').filter({ hasText: title })
/**
 * The name has to open the section's text, so a section that merely mentions the word further down
 * does not count. It goes into the pattern unescaped and must hold no special characters.
 */
const group = (app: Visit, name: string) => app.top('section').filter({ hasText: new RegExp(`^${name}`) })
/**
 * Parses each recorded body as JSON, so it suits only requests that carry one. Without a method,
 * requests of any method count.
 */
const sent = async (app: Visit, path: string, method?: string) =>
  (await app.requests(path, method)).map(({ body }) => JSON.parse(body))

async function sign(app: Visit, word: string, text: string) {
  await button(app, new RegExp(`^${word}$`)).tap()
  // The address appears once the position is found. Confirming earlier could be refused for want
  // of a position.
  await app.top('.sign-form').getByText('江陵路').waitFor()
  await app.top('textarea').fill(text)
  await button(app, `确认${word}`).tap()
}

describe('a plan', () => {
  it('is visited by one colleague, and told to the other, also by the customer’s journey', async () => {
    const seller = await openToDo(SALESPERSON)
    await plan(seller, VISIT).tap()
    await button(seller, /^签到$/).tap()
    await seller.top('.sign-form').getByText('江陵路').waitFor()
    await chooseFiles(button(seller, '拍照'), { '现场.png': drawPng(20, 20, () => [44, 104, 255]) })
    await seller.says('上传成功')
    // A photo alone is not enough: the form must ask for text before it sends anything.
    await button(seller, '确认签到').tap()
    await seller.says('请填写签到内容')
    await seller.top('textarea').fill('到了，<三号车间> & 仓库\n都开门了')
    // The text has angle brackets, an ampersand and a line break, to be escaped and turned into
    // <br> in the request. The double click must still sign only once, which the comparison with a
    // list of exactly one entry checks.
    await button(seller, '确认签到').dblclick()
    await seller.says('签到成功')
    await seller.top('.info-rows').getByText('到了，<三号车间> & 仓库').waitFor()
    await sign(seller, '签退', '看完了')
    await seller.says('签退成功')
    await seller.top('.info-row').getByText('外出时长').waitFor()
    // The coordinates are compared to one decimal, so a latitude between 30.15 and 30.25 passes.
    // The content has to carry the escaped text first and the uploaded picture after it, in one
    // string.
    expect(await sent(seller, '/system/schedule/signIn')).toEqual([
      {
        id: expect.any(String),
        lat: expect.closeTo(30.2, 1),
        lng: expect.closeTo(120.2, 1),
        signInLoc: expect.stringContaining('江陵路'),
        scheduleResultBo: {
          content: expect.stringMatching(
            /^到了，&lt;三号车间&gt; &amp; 仓库<br>都开门了<div class="vis-img-box"><img src="[^"]+"><\/img><\/div>$/,
          ),
        },
      },
    ])

    // The manager arrives only after the seller has signed out, in the same world, so the first
    // reading of the team's list already has the final state.
    const manager = await openToDo({ ...MANAGER, world: seller.world })
    await tab(manager, '团队').tap()
    await plan(manager, VISIT).getByText('已签退').waitFor()
    await plan(manager, VISIT).tap()
    await manager.top('.event').getByText('完成了').waitFor()
    await button(manager, '评论').tap()
    await manager.top('.add-reply textarea').fill('辛苦了')
    await button(manager, '发送').tap()
    await manager.top('.event').getByText('辛苦了').waitFor()
    await manager.top('.link-row').first().tap()
    const entry = manager.top('.event').filter({ hasText: VISIT })
    await entry.getByText('看完了').waitFor()
    // The single picture is the photo taken at signing in, shown in the same entry as the words
    // written at signing out.
    expect(await entry.locator('img').count()).toBe(1)
    expect([...seller.problems, ...manager.problems]).toEqual([])
  })

  it('is signed once from the list, also before that has been read again', async () => {
    const app = await openToDo(MANAGER)
    // The pattern covers both '去签到' and '去签退', so this locator keeps pointing at the button while
    // its label changes.
    const step = plan(app, VISIT).getByRole('button', { name: /^去签/ })
    await step.tap()
    await app.top('.sign-form').getByText('江陵路').waitFor()
    await app.top('textarea').fill('到了')
    // Held before the form is sent, so the list behind it stays as it was after the plan has been
    // signed.
    const reading = await app.hold('/system/schedule/myList')
    await button(app, '确认签到').tap()
    await app.says('签到成功')
    await reading.asked()
    expect(await step.innerText()).toBe('去签到')
    // The label is out of date here and still offers to sign in. The tap must neither open the
    // form again nor do so later, when the list arrives and the label turns to signing out.
    await step.tap()
    await reading.release()
    await expect.poll(() => step.innerText()).toBe('去签退')
    expect(await app.top('.sign-form').count()).toBe(0)
  })

  it('offers to sign out once a colleague has signed in meanwhile', async () => {
    const app = await openToDo(SALESPERSON)
    await plan(app, VISIT).tap()
    await button(app, /^签到$/).tap()
    await app.top('.sign-form').getByText('江陵路').waitFor()
    // The route and its query stand in the hash, where URL.searchParams does not look, so the
    // query is cut out by hand.
    const id = new URLSearchParams(app.page.url().split('?')[1]).get('id')
    // The spread takes the company from the manager and the phone from the salesperson. The
    // request goes past the open form, which therefore still believes the plan to be unsigned.
    await onForm(app, { ...MANAGER, ...SALESPERSON }).ask('post', '/system/schedule/signIn', { id })
    await app.top('textarea').fill('到了')
    await button(app, '确认签到').tap()
    await app.says('该计划已签到')
    await app.page.goBack()
    // The typed text is still in the form, so going back raises a question first. Leaving must
    // then show the plan as it stands now, with signing out on offer.
    await app.page.getByRole('dialog').getByRole('button', { name: '退出' }).tap()
    await button(app, /^签退$/).waitFor()
    expect(app.problems).toEqual([])
  })

  it('is done at a tap, and is open again when the server refuses', async () => {
    const app = await openToDo(MANAGER)
    const done = group(app, '已完成')
    const complete = async () => {
      await plan(app, CALL).getByRole('button', { name: '完成' }).tap()
      // The confirming button may be found inside the top screen or elsewhere on the page. Both
      // finders can hit at once, and first() keeps Playwright from rejecting the tap as ambiguous.
      await button(app, /^确定$/)
        .or(app.page.getByRole('button', { name: '确定' }))
        .first()
        .tap()
    }
    const refusal = await app.hold('/system/schedule/complete', { reply: { msg: '计划已被锁定' } })
    await complete()
    // The answer is still held, so the plan can be among the finished ones only because the page
    // moved it without waiting. After the refusal it has to leave that group again.
    await done.getByText(CALL).waitFor()
    await refusal.release()
    await app.says('计划已被锁定')
    await expect.poll(() => done.getByText(CALL).count()).toBe(0)
    await complete()
    // One reading belongs to the opening, the second follows a completion. Looking for the plan
    // after it shows that the server's list agrees with what the tap had shown.
    await expect.poll(async () => (await app.requests('/system/schedule/myList')).length).toBe(2)
    await done.getByText(CALL).waitFor()
    expect(app.problems).toEqual([])
  })

  it('shows the day that was tapped last, and pages what the user is copied on', async () => {
    const app = await openToDo(MANAGER)
    const otherDay = await app.hold('/system/schedule/myList')
    // Picks a day of the month on show that is neither today nor marked is-other, on the calendar
    // page that is not inert.
    await app.top('.calendar__pages > div:not([inert]) button:not(.is-today, .is-other)').first().tap()
    await otherDay.asked()
    await app.top('.calendar__pages > div:not([inert]) .is-today').tap()
    await plan(app, CALL).waitFor()
    // The answer for the first day arrives after today's plans are on show. It is out of date by
    // then and must not replace them.
    await otherDay.release()
    expect(await plan(app, CALL).count()).toBe(1)

    await tab(app, '知晓').tap()
    await button(app, '筛选').tap()
    await app.page.getByRole('dialog').getByRole('button', { name: '最近一月' }).tap()
    await app.page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
    const titles = () => app.top('.schedule-row:visible h3').allInnerTexts()
    await expect.poll(async () => (await titles()).length).toBe(20)
    await app.top('.schedule-row:visible').last().scrollIntoViewIfNeeded()
    await expect.poll(async () => new Set(await titles()).size).toBeGreaterThan(20)
    // The first page has 20 titles and scrolling brings more. As many rows as different titles
    // means that no plan was listed twice where the pages meet.
    expect(await titles()).toHaveLength(new Set(await titles()).size)
    expect(app.problems).toEqual([])
  })

  it('is listed by what was chosen, once the user comes back, though the filter was closed', async () => {
    const app = await openToDo(MANAGER)
    await button(app, '筛选').tap()
    const filter = app.page.getByRole('dialog')
    await filter.getByRole('button', { name: '重要' }).tap()
    // Cancelling sends nothing by itself, but the choice stays. The first request has an empty
    // levelList, and the next, made on return to the tab, has 'important'; a third request would
    // fail the comparison.
    await filter.getByRole('button', { name: '取消' }).tap()
    await tab(app, '任务').tap()
    await tab(app, '计划').tap()
    await expect
      .poll(() => sent(app, '/system/schedule/myList'))
      .toMatchObject([{ levelList: [] }, { levelList: ['important'] }])
    expect(app.problems).toEqual([])
  })

  it('keeps a result that was not sent over a lost line, a closed screen and a restart', async () => {
    const app = await openToDo(MANAGER)
    await plan(app, CALL).tap()
    await button(app, '写结果').tap()
    await button(app, '提交').tap()
    await app.says('请输入结果')
    const text = app.top('.editor-html__text')
    await text.fill('还差两个签字')
    await app.page.context().setOffline(true)
    await button(app, '提交').tap()
    await app.says('接口请求失败')
    // The button is usable again only when the failed try is over, so the screen is not left in
    // the middle of sending.
    await expect.poll(() => button(app, '提交').isEnabled()).toBe(true)
    await app.page.goBack()
    // The line has to be back before the reload, or the page itself could not be fetched. The
    // draft outlives this because it lies in localStorage.
    await app.page.context().setOffline(false)
    await app.page.reload()
    await app.page.getByRole('button', { name: '去填写' }).tap()
    await expect.poll(() => text.innerText()).toBe('还差两个签字')
    await button(app, '提交').tap()
    await app.says('提交成功')
    await app.top('.reply').getByText('还差两个签字').waitFor()
    expect(await app.top('.plan-head input').isChecked()).toBe(true)
    // A draft that was sent must be gone, or the plan would offer it again at the next visit.
    expect(await app.page.evaluate(() => localStorage.getItem('scheduleResult'))).toBeNull()
  })

  it('asks about a result whose answer was lost when the user comes back to the plan, not over the result', async () => {
    const app = await openToDo(MANAGER)
    await plan(app, CALL).tap()
    await button(app, '写结果').tap()
    const id = new URLSearchParams(app.page.url().split('?')[1]).get('scheduleId')
    const text = app.top('.editor-html__text')
    await text.fill('还差两个签字')
    // Holds the plan's own reading until the message about the lost answer is closed. The plan
    // then gets its data while the result still covers it, which is the moment when its question
    // could wrongly appear on top.
    const readAnew = await app.hold(`/system/schedule/${id}`)
    await app.page.route('**/schedule/saveSummary', loseAnswer, { times: 1 })
    await button(app, '提交').tap()
    await app.page.getByRole('button', { name: '我知道了' }).tap()
    await readAnew.release()
    const question = app.page.getByRole('button', { name: '去填写' })
    // The question must wait until the user is back on the plan; the step back below brings it up.
    expect(await question.count()).toBe(0)
    await app.page.goBack()
    await question.tap()
    await expect.poll(() => text.innerText()).toBe('还差两个签字')
  })

  it('stays open when an interim result is mended, and offers none that was emptied', async () => {
    const app = await openToDo(MANAGER)
    await plan(app, CALL).tap()
    const text = app.top('.editor-html__text')
    const closesPlan = app.top('.toggle-row input')
    // '成功' is part of the message for a new result as well as for a changed one. Waiting for the
    // text among the replies makes sure that the next step works on the saved result.
    const send = async (result: string) => {
      await text.fill(result)
      await button(app, '提交').tap()
      await app.says('成功')
      await app.top('.reply').getByText(result).waitFor()
    }
    await button(app, '写结果').tap()
    await closesPlan.uncheck()
    await send('等客户签字')
    await app.top('.reply').getByRole('button', { name: '编辑' }).tap()
    await expect.poll(() => text.innerText()).toBe('等客户签字')
    // The switch was turned off for the first sending. Editing has to bring that back, or mending
    // a few words would close the plan.
    expect(await closesPlan.isChecked()).toBe(false)
    await send('等客户盖章')
    expect(await app.top('.plan-head input').isChecked()).toBe(false)

    await button(app, '写结果').tap()
    await text.fill('写错了')
    const drafts = () => app.page.evaluate(() => localStorage.getItem('scheduleResult'))
    // Waits until the draft is really stored. Otherwise the null expected after emptying could
    // just mean that nothing had been written yet.
    await expect.poll(drafts).toContain('写错了')
    await text.fill('')
    await expect.poll(drafts).toBeNull()
  })
})

it('signs no visit, and takes no photo, without a position', async () => {
  const app = await visit(MANAGER)
  // The permission goes before the page opens, so its very first request for a position is
  // refused.
  await app.page.context().clearPermissions()
  await app.open('/pages/visiting/visiting?type=review&isSignOut=false&taskId=1&procInsId=2')
  await app.page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await button(app, '拒绝授权位置信息').waitFor()
  await button(app, '拍照').tap()
  await app.says('请等待定位获取成功')
  await app.top('textarea').fill('到了')
  await button(app, '确认签到').tap()
  await app.says('未获取到位置，请重试！')
  // The photo and the signing are each stopped by a message, and no request may have left the
  // page.
  expect(await app.requests('/flowable/task/signIn')).toEqual([])

  await app.page.context().grantPermissions(['geolocation'])
  // The line that reports the refusal is itself the way to try again, and now that permission is
  // given it turns into the address.
  await button(app, '拒绝授权位置信息').tap()
  await button(app, '江陵路').waitFor()
  expect(app.problems).toEqual([])
})

it('a task goes to a colleague, who ticks it off', async () => {
  const manager = await openToDo(MANAGER)
  await tab(manager, /^任务/).tap()
  await button(manager, '新建').tap()
  await manager.top('textarea').fill('寄样件')
  await button(manager, '请选择任务类型').tap()
  await manager.page.getByRole('dialog').getByText('临时任务').tap()
  await button(manager, '林晓彤').tap()
  await manager.page.getByRole('dialog').getByText('陈志远').first().tap()
  await manager.page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await button(manager, '请选择时间').tap()
  await manager.page.getByRole('dialog').getByText('确认').tap()
  await button(manager, '提交').tap()
  await manager.says('新增成功')
  // Priority was not touched in the form, so '1' is its default. The deadline must come with
  // seconds of 00.
  expect(await sent(manager, '/system/workTasks')).toMatchObject([
    {
      title: '寄样件',
      userName: '陈志远',
      priority: '1',
      deadlineTime: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:00$/),
    },
  ])

  const seller = await openToDo({ ...SALESPERSON, world: manager.world })
  // Takes the first number in the tab's label, and throws if there is none.
  const count = async () => Number((await tab(seller, /^任务/).innerText()).match(/\d+/)![0])
  await expect.poll(count).toBeGreaterThan(0)
  // Read only after the count has risen above zero, since a label from before the loading would
  // spoil the comparison with before - 1.
  const before = await count()
  await tab(seller, /^任务/).tap()
  const task = seller.top('.task-row').filter({ hasText: '寄样件' })
  await seller.server('disturb', { path: '/system/workTasks/complete/*', reply: { msg: '网络繁忙' } })
  await task.getByRole('checkbox').tap()
  await seller.says('网络繁忙')
  // The refused tap must take the tick back. The second tap then succeeds, because the disturbance
  // answered just the first request.
  await expect.poll(() => task.getByRole('checkbox').isChecked()).toBe(false)
  await task.getByRole('checkbox').tap()
  await expect.poll(() => task.count()).toBe(0)
  await expect.poll(count).toBe(before - 1)

  await tab(manager, '我分配的任务').tap()
  // With some other task on show the list has loaded, so the missing row means that the finished
  // task has left it.
  await manager.top('.task-row').first().waitFor()
  expect(await manager.top('.task-row').filter({ hasText: '寄样件' }).count()).toBe(0)
  expect([...seller.problems, ...manager.problems]).toEqual([])
})
