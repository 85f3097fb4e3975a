import { beforeEach, describe, expect, inject, it } from 'vitest'
import { chooseFiles, visit, type Visit } from './app'

const MANAGER = { phone: '13800000001', company: '青屿自动化' }
const EVENTS = '/crm/customer/eventPage'

const PICTURE = Buffer.from('R0lGODlhAQABAIAAAP///wAAACwAAAAAAQABAAACAkQBADs=', 'base64')

let app: Visit
/** A customer to whom everything happened. */
let customer: string

beforeEach(async () => {
  app = await visit(MANAGER)
  customer = await findCustomer()
})

async function findCustomer(): Promise<string> {
  const headers = { Authorization: await app.server<string>('signIn', MANAGER), 'Login-Client': 'App' }
  const ask = async (path: string, data: object) => {
    const reply = await app.page.request.post(`${inject('appUrl')}api${path}`, { headers, data })
    return (await reply.json()).data.records as { id: string }[]
  }
  for (const { id } of await ask('/crm/customer/page?current=1&size=100', {})) {
    if ((await ask(EVENTS, { objectId: id, type: ['sms_follow'] })).length) return id
  }
  throw new Error('The sample data lacks the customer to whom everything happened')
}

const entries = () => app.top('.event')
const entry = (text: string) => entries().filter({ hasText: text }).first()
const button = (name: string) => app.top('.journey').getByRole('button', { name, exact: true })
/** What this customer's screen asked for. */
const asked = async () =>
  (await app.requests(EVENTS)).flatMap(({ url, body }) => (url.includes('size') ? [JSON.parse(body)] : []))

async function open() {
  await app.open(`/crm/pages/customerDetail/customerDetail?id=${customer}`)
  await entries().first().waitFor()
}

const toBottom = () => entries().last().scrollIntoViewIfNeeded()

describe('a journey', () => {
  it('comes page by page, and leaves the entries that stand alone', async () => {
    await open()
    expect(await entries().count()).toBe(20)
    await entries()
      .first()
      .evaluate(element => (element.dataset.stands = 'yes'))
    await toBottom()
    await expect.poll(() => entries().count()).toBeGreaterThan(20)
    await toBottom()
    expect((await asked()).map(({ current }) => current)).toEqual([1, 2])
    expect(await entries().first().getAttribute('data-stands')).toBe('yes')
    expect(app.problems).toEqual([])
  })

  it('shows the entries of the filter that was chosen last', async () => {
    await open()
    const first = await app.hold(EVENTS)
    await button('修改记录').tap()
    await first.asked()
    await button('联系记录').tap()
    await button('短信记录').tap()
    await expect.poll(() => entries().count()).toBe(1)
    await first.release()
    expect(await entries().allInnerTexts()).toEqual([expect.stringContaining('接收号码')])
    const kinds = async () => (await asked()).map(({ type }) => type.length).sort()
    await expect.poll(kinds).toEqual([0, 1, 2, 8])
  })

  it('says that a filter could not be loaded, shows nothing else in its place, and tries again', async () => {
    await open()
    await app.server('disturb', { path: EVENTS, reply: {} })
    await button('联系记录').tap()
    await button('重试').waitFor()
    expect(await entries().count()).toBe(0)
    await button('重试').tap()
    await entry('上门拜访').waitFor()
  })

  it('stores each like once the taps have paused', async () => {
    await open()
    const like = (text: string) => entry(text).getByRole('button', { name: '点赞' })
    const state = async (text: string) => [
      await like(text).getAttribute('aria-pressed'),
      await like(text).innerText(),
    ]
    await like('上门拜访').dblclick()
    await like('未接通').tap()
    await like('接收号码').tap()
    expect(await state('接收号码')).toEqual(['true', '1'])
    await expect.poll(async () => (await app.requests('/crm/eventComment/like')).length).toBe(2)
    // the journey is loaded anew, with what the server holds
    await expect.poll(async () => (await asked()).length).toBeGreaterThan(1)
    expect(await Promise.all(['上门拜访', '未接通', '接收号码'].map(state))).toEqual([
      ['false', '1'],
      ['true', '1'],
      ['true', '1'],
    ])

    await like('未接通').tap()
    await expect.poll(async () => (await app.requests('/crm/eventComment/like')).length).toBe(3)
    await expect.poll(() => state('未接通')).toEqual(['false', '0'])
  })

  it('takes a comment once, keeps it over a refusal, and shows it', async () => {
    await open()
    await entry('接收号码').getByRole('button', { name: '评论' }).tap()
    const send = app.page.getByRole('button', { name: '提交', exact: true })
    const text = app.page.getByRole('textbox')
    await text.fill('写错了')
    await app.page.getByRole('button', { name: '清空' }).tap()
    await send.tap()
    await app.says('请输入评论')
    await text.fill('客户说周四到货')
    await app.server('disturb', { path: '/crm/eventComment', reply: { msg: '内容包含敏感词' } })
    await send.tap()
    await app.says('内容包含敏感词')
    const insert = app.page.getByRole('button', { name: '插入图片' })
    await chooseFiles(insert, { '1.png': PICTURE, '2.png': PICTURE })
    await expect.poll(() => text.locator('img[src]').count()).toBe(2)
    await send.dblclick()
    await app.says('评论成功')
    await expect.poll(() => entry('接收号码').innerText()).toContain('客户说周四到货')
    const comments = (await app.requests('/crm/eventComment')).map(({ body }) => JSON.parse(body).content)
    expect(comments).toEqual([
      '客户说周四到货',
      expect.stringMatching(/^客户说周四到货(<img src="upload\/\d+\.png"><\/img>){2}$/),
    ])
  })

  it('plays a call', async () => {
    await open()
    await button('联系记录').tap()
    await button('通话记录').tap()
    const call = entries().filter({ hasText: '00:01:26' }).first()
    await call.getByRole('button', { name: '播放' }).tap()
    await call.getByRole('button', { name: '暂停' }).tap()
    await call.getByRole('button', { name: '播放' }).waitFor()
    expect(app.problems).toEqual([])
  })

  it('turns a call into text', async () => {
    await app.page.clock.install()
    await open()
    await button('联系记录').tap()
    await button('通话记录').tap()
    const call = entries().filter({ hasText: '联系号码' }).filter({ hasText: '渠道' })
    await call.getByRole('button', { name: '语音转文字' }).tap()
    await app.page.getByText('文字生成中').waitFor()
    for (let reads = 1; reads <= 3; reads++) {
      await app.page.clock.runFor(3000)
      await expect.poll(async () => (await app.requests('/phone/call/*')).length).toBeGreaterThan(reads)
    }
    await app.page.getByText('行，那你发我邮箱吧。').waitFor()
    await app.page.goBack()
    await call.getByRole('button', { name: '查看语音文字' }).waitFor()
    expect(app.problems).toEqual([])
  })
})

it('of a ticket shows each answer with what it quotes, and lets it be answered', async () => {
  const { page } = app
  await page.goto(`${inject('shellUrl')}widgets.html`)
  const replyList = [
    { id: '1', ticketEventId: 'a', content: '<p>明早到</p>', creatorUser: { name: '林晓彤' } },
    { id: '2', ticketEventId: 'b', content: '<p>带上<b>备件</b></p>', quoteReplyId: '1' },
    { id: '3', ticketEventId: 'c', content: '<p>好</p>', quoteReplyId: '9' },
  ]
  await page.evaluate(
    props => Object.assign((window as unknown as { shown: object }).shown, { widget: 'EventRecord', props }),
    {
      modifyObject: 'ticket',
      replyList,
      fileList: [{ objectId: 'a', fileName: '派工单.pdf', fileSize: 2048 }],
      eventList: ['a', 'b', 'c'].map(id => ({
        id,
        type: id === 'b' ? 'cooperate' : 'reply',
        objectType: 'ticket',
        creatorName: '陈志远',
      })),
    },
  )
  expect((await entries().allInnerTexts()).map(text => text.split(/\s*\n\s*/).filter(Boolean))).toEqual([
    ['陈志远 评论了', '明早到', '派工单.pdf', '(2.00KB)'],
    ['陈志远 （协作）', '林晓彤:明早到', '带上备件'],
    ['陈志远 评论了', '好'],
  ])
  await entry('带上').getByRole('button', { name: '回复' }).tap()
  expect(await page.evaluate(() => (window as unknown as { events: unknown[] }).events)).toEqual([
    ['commentReply', replyList[1]],
  ])
})
