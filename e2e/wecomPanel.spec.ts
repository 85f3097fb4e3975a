/*
 * Checks what staff do from the WeCom panel: sending materials, planned messages and AI answers
 * into the open chat, reading and sharing knowledge, and using screens in a frame or with a mouse.
 * Tests put a visit into the shared app variable, and some then disturb or hold an answer of the
 * server to reach a failure or a moment in between. Results are read from the messages on the
 * screen and from the list of requests. Guests who follow a link get a visit of their own in the
 * world of app, which therefore has to exist first.
 */
import type { Locator } from 'playwright-core'
import { expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { dragByMouse } from './browser'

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
  // The upload is answered with an error, so the material must not reach the chat and the user
  // must see the server's words.
  await app.server('disturb', { path: '/corp/corpDocument/wxUpload', reply: { msg: '文件已过期' } })
  await app.top('.material').filter({ hasText: '标准报价单' }).getByText('发送').tap()
  await app.says('文件已过期')
  // One click for the greeting and one for the quotation: a tap counts even where the upload
  // failed.
  await expect.poll(() => app.requests('/corp/corpDocument/click')).toHaveLength(2)
  // Asked before the connections are dropped; what those leave behind is not looked at.
  expect(app.problems).toEqual([])
  // the browser itself asks again over other connections
  await app.server('disturb', { path: '/corp/corpDocument/wxUpload', drop: 'request', times: 20 })
  await app.top('.material').filter({ hasText: '标准报价单' }).getByText('发送').tap()
  await app.says('接口请求失败')
})

it('reports a planned message once all of it has been sent', async () => {
  await enter('/qwAssistant/pages/sop/sop')
  const task = () => app.top('article').filter({ hasText: '方案我已更新' })
  await app.server('disturb', { path: '/corp/corpDocument/wxUpload', reply: { msg: '文件已过期' } })
  await task().getByText('发送').tap()
  await app.says('文件已过期')
  // Nothing may be reported while a part of the message is still unsent. The next tap starts again
  // and leads to the first report.
  expect(await app.requests('/corp/corpSopDate/sendByDetailDateId')).toEqual([])
  await task().getByText('发送').tap()
  // Counts the reports of the whole visit, so the invitation below raises the number from 1 to 2.
  const reports = async () => (await app.requests('/corp/corpSopDate/sendByDetailDateId')).length
  await expect.poll(reports).toBe(1)

  const invitation = app.top('article').filter({ hasText: '线上公开课' }).getByRole('button')
  // Both clicks run in one step of the page, so the second comes before the button can be redrawn
  // as disabled. A tap through the locator would wait for an enabled button and never try this.
  const tapTwice = () =>
    invitation.evaluate((send: HTMLButtonElement) => {
      send.click()
      send.click()
    })
  // Holding the answer gives three moments to click in: before the report, while it is under way,
  // and after it. Six clicks must make one report.
  const report = await app.hold('/corp/corpSopDate/sendByDetailDateId')
  await tapTwice()
  // Without this wait the second pair of clicks could come before the report has left.
  await report.asked()
  await tapTwice()
  await report.release()
  await tapTwice()
  expect(await reports()).toBe(2)
  expect(await invitation.isDisabled()).toBe(true)
})

it('puts what a customer waits for to the AI, and its answer into the chat', async () => {
  await enter('/qwAssistant/pages/ai/index')
  await app.page.getByText('下单后多久能到货？').tap()
  await app.page.getByText('常规交期为合同生效后').waitFor()
  await button('发送回复').tap()
  await app.says('已发到企微会话：常规交期')
})

// Each row names a screen and how to reach its button for sending. The finders are functions
// because they use app, which is set only once the test runs.
it.each<[screen: string, find: () => Promise<Locator>]>([
  [
    'database/database',
    async () => {
      await button('产品资料').tap()
      return app.top('.material').filter({ hasText: '选型指南' }).getByText('发送')
    },
  ],
  [
    'database/verbalTrick',
    async () => {
      await button('展开').tap()
      return button('自我介绍')
    },
  ],
  [
    'ai/index',
    async () => {
      await app.top('input').fill('保修吗？')
      await app.top('form button').tap()
      return button('发送回复')
    },
  ],
])('says that nothing was sent before WeCom was ready: %s', async (screen, find) => {
  // Does not use enter: the answer has to be held before the first screen opens, or WeCom might be
  // ready by the time of the tap.
  app = await visit({ phone: '13800000001' })
  // until it has come there is no client
  const company = await app.hold('/system/admin/setting/get')
  await app.open(`/qwAssistant/pages/${screen}`)
  await (await find()).tap()
  await app.says('企微尚未就绪，消息未发送，请稍后再试')
  // the tap on a material counts all the same
  const clicks = () => app.requests('/corp/corpDocument/click')
  // Only the first screen sends a material of the library; the phrase and the AI's answer are
  // expected to count no click.
  await expect.poll(clicks).toHaveLength(screen === 'database/database' ? 1 : 0)
  await company.release()
  expect(app.problems).toEqual([])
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
  // The first application is refused; the button must remain usable, so that the second tap can
  // succeed.
  await app.server('disturb', { path: '/app/knowledgeApplyAuth/apply', reply: { msg: '审批人已离职' } })
  await button('发送申请').tap()
  await app.says('审批人已离职')
  await button('发送申请').tap()
  await app.page.getByText('权限申请中...请稍后再试').waitFor()
})

/** Whoever follows a link that was copied in the app; not signed in. */
async function follow(link: string): Promise<Visit> {
  // No phone is given, so nobody is signed in, while the shared world lets the guest see the bases
  // that app sees.
  const guest = await visit({ world: app.world })
  await guest.page.goto(link)
  return guest
}

it('lets whoever has the link read all of an open base, and nothing else', async () => {
  await enter('/qwAssistant/pages/knowledge/list?type=1')
  await button('销售手册').tap()
  await button('分享').tap()
  const guest = await follow(await app.page.locator('output').innerText())
  // The staff member had to apply for this article in the test above; through the link it opens at
  // once.
  await guest.top('.nav-tree button').filter({ hasText: '大客户底价' }).tap()
  await guest.top('h1').filter({ hasText: '大客户底价' }).waitFor()
  await guest.top('').getByRole('button', { name: '返回' }).tap()
  await guest.page.getByText('知识库目录').waitFor()
  // these lead to the login of the staff
  expect(await guest.top('input').count()).toBe(0)
  // A count does not wait for anything, which is why the catalogue is awaited before both of
  // these.
  expect(await guest.top('').getByRole('button', { name: '返回' }).count()).toBe(0)

  await app.open('/qwAssistant/pages/knowledge/list?type=1')
  await button('产品知识').tap()
  await app.page.getByText('知识库目录').waitFor()
  // Both bases were asked for at this kind of address, so the last request belongs to the one just
  // opened. Its id is the last part of the path: /app/knowledgeBase/auth/7 would give 7.
  const [closed] = await app.requests('/app/knowledgeBase/auth/*', 'GET').then(seen => seen.slice(-1))
  const id = closed!.url.split('/').at(-1)
  // Puts the id of the other base into a share link by hand: the form of the link alone must not
  // open it.
  await guest.page.goto(
    `${guest.page.url().split('#')[0]}#/qwAssistant/pages/knowledge/listData?id=${id}&contentType=share`,
  )
  await guest.says('该知识库未开放')
})

it('shows a customer the material behind a link', async () => {
  await enter('/qwAssistant/pages/database/database')
  await app.page.getByText('产品资料').tap()
  await app.top('.material').filter({ hasText: '选型指南' }).getByText('发送').tap()
  await app.says('已发到企微会话：[图文]')
  await expect.poll(() => app.requests('/corp/corpDocument/click')).toHaveLength(1)
  const [click] = await app.requests('/corp/corpDocument/click')
  // The recorded address is only a path, which URL cannot read without a base. The host given here
  // is not used.
  const id = new URL(click!.url, 'http://server').searchParams.get('id')
  const guest = await follow(`${app.page.url().split('#')[0]}#/preview?materialId=${id}&userId=1&appid=1`)
  await guest.page.getByText('看节拍、看重量、看箱型').waitFor()
})

it('signs in the page of positions that the installed app shows in a frame', async () => {
  await enter('/qwAssistant/pages/index')
  await app.page.getByText('实时位置').waitFor()
  // Has to come before the tap, as it makes the page take itself for the installed app, which
  // shows the positions in a frame.
  await app.page.evaluate(() =>
    Object.assign(Reflect.get(globalThis, 'phoneSimulator'), { isPackaged: true }),
  )
  await app.page.getByText('实时位置').tap()
  const page = app.page.frameLocator('iframe')
  await page.getByText('查看定位详情').tap()
  await page.getByText('设备信息').waitFor()
  // The frame has no way back of its own. The button of the app around it first goes back within
  // the frame, from the details to the positions, and only then leaves it.
  expect(await page.getByRole('button', { name: '返回' }).count()).toBe(0)
  await button('返回').tap()
  await page.getByText('查看定位详情').waitFor()
  await button('返回').tap()
  await app.page.getByText('企微助手').waitFor()
})

it('is used with a mouse on a desktop', async () => {
  await enter('/tallwick/pages/autoTicket/ticketList')
  await button('消息记录').click()
  const messages = () => app.top('.chat-around article').allInnerTexts()
  await button('查看更早的消息').waitFor()
  // The place of this message after loading tells how many came before it: index 10 means ten
  // earlier ones.
  const [first = ''] = await messages()
  const path = '/corp/corpMessageDetail/pageBySensitiveTriggerId'
  // Holds the answer so that both clicks fall into one loading. The addresses compared below would
  // show a page that was fetched twice.
  const earlier = await app.hold(path)
  await button('查看更早的消息').dblclick()
  await earlier.release()
  // where there is room, later ones have come as well
  await expect.poll(async () => (await messages()).indexOf(first)).toBe(10)
  const pages = (await app.requests(path)).map(({ url }) => url)
  expect(pages).toHaveLength(new Set(pages).size)

  await app.open('/pages/workTasks/form')
  await app.top('').getByText('请选择时间').click()
  const hours = app.page.locator('.van-picker-column').first()
  const hour = () => hours.locator('[class*=selected]').innerText()
  await hours.hover()
  const { x, y, width, height } = (await hours.boundingBox())!
  const middle: [number, number] = [x + width / 2, y + height / 2]
  // Turns the wheel until the column stands at its first hour, whatever hour it opened with, so
  // that the next turn has a known result.
  await expect
    .poll(async () => {
      await app.page.mouse.wheel(0, -100)
      return hour()
    })
    .toBe('00')
  await app.page.mouse.wheel(0, 100)
  await expect.poll(hour).toBe('01')
  // Dragging upwards moves on to later hours. Only a change is expected, not a certain hour.
  await dragByMouse(app.page, middle, [middle[0], middle[1] - 44])
  await expect.poll(hour).not.toBe('01')
  expect(app.problems).toEqual([])
})
