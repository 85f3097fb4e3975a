import { expect, it } from 'vitest'
import { textOf, visit, type Visit } from './app'
import { swipe } from './browser'

const MESSAGES = '/tallwick/pages/tabbar/notice/notice'

let app: Visit

const cards = () => app.top('.notice-card')
const unread = () => app.page.getByRole('tab', { name: /^未读消息/ }).innerText()
const badge = () => app.page.locator('.screen:not([inert]) .tab-bar [aria-current] b').textContent()

async function enter() {
  app = await visit({ phone: '13800000001' })
  await app.open(MESSAGES)
  await cards().first().waitFor()
}

it('opens what a message is about, which is read from then on', async () => {
  await enter()
  expect([await unread(), await badge()]).toEqual(['未读消息(6)', '6'])
  await cards().filter({ hasText: '客户转移提醒' }).tap()
  await app.top('.detail-card').waitFor()
  await app.page.goBack()
  await expect.poll(async () => [await unread(), await badge()]).toEqual(['未读消息(5)', '5'])
  expect(await cards().filter({ hasText: '客户转移提醒' }).count()).toBe(0)
  expect(app.problems).toEqual([])
})

it('leads to the friends that the user is to add', async () => {
  await enter()
  await app.page.getByRole('tab', { name: '已读消息' }).tap()
  await cards().filter({ hasText: '待您添加' }).first().tap()
  await app.page.getByText('给你分配了').waitFor()
  expect(app.page.url()).toContain('allotUserId=1')
})

it('deletes one message by a swipe, and keeps it when the server refuses', async () => {
  await enter()
  const card = cards().filter({ hasText: '新线索' })
  await app.server('disturb', {
    path: '/system/consoleMessage',
    method: 'DELETE',
    reply: { msg: '请稍后再删' },
  })
  for (const left of [1, 0]) {
    const { y } = (await card.boundingBox())!
    await swipe(app.page, [300, y + 30], [150, y + 30])
    await card.getByText('删除').tap()
    await app.page.getByRole('button', { name: '确定' }).tap()
    await app.says(left ? '请稍后再删' : '删除成功!')
    await expect.poll(() => card.count()).toBe(left)
  }
})

it('marks all as read, whatever is shown of them', async () => {
  await enter()
  await app.page.getByRole('button', { name: '待办事项' }).tap()
  await expect.poll(() => cards().count()).toBe(1)
  await app.page.getByLabel('更多').tap()
  await app.page.getByText('已读全部消息').tap()
  await app.page.getByRole('button', { name: '确定' }).tap()
  await app.top('.load-note').getByText('暂无任何消息哦~').waitFor()
  await expect.poll(unread).toBe('未读消息(0)')
})

it('goes on by itself after a page that was lost, and shows no count of the other tab', async () => {
  app = await visit({ phone: '13800000001' })
  await app.server('disturb', { path: '/system/consoleMessage/page', reply: { msg: '请稍后再试' } })
  await app.open(MESSAGES)
  await app.page.getByText('加载失败').waitFor()
  await cards().first().waitFor()

  const late = await app.hold('/system/consoleMessage/page')
  await app.page.getByRole('tab', { name: '已读消息' }).tap()
  await late.asked()
  await app.page.getByRole('tab', { name: /^未读消息/ }).tap()
  await late.release()
  await cards().first().waitFor()
  expect(await unread()).toBe('未读消息(6)')
})

it.each(['the browser', 'the app'])(
  '%s lets new messages come without moving the one that is read',
  async who => {
    await enter()
    if (who === 'the app') {
      await app.page.addStyleTag({ content: '* { overflow-anchor: none !important }' })
      await app.page.evaluate(() => (CSS.supports = () => false))
    }
    await app.page.getByRole('tab', { name: '已读消息' }).tap()
    await expect.poll(() => cards().count()).toBeGreaterThan(10)
    const fifth = cards().nth(5)
    const time = await textOf(fifth.locator('time'))
    await fifth.evaluate(element => element.scrollIntoView())
    const place = async () => (await cards().filter({ hasText: time }).first().boundingBox())!.y
    const before = await place()
    const newest = () => textOf(cards().first())
    const first = await newest()
    // the next look at the server finds them read elsewhere
    await app.page.evaluate(async () => {
      const headers = { Authorization: localStorage.getItem('mobile_token')! }
      await fetch('/api/system/consoleMessage/readAll', { method: 'POST', headers })
    })
    await expect.poll(newest).not.toBe(first)
    expect(Math.abs((await place()) - before)).toBeLessThan(2)
  },
)
