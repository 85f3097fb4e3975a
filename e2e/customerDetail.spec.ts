/*
 * Drives the customer screen: its tabs, the actions it offers, and the contacts, tickets, friends
 * and shares that hang on a customer. Each test gets a new visit and the `on` helper bound to it.
 * A test then opens either a customer from the list, where actions change the server's data, or a
 * record made up for the test, where the fields decide what is shown. Many tests hold or lose an
 * answer, or refuse a request, to check what the screen does between an action and the next
 * reading of the customer.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { loseAnswer, textOf, visit, type Visit } from './app'
import { onDetail, type OnDetail } from './detail'
import { onForm } from './form'

const MANAGER = '13800000001'
const SCREEN = '/crm/pages/customerDetail/customerDetail'

let app: Visit
let on: OnDetail
beforeEach(async () => {
  app = await visit({ phone: MANAGER, company: '青屿自动化' })
  on = onDetail(app)
})

/** Opens a record of our own making: the server's reply to the screen's request. */
async function openRecord(record: object) {
  const reply = { code: 200, success: 0, data: { id: '7', ...record } }
  // The screen may read the customer more than once, so the made-up reply is good for several
  // readings. The given fields are spread last and override the default id.
  await app.server('disturb', { path: '/crm/customer/7', times: 9, reply })
  await app.open(`${SCREEN}?id=7`)
  // Waiting for this text means that the record has been drawn. A record passed in must therefore
  // count as not yet closed, or the wait fails.
  await app.page.getByText('未成交').waitFor()
}

/**
 * Takes the id from the address of the screen on top, for instance 7 from "?id=7". The \b keeps
 * longer parameter names that end in "id" from matching. It throws where the address has no id, so
 * it must be called while the customer is open.
 */
const recordId = () => new URL(app.page.url()).hash.match(/\bid=(\d+)/)![1]!

const openFromList = (pageType: 'customer' | 'customerPool', name = '') =>
  on.openFromList(`/crm/pages/crmList/customer?pageType=${pageType}`, name)

describe('a customer', () => {
  it('opens from the list, asks for each thing once, and again on return', async () => {
    await openFromList('customer')
    await on.tab('联系人').tap()
    await app.top('.link-row').first().waitFor()
    const id = recordId()
    const paths = [`/crm/customer/${id}`, '/crm/customer/contactsList', '/crm/customer/contractList']
    const counts = () => Promise.all(paths.map(async path => (await app.requests(path)).length))
    // Opening the tab of the contacts must not have asked for them a second time: the lists are
    // read once along with the customer.
    expect(await counts()).toEqual([1, 1, 1])

    await app.top('.link-row').first().tap()
    await app.page.goBack()
    // Coming back from a linked record reads the customer and both lists again, while the chosen
    // tab stays chosen.
    await expect.poll(counts).toEqual([2, 2, 2])
    expect(await on.tab('联系人').getAttribute('aria-selected')).toBe('true')
    expect(app.problems).toEqual([])
  })

  it('that did not come says why, and comes when it is asked for again', async () => {
    // A reply without a success code counts as a refusal, and its message is shown in place of the
    // record. The later reply with code 200 opens the screen.
    const reply = { msg: '数据不存在或已被删除' }
    await app.server('disturb', { path: '/crm/customer/7', reply })
    await app.open(`${SCREEN}?id=7`)
    await app.top('.state-note').getByText('数据不存在或已被删除').waitFor()
    expect(await app.top('.action-bar__row').count()).toBe(0)

    await app.server('disturb', { path: '/crm/customer/7', reply: { code: 200, data: { id: '7' } } })
    await on.button('重试').tap()
    await on.button('写跟进').waitFor()
  })

  it('is followed, and no longer', async () => {
    await openFromList('customer')
    await on.act('关注')
    await app.says('关注成功!')
    await on.act('取消关注')
    await app.says('取消关注成功！')
    // Following and unfollowing are both a POST to the same path, hence two.
    expect(await on.sent('/crm/customer/attention', 'POST')).toHaveLength(2)
  })

  it('is no longer followed after a tap, also where nobody heard that it was', async () => {
    await openFromList('customer')
    // Held from here on, the reading that follows the action cannot tell the screen the new state
    // before the test lets it.
    const readAnew = await app.hold(`/crm/customer/${recordId()}`)
    await app.page.route('**/crm/customer/attention', loseAnswer, { times: 1 })
    await on.act('关注')
    // The answer to the tap was lost, so this reading is what tells the screen that the customer
    // is followed. The action then changes its name to "取消关注", which the next line needs.
    await readAnew.release()
    await on.act('取消关注')
    await app.says('取消关注成功！')
  })

  const always = ['全部旅程', '客户详情', '联系人', '分享列表']
  const whole = ['全部旅程', '客户详情', '联系人', '商机', '报价单', '订单', '财务', '工单', '分享列表']

  // The further tabs need status 2, but that is not enough: a deleted customer, or one whose
  // creation waits for approval, has the short list in spite of it.
  it.each([
    ['that is open', { status: 2 }, whole],
    ['under review', { status: 1 }, always],
    ['that was rejected', { status: 3 }, always],
    ['that was deleted', { status: 2, isDeleted: 1 }, always],
    ['whose creation waits for approval', { status: 2, operationType: 'create' }, always],
  ])('%s has its tabs', async (_, record, expected) => {
    await openRecord(record)
    await expect.poll(() => app.top('.record-detail__tabs button').allInnerTexts()).toEqual(expected)
  })

  it('without the right to tickets has no tab for them, and none are asked for', async () => {
    await app.server('user', { phone: MANAGER, rights: ['crm', 'crm/finance/invoice'] })
    await openRecord({ status: 2 })
    // The tabs must be drawn before the absence of one means anything, because count() does not
    // wait.
    await expect.poll(() => on.tab('财务').isVisible()).toBe(true)
    expect(await on.tab('工单').count()).toBe(0)
    expect(await app.requests('/ticket/ticket/listInCustomer')).toEqual([])

    await on.tab('财务').tap()
    expect(await app.top('.finance-tabs button').allInnerTexts()).toEqual(['开票信息'])
    await app.page.getByText('开票收件人信息').waitFor()
  })

  // A customer in the pool. `isAssign` decides between two sets: 0 offers "分配" and "领取", and 1
  // offers "转移", "成交" and "放弃" instead.
  const pooled = { status: 2, isAssign: 0, isEdit: 1, isMake: 0, isShareEdit: 0 }
  const creations = '新建联系人 新建商机 新建报价单 新建订单 新建回款 新建回款计划 新建工单'.split(' ')

  // The lists are compared with their order. Under review just following and deleting remain, and
  // a deleted customer offers nothing.
  it.each([
    ['in the pool', pooled, ['写跟进', '关注', '编辑', ...creations, '分配', '领取', '删除']],
    [
      'with an owner',
      { ...pooled, isAssign: 1 },
      ['写跟进', '关注', '编辑', '转移', '成交', ...creations, '放弃', '删除'],
    ],
    ['under review', { ...pooled, status: 1 }, ['关注', '删除']],
    ['that was deleted', { ...pooled, isDeleted: 1 }, []],
  ])('%s offers what can be done', async (_, record, expected) => {
    await openRecord(record)
    await expect.poll(on.actions).toEqual(expected)
  })
})

describe('an action', () => {
  it('claims a customer of the pool once, or says why not', async () => {
    await openFromList('customerPool')
    await on.act('领取')
    await on.answer('确认领取客户？', '取消').tap()
    await app.server('disturb', { path: '/crm/customer/draw', reply: { msg: '客户已被领取' } })
    await on.act('领取')
    await on.answer('确认领取客户？', '确定').tap()
    await app.says('客户已被领取')
    // Cancelling sent nothing, so the refused claim is the one request so far.
    expect(await on.sent('/crm/customer/draw')).toHaveLength(1)

    await on.act('领取')
    await on.answer('确认领取客户？', '确定').dblclick()
    await app.says('领取成功')
    // The double click adds one request to the refused one. Two claims from it would make three.
    expect(await on.sent('/crm/customer/draw')).toHaveLength(2)
    await expect.poll(() => on.button('转移').isVisible()).toBe(true)
  })

  it('hands a customer over to a colleague', async () => {
    await openFromList('customer')
    await on.act('转移')
    const picker = app.page.getByRole('dialog', { name: '选择转移人' })
    await picker.getByText('方雨桐').tap()
    await picker.getByRole('button', { name: '确定' }).tap()
    await on.answer('确认将客户转移到【方雨桐】？', '确定').tap()
    await app.says('转移成功')
    await on.tab('客户详情').tap()
    await expect.poll(() => app.top('.info-rows').last().innerText()).toContain('方雨桐')
  })

  it('gives a customer up for a reason, which outlives a refusal', async () => {
    await openFromList('customer')
    const sheet = app.page.getByRole('dialog', { name: '放弃客户' })
    const reason = sheet.getByPlaceholder('请填写放弃原因')
    const confirm = sheet.getByRole('button', { name: '确定' })

    await on.act('放弃')
    await confirm.tap()
    await app.says('请填写放弃原因')
    // Six characters nine times are 54, of which the field keeps 50.
    await reason.fill('长期没有需求'.repeat(9))
    expect(await reason.inputValue()).toHaveLength(50)
    await reason.fill('长期没有需求')
    await app.server('disturb', { path: '/crm/customer/abandon', reply: { msg: '客户有未完成的订单' } })
    await confirm.tap()
    await expect.poll(() => on.sent('/crm/customer/abandon')).toHaveLength(1)

    await on.act('放弃')
    // The refusal closed the sheet but kept the text, so the reason need not be typed again.
    expect(await reason.inputValue()).toBe('长期没有需求')
    await confirm.dblclick()
    await app.says('操作成功')
    // Two requests: the refused one and one from the double click. The attempt without a reason
    // was stopped on the screen and sent nothing.
    expect(await on.sent('/crm/customer/abandon')).toMatchObject(Array(2).fill({ reason: '长期没有需求' }))
    await expect.poll(on.actions).toContain('领取')
  })

  it('deletes a customer, which nobody can edit any more and which is gone from the list then', async () => {
    const name = await openFromList('customer')
    const reads = () => app.requests(`/crm/customer/${recordId()}`, 'GET')
    const known = await reads()
    const { clock } = app.page
    // Installed before the deletion, so that the timer which leaves the screen afterwards runs on
    // this clock and can be stopped.
    await clock.install()
    await on.act('删除')
    const confirm = on.answer('确认删除客户？', '确定')
    await confirm.waitFor()
    // the screen stays for a moment, which lasts as long as the test needs
    await clock.pauseAt(Date.now() + 60_000)
    // dispatchEvent() sends the click directly, without the checks that tap() makes first, such as
    // waiting for the element to be steady and within reach.
    await confirm.dispatchEvent('click')
    await app.says('删除成功')
    await on.button('编辑').dispatchEvent('click')
    // Editing begins with a reading of the customer. An unchanged list of readings shows that the
    // click on the deleted one did nothing.
    expect(await reads()).toEqual(known)
    await clock.resume()
    await app.top('.record-card').first().waitFor()
    await expect.poll(() => app.top('.record-card').filter({ hasText: name }).count()).toBe(0)
  })

  it('that waits for the customer ends without a word when another screen opens', async () => {
    await openFromList('customer')
    const reading = await app.hold(`/crm/customer/${recordId()}`)
    await on.act('成交')
    await on.answer('确认成交？', '确定').tap()
    await reading.asked()
    // Editing has to wait for the reading held above and shows the mask meanwhile.
    await on.act('编辑')
    const mask = app.page.getByRole('status').getByText('加载中')
    await mask.waitFor()
    await app.page.evaluate(() => (location.hash = '/crm/pages/crmList/contacts'))
    await app.top('.record-card').first().waitFor()
    expect(await mask.count()).toBe(0)
    // The answer comes after the screen has been left. It must not open the form over the
    // contacts, nor report a problem.
    await reading.release()
    expect(app.page.url()).toContain('crmList/contacts')
    expect(app.problems).toEqual([])
  })
})

describe('what hangs on a customer', () => {
  it('starts from the name that it has now', async () => {
    await openFromList('customer')
    const path = `/crm/customer/${recordId()}`
    await on.tab('工单').tap()
    const reading = await app.hold(path)
    await on.act('编辑')
    await onForm(app).input('客户名称').fill('恒越包装科技')
    await on.button('查询工商信息').tap()
    await on.button('输入客户').tap()
    await on.button('保存').tap()
    await on.tab('工单').waitFor()
    await app.top('.list-head').getByText('新建').tap()
    await on.sheet('选择模板').locator('.templates button').first().tap()
    // Let go after a template was chosen, so the new ticket has to wait for the customer to be
    // read. Its address must then carry the new name and not the one from before the edit.
    await reading.release()
    await expect.poll(() => decodeURIComponent(app.page.url())).toContain('customerName=恒越包装科技')
  })

  it('says when it could not be loaded, and comes when it is asked for again', async () => {
    await app.server('disturb', { path: '/crm/customer/contactsList', reply: {} })
    await openFromList('customer')
    await on.tab('联系人').tap()
    await on.button('重试').tap()
    await expect.poll(() => app.top('.link-row').count()).toBeGreaterThan(0)
    await app.top('.list-head').getByText('新建').tap()
    await expect.poll(() => app.page.url()).toContain('newContact?customerId=')
  })

  it('is linked to a friend, and freed again', async () => {
    await openFromList('customer')
    const friend = app.top('.friend-link').first()
    await friend.getByRole('button', { name: '添加' }).tap()
    const name = await textOf(app.top('.form-list-row__name').first())
    await app.top('.form-list-row').first().tap()
    await on.button('确定').tap()
    // The row shows the part of the name before an "@": "A@B" is looked for as "A".
    await expect.poll(() => friend.innerText()).toContain(name.replace(/@.*/, ''))
    await friend.getByRole('button').tap()
    await app.says('解除成功')
    await friend.getByRole('button', { name: '添加' }).waitFor()
  })

  it('is shared with colleagues, until its owner withdraws it', async () => {
    const name = await openFromList('customer', '林晓彤')
    await on.act('分享')
    await on.button(/共享员工/).tap()
    const picker = app.page.getByRole('dialog', { name: '选择负责人' })
    await picker.getByText('方雨桐').tap()
    await picker.getByText('陈志远').tap()
    await picker.getByRole('button', { name: '确定' }).tap()
    await app.page.getByText('共2人').waitFor()
    await app.page.getByLabel('联系人').check()
    await on.button('确定').tap()

    await on.tab('分享列表').tap()
    await expect.poll(() => app.top('.share-row').count()).toBe(2)

    // A second visit in the same world shares the server's data, so the colleague finds what was
    // shared in the first one.
    const colleague = await visit({ phone: '13800000002', world: app.world })
    const theirs = onDetail(colleague)
    await theirs.openFromList('/crm/pages/crmList/customer?pageType=customer', name)
    await colleague.top('.detail-card').getByText('分享给我').waitFor()
    const offered = await theirs.actions()
    // A share lets the colleague write a follow-up but not edit the customer.
    expect([offered.includes('写跟进'), offered.includes('编辑')]).toEqual([true, false])

    await app.top('.share-row').first().tap()
    const details = app.page.getByRole('dialog', { name: '分享列表' })
    // The first row stands for two shares, which are withdrawn one by one, leaving one and then
    // none in the dialog. The tab then goes from two rows to one, because the other colleague's
    // share remains.
    for (const left of [1, 0]) {
      await details.getByRole('button', { name: '删除' }).first().tap()
      await app.page.getByRole('button', { name: '确定', exact: true }).tap()
      await expect.poll(() => details.locator('.share-row').count()).toBe(left)
    }
    await expect.poll(() => app.top('.share-row').count()).toBe(1)
    expect(app.problems).toEqual([])
  })
})
