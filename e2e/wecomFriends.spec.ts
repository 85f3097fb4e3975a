/*
 * Drives the screens on WeCom friends, chats and groups in a browser, and checks what they show
 * against what the server was asked. Each test begins with enter, which puts a new visit into the
 * shared app variable; button and text read that variable when they are called, so they work only
 * afterwards. Changes are made through the screens as a user would make them, then looked for as
 * messages, records or rows.
 */
import { expect, it } from 'vitest'
import { visit, type Visit } from './app'

let app: Visit

async function enter(address: string) {
  app = await visit({ phone: '13800000001' })
  await app.open(address)
}
const button = (name: string | RegExp) => app.top('').getByRole('button', { name }).first()
const text = (words: string) => app.top('').getByText(words).first()

it('keeps what is known of a friend: the records, the tags, the fields and a talk', async () => {
  await enter('/qwAssistant/pages/goodFriend/goodFriend')
  // Demands at least four characters between the two labels, so a card with an empty customer does
  // not match: the test needs a friend whose binding can be undone.
  const ownOfCustomer = /所属客户：.{4,}添加人：林晓彤/
  const cards = app.top('.contact-card')
  await cards.filter({ hasText: ownOfCustomer }).first().waitFor()
  // Kept to compare with the list after the way back: its texts must have changed, its number of
  // cards must not.
  const listed = await cards.allTextContents()
  await cards.filter({ hasText: ownOfCustomer }).first().tap()

  await button(/^解除绑定/).tap()
  await app.says('解绑成功')
  await app.top('.card-row').filter({ hasText: '关联联系人' }).getByText('添加').tap()
  await app.top('.paged-list button').first().tap()
  await button('确定').tap()
  await app.says('关联成功')
  await text('关联了联系人').waitFor()

  const tags = app.top('.tag-row li')
  const before = await tags.count()
  await tags.first().getByRole('button').tap()
  await expect.poll(() => tags.count()).toBe(before - 1)
  await text('取消标签').waitFor()

  await button('编辑基本信息').tap()
  await app.top('.form-row').filter({ hasText: '兴趣爱好' }).locator('input, textarea').fill('钓鱼')
  await button('提交').tap()
  await text('兴趣爱好等被修改').waitFor()

  await button('写跟进').tap()
  // Confirms without a text first: the form must refuse and stay open, as the next step fills it.
  await button('确定').tap()
  await app.says('请填写跟进内容')
  await app.top('textarea').fill('下周三看 <b>两台</b> 样机')
  await button('确定').tap()
  // Matches the tags as characters, so it would fail if the record drew them as markup.
  await text('下周三看 <b>两台</b> 样机').waitFor()
  await app.page.goBack()
  await expect.poll(() => cards.allTextContents()).not.toEqual(listed)
  expect(await cards.count()).toBe(listed.length)
  expect(app.problems).toEqual([])
})

it('reads the chat of a work phone back to its first message, each kind as itself', async () => {
  await enter('/qwAssistant/pages/wx/index')
  await app.top('.contact-card').first().tap()
  await text('聊天记录').tap()
  await button('查看聊天记录').tap()

  await app.server('disturb', { path: '/phone/wxMessageDetail/voice/trans', reply: { msg: '识别失败' } })
  await text('转文字').tap()
  await app.says('识别失败')
  await app.top('.chat-voice').getByText('转文字').first().tap()
  await text('图纸我看过了').waitFor()

  const messages = app.top('.chat-message')
  const list = app.top('.paged-list')
  await expect
    .poll(async () => {
      // A negative position leads to the oldest messages of a list that begins at its bottom. Each
      // round scrolls again, as every page that arrives moves the end further away.
      await list.evaluate(element => element.scrollTo(0, -element.scrollHeight))
      return messages.count()
    })
    .toBe(95)
  await text('没有更多了').waitFor()
  for (const words of ['微信转账', '微信红包', '收款到账通知', '未接通', '当前版本不支持展示该内容'])
    expect(await text(words).count()).toBe(1)

  await app.top('.chat-record button').first().tap()
  await expect.poll(() => app.page.locator('.sheet .chat-record__entries > li').count()).toBe(5)
  await app.page.goBack()

  await app.top('[role=tab]').filter({ hasText: '文件' }).tap()
  await expect.poll(() => messages.count()).toBe(1)
  await text('500.0B').waitFor()
  expect(app.problems).toEqual([])
})

it('lists all members of a group, also where the first of them leave room', async () => {
  await enter('/qwAssistant/pages/groupChat/groupChat')
  await text('一期贴标机沟通群').tap()
  const all = button(/查看全部群成员.*\d人/)
  // The expected number comes from the button's own label: 25 there would call for 26 rows below,
  // with the owner.
  const count = Number((await all.innerText()).match(/\d+/)![0])
  expect(count).toBeGreaterThan(20)
  await all.tap()
  const members = app.top('.member-row')
  await expect
    .poll(async () => {
      await members.last().scrollIntoViewIfNeeded()
      return members.count()
    })
    // the owner stands above them, too
    .toBe(count + 1)
})

it('shows the store of a group that the app can read, with what was taken back', async () => {
  await enter('/qwAssistant/pages/groupChat/groupChat')
  await app.top('.contact-card').nth(1).tap()
  await button('查看聊天记录').tap()
  await text('浏览器暂时无法查看聊天记录').waitFor()
  const [count] = await app.requests('/corp/corpMessageDetail/historyCount')
  // The first count must ask for page one of 30, with no words or kinds to narrow it.
  expect(count!.url).toContain('?current=1&size=30&')
  expect(JSON.parse(count!.body)).toMatchObject({ q: '', msgTypeList: [], isHistory: true })
  await button('加载历史记录').tap()
  await app.top('.chat-message').first().waitFor()
  await app.top('.paged-list').evaluate(element => element.scrollTo(0, -element.scrollHeight))
  await button('查看撤回消息').tap()
  await app.page.getByText('价格再让五个点').waitFor()
})
