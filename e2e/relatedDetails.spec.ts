import { beforeEach, describe, expect, it } from 'vitest'
import { textOf, visit, type Visit } from './app'
import { onDetail, type OnDetail } from './detail'

let app: Visit
let on: OnDetail
beforeEach(async () => {
  app = await visit({ phone: '13800000001', company: '青屿自动化' })
  on = onDetail(app)
})

const tabs = () => app.top('.record-detail__tabs button').allInnerTexts()

describe('a contact', () => {
  async function openRecord(record: object) {
    const reply = { code: 200, success: 0, data: { id: '7', status: 2, ...record } }
    await app.server('disturb', { path: '/crm/contacts/7', times: 9, reply })
    const customer = { code: 200, success: 0, data: { id: '8' } }
    await app.server('disturb', { path: '/crm/customer/8', times: 9, reply: customer })
    await app.open('/crm/pages/contactsDetail/contactsDetail?id=7')
    await app.page.getByText('所属客户').waitFor()
  }

  const journey = ['全部旅程', '联系人详情']

  it.each([
    ['without a customer', {}, ['写跟进', '关注', '编辑', '新建商机', '转移', '删除'], [...journey, '商机']],
    [
      'of a customer',
      { customerId: '8' },
      ['写跟进', '关注', '编辑', '新建商机', '删除'],
      [...journey, '客户', '商机'],
    ],
    [
      'of a customer who was deleted',
      { customerId: '9' },
      ['写跟进', '关注', '编辑', '删除'],
      [...journey, '客户', '商机'],
    ],
    ['under review', { customerId: '8', status: 1 }, ['关注', '删除'], [...journey, '商机']],
  ])('%s offers what can be done', async (_, record, expected, shownTabs) => {
    await openRecord(record)
    await expect.poll(on.actions).toEqual(expected)
    expect(await tabs()).toEqual(shownTabs)
  })

  it('is linked to a WeCom friend, leads to its customer, and is gone once it is deleted', async () => {
    const name = await on.openFromList('/crm/pages/crmList/contacts')
    await on.button(/^关联企微好友/).tap()
    const friends = on.sheet('关联企微好友')
    await friends.getByRole('radio').first().tap()
    await friends.getByRole('button', { name: '确定' }).tap()
    await app.says('关联成功')
    await on.button('解除关联企微好友').tap()
    await app.says('解除成功')

    await app.top('.card-row button').first().tap()
    await expect.poll(() => app.page.url()).toContain('customerDetail?id=')
    await app.page.goBack()
    await on.act('删除')
    await on.answer('确定删除联系人？', '确定').tap()
    await app.says('删除成功')
    await app.top('.record-card').first().waitFor()
    await expect.poll(() => app.top('.record-card').filter({ hasText: name }).count()).toBe(0)
    expect(app.problems).toEqual([])
  })
})

describe.each([
  ['agent', '代理商'],
  ['deputy', '合伙人'],
])('an %s', (kind, word) => {
  it('lets customers go, and hands the others on when it is deleted', async () => {
    await on.openFromList(`/crm/pages/crmList/${kind}`)
    await on.tab(`${word}列表`).tap()
    const below = app.top('.nav-tree__node')
    await expect.poll(() => below.count()).toBe(3)
    const heir = await textOf(below.first())

    await on.tab('客户').tap()
    const customers = app.top('.link-row')
    await customers.first().waitFor()
    const count = await customers.count()
    const reading = await app.hold(`/crm/${kind}/customerList`)
    await on.button('解绑').first().tap()
    await on.answer('确认解绑该客户？', '确定').tap()
    await app.says('操作成功')
    // nobody lets the same one go twice
    await expect.poll(() => customers.count()).toBe(count - 1)
    await reading.release()
    expect(await customers.count()).toBe(count - 1)

    await on.act('删除')
    const sheet = on.sheet(`删除${word}`)
    await sheet
      .getByRole('button', { name: `选择${word}` })
      .last()
      .tap()
    await on.sheet(`选择${word}`).getByText(heir).tap()
    await sheet.getByRole('button', { name: '确定' }).dblclick()
    await app.says('删除成功')
    expect(await on.sent(`/crm/${kind}/*`, 'DELETE')).toHaveLength(1)

    await app.top('.record-card').filter({ hasText: heir }).tap()
    await on.tab('客户').tap()
    await expect.poll(() => customers.count()).toBeGreaterThanOrEqual(count - 1)
    expect(app.problems).toEqual([])
  })
})
