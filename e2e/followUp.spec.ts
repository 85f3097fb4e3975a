/** Follow-ups and the work plans that come of them. */
import { beforeEach, describe, expect, it } from 'vitest'
import { drawPng } from '../server/png'
import { chooseFiles, visit, type Visit } from './app'

const SCREEN = '/crm/pages/newFollowupRecord/newFollowupRecord'

let app: Visit
// The returned function runs after each test and demands that no problem is left; tests that cause
// one must clear it.
beforeEach(async () => {
  app = await visit({ phone: '13800000001', company: '青屿自动化' })
  return () => expect(app.problems).toEqual([])
})

/**
 * Screens that are covered stay in the document but are inert. Without the filter, a field of the
 * same name further down could be matched too.
 */
const screen = () => app.page.locator('.screen:not([inert])')
const button = (name: string | RegExp) => screen().getByRole('button', { name, exact: true })
const field = (label: string) => screen().getByRole('group', { name: label }).getByRole('button')
const text = (name: string) => screen().getByRole('textbox', { name })
const sheet = () => app.page.getByRole('dialog')
const sent = async (path: string, method = 'POST') =>
  (await app.requests(path, method)).map(({ body }) => JSON.parse(body))

/**
 * The tap on an entry is the whole choice here; unlike the pickers for time and plan type, these
 * sheets need no confirmation.
 */
async function choose(label: string, name: string) {
  await field(label).tap()
  await sheet().getByRole('button', { name }).tap()
}

const attach = (name: string) =>
  chooseFiles(button(name).first(), { '现场.png': drawPng(20, 20, () => [44, 104, 255]) })

/** Opens a customer's follow-up form, and answers the customer's id. */
async function openFromCustomer(): Promise<string> {
  await app.open('/crm/pages/crmList/customer?pageType=customer')
  await app.top('.record-card').first().tap()
  await button('写跟进').tap()
  await text('请输入跟进内容').waitFor()
  // The route and its query stand behind the # of the address, so searchParams would not find the
  // id. The form has been waited for, which makes sure that the address is already its own.
  return new URL(app.page.url()).hash.match(/customerId=(\d+)/)![1]!
}

/** The present moment, so many years away, as the next time. */
async function pickYear(distance: number): Promise<number> {
  const year = new Date().getFullYear() + distance
  await field('下次联系时间').tap()
  await sheet().getByText(`${year}年`).tap()
  await button('确定').tap()
  return year
}

async function takeFirstType() {
  await field('计划类型').tap()
  // the types may come late
  await sheet().getByText('拜访客户').waitFor()
  // Accepts 确定 as well as 确认. The end of the pattern keeps it from matching 确认提交, which would send
  // the form.
  await button(/^确[定认]$/).tap()
}

/**
 * Leaves the plan's start and end as the form proposes them, so that a test can check where they
 * come from.
 */
async function writePlan(title: string) {
  await screen().getByRole('switch', { name: '转为工作计划' }).tap()
  await text('计划标题').fill(title)
  await takeFirstType()
  await field('抄送人').tap()
  await sheet().getByText('方雨桐').tap()
  await sheet().getByRole('button', { name: '确定' }).tap()
}

describe('a follow-up', () => {
  it('stands in the journey with contact, picture, next time and plan, once for two taps', async () => {
    const customerId = await openFromCustomer()
    await text('请输入跟进内容').fill('看了样机，下周定型号')
    await attach('插入图片')
    // The picture has to stand inside the text before the next one is attached; the second goes to
    // the list of attachments instead.
    await expect.poll(() => text('请输入跟进内容').locator('img').count()).toBe(1)
    await attach('上传附件')
    await field('联系人').tap()
    const contact = sheet().getByRole('radio').first()
    const name = await contact.innerText()
    await contact.tap()
    await button('确定').tap()
    await choose('沟通类型', '上门拜访')
    const year = await pickYear(1)
    await expect.poll(() => field('下次联系时间').innerText()).toContain(`${year}-`)
    await writePlan('送样机到厂')
    // Nobody has entered a start for the plan: it has to be taken over from the next contact time,
    // which lies in the coming year.
    expect(await field('开始').innerText()).toContain(`${year}-`)
    // Two taps in quick succession. The counts of requests at the end prove that only one
    // follow-up and one plan were sent.
    await button('确认提交').dblclick()
    await app.says('添加成功')

    const entry = screen().locator('.event', { hasText: '看了样机，下周定型号' })
    await entry.waitFor()
    const shown = await entry.innerText()
    for (const part of ['上门拜访', name, '现场.png', `${year}-`]) expect(shown).toContain(part)
    await expect.poll(() => entry.locator('img').count()).toBeGreaterThan(0)
    const newest = await screen().locator('.event').allInnerTexts()
    // The follow-up and its plan are saved at nearly the same moment, so either may come first.
    // Joining the two newest entries accepts both orders.
    expect(newest.slice(0, 2).join()).toContain('送样机到厂')
    expect(newest.slice(0, 2).join()).toContain('看了样机')

    expect(await sent('/crm/customer/follow')).toHaveLength(1)
    const [plan, ...others] = await sent('/system/schedule')
    expect(others).toEqual([])
    // The plan refers to the follow-up by the id that saving it gave, and to the customer it was
    // opened from. So the follow-up has to be saved before the plan is sent.
    expect(plan.modularList).toEqual([
      { modularType: 'follow', modularId: expect.stringMatching(/^\d+$/) },
      { modularType: 'customer', modularId: customerId },
    ])
  })

  it.each([
    [
      'refused',
      () => app.server('disturb', { path: '/crm/customer/follow', reply: { msg: '客户正在合并' } }),
    ],
    ['sent without a connection', () => app.page.context().setOffline(true)],
  ])('that was %s keeps all that was entered', async (_, disturb) => {
    await openFromCustomer()
    await text('请输入跟进内容').fill('价格谈到九五折')
    await choose('沟通类型', '电话')
    await writePlan('报价')
    await disturb()
    await button('确认提交').tap()
    // No wording is asked for, since a refusal and a lost connection fail in different ways.
    await app.says('')
    await expect.poll(() => button('确认提交').isEnabled()).toBe(true)
    // A plan without its follow-up would have nothing to refer to, so none may have been sent
    // after the failure.
    expect(await sent('/system/schedule')).toEqual([])
    expect(await text('请输入跟进内容').innerText()).toBe('价格谈到九五折')
    expect(await text('计划标题').inputValue()).toBe('报价')

    // the browser itself complains of a lost connection
    app.problems.length = 0
    // Needed for the second case and harmless in the first, where the connection was never cut.
    // The form is then sent again just as it stands.
    await app.page.context().setOffline(false)
    await button('确认提交').tap()
    await app.says('添加成功')
    await screen().locator('.event', { hasText: '价格谈到九五折' }).waitFor()
  })

  it('whose plan was refused says why, and sends only the plan again', async () => {
    await openFromCustomer()
    await text('请输入跟进内容').fill('约了下周')
    await choose('沟通类型', '电话')
    await writePlan('到厂')
    // Only the plan is refused, and only when it is created. The follow-up before it goes through,
    // which leaves the form half saved.
    await app.server('disturb', {
      path: '/system/schedule',
      method: 'POST',
      reply: { msg: '该时段已有计划' },
    })
    await button('确认提交').tap()
    await app.says('该时段已有计划')
    await screen().getByText('跟进记录已保存').waitFor()
    await text('计划标题').fill('到厂，改下午')
    await button('确认提交').tap()
    await app.says('添加成功')
    await screen().locator('.event', { hasText: '到厂，改下午' }).waitFor()
    // Both submissions together sent one follow-up. Sending it again with the corrected plan would
    // have put it into the journey twice.
    expect(await sent('/crm/customer/follow')).toHaveLength(1)
  })

  it('says what is missing, and waits for attachments', async () => {
    await app.open(SCREEN)
    // The form names one missing thing at a time, so each call is followed by filling in just what
    // was asked for: the content, then the customer, then the type.
    const submit = async (message: string) => {
      await button('确认提交').tap()
      await app.says(message)
    }
    await submit('请填写跟进记录内容')
    await text('请输入跟进内容').fill('初次接触')
    await submit('请选择所属客户')
    await field('所属客户').tap()
    // The sheet has other buttons too; the company suffix 有限公司 picks out a customer.
    const customer = sheet().getByRole('button').filter({ hasText: '有限公司' }).first()
    const name = await customer.innerText()
    await customer.tap()
    expect(await field('所属客户').innerText()).toContain(name)
    await submit('请选择沟通类型')
    await choose('沟通类型', '微信')
    await pickYear(-1)
    await app.says('下次跟进时间不能小于当前时间')
    // the time that is proposed has passed when it is taken
    await app.page.clock.install()
    await field('下次联系时间').tap()
    await button('确定').waitFor()
    // More than a full second goes by between opening the picker and confirming. The time taken is
    // then slightly in the past, and must be accepted all the same, unlike the one of last year.
    await app.page.clock.fastForward(1100)
    await button('确定').tap()
    await expect.poll(() => field('下次联系时间').innerText()).toContain(`${new Date().getFullYear()}-`)

    // The upload is held before the file is chosen; otherwise it could be finished by the time the
    // form is submitted.
    const upload = await app.hold('/system/files/accessory')
    await attach('上传附件')
    await submit('附件上传中，请稍候')
    await upload.release()
    await expect.poll(() => screen().getByRole('progressbar').count()).toBe(0)
    await submit('添加成功')
    const [{ customerId, objectId, follow }] = await sent('/crm/customer/follow')
    // Without another record the follow-up is about the customer itself, so both ids are the same.
    expect(objectId).toBe(customerId)
    expect(follow.uploadFileList).toEqual([{ id: expect.stringMatching(/^\d+$/), type: '' }])
  })

  // The stored stages belong to the processIds 12 and 13. With 12 they are the opportunity's own,
  // and both are offered; 99 is not among them, so its stages have to come from the server.
  it.each([
    ['offers the stages at hand when they are its own', '12', ['样机测试', '试产']],
    ['asks for the stages when those at hand are of another record', '99', ['初步接洽']],
  ])('of an opportunity %s', async (_, processId, stages) => {
    await app.open(SCREEN)
    await text('请输入跟进内容').waitFor()
    await app.page.evaluate(() =>
      localStorage.setItem(
        'processBoostList',
        JSON.stringify([
          { id: '1', processId: '12', processName: '样机测试' },
          { id: '2', processId: '13', processName: '试产' },
        ]),
      ),
    )
    // The processName is 试产 in both cases, which is also in the stored list. With 99 the name
    // alone would match, so the id has to decide.
    await app.open(`${SCREEN}?dataType=opportunity&objectId=5&processId=${processId}&processName=试产`)
    await field('商机阶段').tap()
    for (const stage of stages) await sheet().getByRole('button', { name: stage }).waitFor()
  })
})

describe('a work plan', () => {
  it('is written for a day, stays when it is refused, and is edited', async () => {
    await app.open('/pages/schedule/form?currentTime=2027-01-05')
    await text('计划标题').fill('例会')
    await button('提交').tap()
    await app.says('请选择计划类型')
    await takeFirstType()
    await field('抄送人').tap()
    await sheet().getByText('方雨桐').tap()
    await sheet().getByRole('button', { name: '确定' }).tap()
    // Only the next creation is refused. The same form is then submitted again without filling in
    // anything, which shows that the entries stayed.
    await app.server('disturb', { path: '/system/schedule', method: 'POST', reply: { msg: '会议室已占用' } })
    await button('提交').tap()
    await app.says('会议室已占用')
    // Waiting starts before the tap, because an answer that came sooner would be missed. The
    // refused one has already arrived by then.
    const saved = app.page.waitForResponse(reply => reply.url().endsWith('/system/schedule'))
    await button('提交').tap()
    await app.says('新增成功')
    const id = (await (await saved).json()).data
    const times = { startTime: '2027-01-05 09:00:00', endTime: '2027-01-05 18:00:00' }
    // The last request counts, as the refused attempt went to the same path. A plan opened for a
    // day gets the hours from 09:00 to 18:00.
    expect((await sent('/system/schedule')).at(-1)).toMatchObject(times)

    await app.open(`/pages/schedule/form?id=${id}`)
    await screen().getByText('编辑计划').waitFor()
    await text('计划标题').fill('周例会')
    await screen().getByRole('checkbox', { name: '计划内容' }).check()
    await text('请输入计划内容').fill('带上报价')
    await button('提交').tap()
    await app.says('修改成功')
    const [change] = await sent('/system/schedule', 'PUT')
    // The times were not touched while editing, yet they have to be sent along unchanged with the
    // new title and content.
    expect(change).toMatchObject({ ...times, id, title: '周例会', content: '带上报价', isOutWorker: 0 })
  })
})
