import { beforeEach, describe, expect, it } from 'vitest'
import { records } from '@/config/records'
import { visit, type Visit } from './app'
import { swipe } from './browser'
import { onDetail, type OnDetail } from './detail'
import { MANAGER, onForm, type OnForm } from './form'

let app: Visit
let on: OnDetail
let form: OnForm
beforeEach(async () => {
  app = await visit(MANAGER)
  on = onDetail(app)
  form = onForm(app)
})

const answerWith = (path: string, data: object) =>
  app.server('disturb', { path, times: 9, reply: { code: 200, success: 0, data: { id: '7', ...data } } })

describe('the tabs of a record', () => {
  const TICKET = records.ticket.detail
  const staged = ({ processBoostVo }: Listed) => Boolean(processBoostVo)

  interface Listed {
    id: string
    processBoostVo?: object
  }

  it.each([
    ['the stages of a clue', '/crm/clue', '/crm/processFlow/list', records.clue.detail, staged],
    ['the stages of a deal', '/crm/opportunity', '/crm/processFlow/list', records.opportunity.detail, staged],
    ['the tasks of a ticket', '/ticket/ticket', '/flowable/task/processTaskList', TICKET],
    ['the modules of a ticket', '/ticket/ticket', '/system/module/formStyleList', TICKET],
  ])(
    'come where %s leave them',
    async (_, table, path, screen, suits: (row: Listed) => boolean = Boolean) => {
      const row = (await form.records<Listed>(`${table}/page`)).find(suits)!
      const answer = await app.hold(path)
      await app.open(`${screen}?id=${row.id}`)
      await answer.asked()
      await expect.poll(() => on.title().innerText()).not.toBe('')
      await app.top('.record-detail__tabs .shape').first().waitFor()
      expect(await app.top('[role=tab]').count()).toBe(0)
      expect(await app.top('.record-detail__panels').isVisible()).toBe(false)
      await answer.release()
      await on.tab('全部旅程').tap()
    },
  )

  it('do not come, nor does its card, where the server has no data', async () => {
    await app.server('disturb', { path: '/crm/contract/7', reply: { code: 200 } })
    await app.open(`${records.contract.detail}?id=7`)
    await app.top('.record-detail > .state-note').getByText('暂无数据').waitFor()
    expect(await app.top('.detail-card, .record-detail__tabs').count()).toBe(0)
  })

  it('go with a record that was deleted on another screen above', async () => {
    const [contract] = await form.records<{ id: string; contractName: string }>('/crm/contract/page')
    await app.open(`${records.contract.detail}?id=${contract!.id}`)
    await app.top('.card-row').filter({ hasText: '所属客户' }).getByRole('button').tap()
    await on.tab('订单').tap()
    await app.top('.link-row').filter({ hasText: contract!.contractName }).first().tap()
    await on.act('删除')
    await on.answer('确认删除该订单？', '确定').tap()
    await app.says('删除成功')
    await on.tab('订单').waitFor()
    await app.page.goBack()
    await app.top('.record-detail > .state-note').getByText('数据不存在或已被删除').waitFor()
    expect(await app.top('.detail-card').count()).toBe(0)
  })
})

describe('a follow-up', () => {
  const FOLLOW = '/crm/pages/followUpRecordDetails/followUpRecordDetails?id='
  const subject = () => app.top('.card-row')

  it('of a clue that became a customer leads to the customer', async () => {
    const [customer] = await form.records<{ id: string; name: string }>('/crm/customer/page')
    const clue = { objectType: 'clue', objectId: '8', objectName: '展会线索' }
    await answerWith('/crm/event/7', { ...clue, customerId: customer!.id, customerName: customer!.name })
    await app.open(`${FOLLOW}7`)
    await expect.poll(() => subject().innerText()).toMatch(new RegExp(`线索\\s*${customer!.name}`))
    await subject().getByRole('button').tap()
    await expect.poll(() => on.title().innerText()).toContain(customer!.name)
  })

  it('of a record that has no way there only names it', async () => {
    await answerWith('/crm/event/7', { objectType: 'make_invoice', objectId: '8', objectName: 'FP01' })
    await app.open(`${FOLLOW}7`)
    await expect.poll(() => subject().innerText()).toMatch(/发票\s*FP01/)
    expect(await subject().getByRole('button').count()).toBe(0)
  })

  it('is liked once for all taps in a row, and commented', async () => {
    const follows = await form.records<{ id: string; likeCount: number }>('/crm/event/followPage')
    const follow = follows.find(({ likeCount }) => likeCount === 0)
    await app.open(`${FOLLOW}${follow!.id}`)
    const like = on.button(/^点赞/)
    await expect.poll(() => like.innerText()).toBe('点赞 0')
    // however long the taps take here, the page takes them for quick ones
    const { clock } = app.page
    await clock.install()
    await clock.pauseAt(Date.now() + 60_000)
    for (let tap = 1; tap <= 3; tap++) await like.tap()
    expect(await like.innerText()).toBe('点赞 1')
    await clock.resume()
    await expect.poll(async () => (await app.requests('/crm/eventComment/like')).length).toBe(1)
    await like.tap()
    await expect.poll(async () => (await app.requests('/crm/eventComment/like')).length).toBe(2)
    expect(await like.innerText()).toBe('点赞 0')

    await on.button('评论').tap()
    await app.top('[contenteditable]').fill('报价已更新')
    await on.button('提交').tap()
    await app.says('评论成功')
    await app.top('.comments').getByText('报价已更新').waitFor()
    expect(app.problems).toEqual([])
  })
})

describe('a call', () => {
  const value = (label: string) => app.top('.info-row').filter({ hasText: label }).innerText()

  it.each([
    ['recorded', { type: 2, duration: 125, fileId: '9', status: 1 }, ['呼出', '接通', '是', '00:02:05'], 1],
    ['without an answer', { type: 6, duration: 0, fileId: '9' }, ['未知', '未接通', '否', '00:00:00'], 0],
    ['without a recording', { type: 5, duration: 90_000 }, ['拒接', '接通', '否', '01:00:00'], 0],
  ])('%s tells what is known of it', async (_, call, expected, players) => {
    await answerWith('/phone/call/7', call)
    await app.open('/crm/pages/callDetail/callDetail?id=7')
    await app.page.getByText('拨打时间').waitFor()
    const told = await Promise.all(['呼叫类型', '通话状态', '是否有效通话', '通话时长'].map(value))
    expect(told.map(text => text.split(':\n')[1]?.trim())).toEqual(expected)
    expect(await app.top('.audio-quick-play').count()).toBe(players)
  })

  it('that is being turned into text is asked for until it is done, while it is open', async () => {
    const { page } = await form.ask<{
      page: { records: { id: string; duration: number; isTrans: number }[] }
    }>('post', '/phone/call/allPage?size=200', {})
    const call = page.records.find(({ duration, isTrans }) => duration && !isTrans)!
    await form.ask('get', `/phone/call/trans?id=${call.id}`)
    await app.page.clock.install()
    await app.open(`/crm/pages/callDetail/callDetail?id=${call.id}`)
    await on.button('转换中').waitFor()
    const reads = async () => (await app.requests(`/phone/call/${call.id}`)).length
    for (let read = 2; read <= 3; read++) {
      await app.page.clock.runFor(5000)
      await expect.poll(reads).toBeGreaterThanOrEqual(read)
    }
    await on.button('查看语音文字').tap()
    await app.page.getByText('行，那你发我邮箱吧。').waitFor()
    const untilDone = await reads()
    await app.page.clock.runFor(20_000)
    expect(await reads()).toBe(untilDone)
    expect(app.problems).toEqual([])
  })
})

describe('an approval form', () => {
  const APPROVAL = '/crm/pages/approvalFormDetail/approvalFormDetail?id='

  it.each([
    [1, ['crm/checkmenu:update', 'crm/checkmenu:del'], []],
    [2, ['crm/checkmenu:update'], []],
    [3, ['crm/checkmenu:update'], ['编辑']],
    [3, ['crm/checkmenu:update', 'crm/checkmenu:del'], ['编辑', '删除']],
  ])('of status %d offers those with %j what they may do', async (status, rights, expected) => {
    await app.server('user', { phone: MANAGER.phone, rights: ['crm', ...rights] })
    await answerWith('/crm/approval/7', { status, name: '折扣申请' })
    await app.open(`${APPROVAL}7`)
    await app.top('.info-rows').first().waitFor()
    await expect.poll(() => app.top('.action-bar__row button').allInnerTexts()).toEqual(expected)
  })

  it('turns its pages under the finger, and takes an answer to an answer', async () => {
    const forms = await form.records<{ id: string; status: number }>('/crm/approval/page')
    await app.open(`${APPROVAL}${forms.find(({ status }) => status === 2)!.id}`)
    await on.tab('回复').waitFor()
    await swipe(app.page, [300, 500], [100, 510])
    await expect.poll(() => on.tab('回复').getAttribute('aria-selected')).toBe('true')

    const answer = async (text: string) => {
      await app.top('textarea').fill(text)
      await on.button('发送').tap()
      await app.top('.reply').filter({ hasText: text }).first().waitFor()
    }
    await answer('请补充测算')
    await app.top('.reply').getByRole('button', { name: /^回复/ }).tap()
    await answer('已补充')
    expect(await app.top('.reply blockquote').innerText()).toContain('请补充测算')

    for (let page = 1; page <= 2; page++) await swipe(app.page, [100, 500], [300, 510])
    await expect.poll(() => on.tab('全部动态').getAttribute('aria-selected')).toBe('true')
    await app.top('.event').filter({ hasText: '已补充' }).waitFor()
    await on.button('修改记录').tap()
    expect(await app.top('.event').count()).toBe(0)
    expect(app.problems).toEqual([])
  })
})

it('a record changes neither letters nor the frame of the focus by what its screen brings along', async () => {
  const looks = async () => {
    await app.page.keyboard.press('Tab')
    return app.page.evaluate(() => [
      getComputedStyle(document.body).fontFamily,
      getComputedStyle(document.activeElement!).outlineStyle,
    ])
  }
  await app.open('/crm/pages/crmList/customer')
  await app.top('.card-opener').first().waitFor()
  const before = await looks()
  expect(before[1]).toBe('solid')
  await app.top('.card-opener').first().tap()
  await app.top('.event').first().waitFor()
  expect(await looks()).toEqual(before)
})
