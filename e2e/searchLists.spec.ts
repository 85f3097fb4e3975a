import { afterEach, expect, it } from 'vitest'
import { textOf, visit, type Visit } from './app'

let app: Visit
afterEach(() => expect(app.problems).toEqual([]))

const start = async (address: string, phone = '13800000001') => {
  app = await visit({ phone })
  await app.open(address)
}
const rows = () => app.top('.rows-of-page > *')
const button = (name: string | RegExp) => app.page.getByRole('button', { name }).first()
const dialog = (name: string) => app.page.getByRole('dialog', { name, exact: true })
const asked = async (path: string) =>
  (await app.requests(path)).map(({ url, body }) => ({
    ...Object.fromEntries(new URL(url, 'http://server').searchParams),
    ...(JSON.parse(body) as Record<string, unknown>),
  }))

it('finds WeCom friends by keyword, scope, order and filter, all of them together', async () => {
  await start('/qwAssistant/pages/goodFriend/goodFriend')
  await rows().first().waitFor()
  const friends = () => asked('/corp/corpFriendsUser/page')
  expect(await friends()).toEqual([
    { current: '1', size: '20', dataPermission: '', dataPermissions: '', q: '' },
  ])

  await button('排序').tap()
  await dialog('排序').getByText('按首字母排序').tap()
  await button('筛选').tap()
  await dialog('筛选').getByRole('button', { name: '已报价' }).tap()
  await dialog('筛选').getByRole('button', { name: '女' }).tap()
  await dialog('筛选').getByRole('button', { name: '确定' }).tap()
  await expect.poll(async () => (await friends()).length).toBe(3)
  await app.top('input[type=search]').fill('不是谁的名字')
  await app.page.keyboard.press('Enter')

  await app.page.getByText('当前条件：“不是谁的名字”、性别、标签').waitFor()
  expect((await friends())[3]).toMatchObject({
    q: '不是谁的名字',
    sortField: 'initial',
    isUnRepeat: false,
    gender: [2],
    tagIds: [expect.any(String)],
    startTime: '',
  })
})

it('shows no course under a filter that it does not pass, also when the line is lost', async () => {
  await start('/pages/study/onlineStudy/index')
  await rows().first().waitFor()
  expect(await rows().count()).toBe(20)
  await button('筛选').tap()
  await dialog('筛选').getByRole('button', { name: '安全生产' }).tap()
  await app.page.context().setOffline(true)
  await dialog('筛选').getByRole('button', { name: '确定' }).tap()
  await button('重试').waitFor()
  expect(await rows().count()).toBe(0)
  await app.page.context().setOffline(false)
  await button('重试').tap()
  await expect.poll(() => rows().count()).toBe(3)
  // the browser itself complains of the lost line
  app.problems.length = 0
})

it.each([
  ['self', 'at once', ['我负责的'], '我负责的'],
  ['branch', 'at once', ['本部门负责的', '选择员工'], '本部门负责的'],
  ['branch', 'late', ['本部门负责的', '选择员工'], '本部门负责的'],
  ['defined', 'at once', ['选择员工'], '自定义权限'],
])('reaches no further than the own scope %s, known %s, when nothing is chosen', async (...row) => {
  const [scope, known, offered, name] = row
  const phone = '13800000002'
  app = await visit({ phone })
  await app.server('user', { phone, scope })
  const own = known === 'late' && (await app.hold('/system/user/my/dataPermission', { times: 2 }))
  await app.open('/crm/pages/crmList/call')
  await button('范围').tap()
  const sheet = dialog('选择范围')
  if (own) {
    await sheet.locator('[aria-busy=true]').waitFor()
    expect(await sheet.getByText('选择员工').count()).toBe(0)
    await own.release()
  }
  await expect.poll(() => sheet.locator('.pick-sheet__list').innerText()).toBe(offered.join('\n'))
  await sheet.getByRole('button', { name: '确定' }).tap()
  await button(name).waitFor()
  await expect.poll(async () => (await asked('/phone/call/page')).length).toBe(2)
  expect((await asked('/phone/call/page'))[1]).toMatchObject({ dataPermission: scope })
})

it('lists calls by their kind, and leads to whom they were with', async () => {
  await start('/crm/pages/crmList/call')
  await rows().first().waitFor()
  await button('筛选').tap()
  const week = dialog('筛选').getByRole('button', { name: '最近一周' })
  expect(await week.getAttribute('aria-pressed')).toBe('true')
  await dialog('筛选').getByRole('button', { name: '今天' }).tap()
  await dialog('筛选').getByRole('button', { name: '自定义时间' }).tap()
  await dialog('筛选').getByRole('button', { name: '未知' }).tap()
  await dialog('筛选').getByRole('button', { name: '确定' }).tap()
  await app.page.getByText('当前条件：类型').waitFor()
  expect((await asked('/phone/call/page'))[1]).toMatchObject({ dataPermission: 'all', type: [4, 6, 7] })

  await button('筛选').tap()
  await dialog('筛选').getByRole('button', { name: '未知' }).tap()
  await dialog('筛选').getByPlaceholder('请输入联系号码').fill('13')
  await dialog('筛选').getByRole('button', { name: '确定' }).tap()
  const company = rows().locator('.linked-names', { hasText: '客户：' }).getByRole('button').first()
  const name = await textOf(company)
  await company.tap()
  await expect.poll(() => app.top('.detail-card h2').innerText()).toContain(name)
})
