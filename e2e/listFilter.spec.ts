import { afterEach, beforeEach, expect, it } from 'vitest'
import { visit, type Visit } from './app'

let app: Visit
beforeEach(async () => {
  app = await visit({ phone: '13800000001' })
  await app.open('/crm/pages/crmList/customer?pageType=customer')
  await app.top('.record-card').first().waitFor()
})
afterEach(() => expect(app.problems).toEqual([]))

const dialog = (name: string) => app.page.getByRole('dialog', { name, exact: true })
const tap = (sheet: string, name: string) => dialog(sheet).getByRole('button', { name, exact: true }).tap()
const choose = (sheet: string, name: string) => dialog(sheet).getByRole('radio', { name, exact: true }).tap()
const control = (name: string) => app.top('.list-controls').getByRole('button', { name, exact: true })
const asked = async () =>
  (await app.requests('/crm/customer/page')).map(({ url, body }) => ({
    ...Object.fromEntries(new URL(url, 'http://server').searchParams),
    ...(JSON.parse(body) as Record<string, unknown>),
  }))

it('keeps what was tapped in the filter panel, and narrows the list once it is confirmed', async () => {
  await control('筛选').tap()
  await tap('筛选', 'A级')
  await tap('筛选', '是')
  await dialog('筛选').getByText('请选择日期范围').tap()
  await dialog('成立日期').getByText('9', { exact: true }).tap()
  await dialog('成立日期').getByText('16', { exact: true }).tap()
  await tap('筛选', '取消')
  expect(await asked()).toHaveLength(1)

  await control('筛选').tap()
  expect(await dialog('筛选').getByRole('button', { name: 'A级' }).getAttribute('aria-pressed')).toBe('true')
  await dialog('筛选')
    .getByText(/-09 ~ .*-16/)
    .waitFor()
  const day = (end: string) => dialog('筛选').getByRole('button', { name: end, exact: true }).first()
  await day('开始时间').tap()
  await tap('开始时间', '确定')
  await tap('筛选', '确定')
  await app.says('请选择结束时间')
  await day('结束时间').tap()
  await tap('结束时间', '确定')
  await tap('筛选', '确定')
  await expect.poll(async () => (await asked()).length).toBe(2)
  expect((await asked())[1]).toMatchObject({
    beginTime: expect.stringMatching(/00:00:00$/),
    endTime: expect.stringMatching(/23:59:59$/),
    isMake: ['1'],
    customerDetailList: [
      { systemField: 'grade', defineFormContent: [expect.any(String)] },
      { systemField: 'foundedOn', defineFormContent: [expect.any(String), expect.any(String)] },
    ],
  })
})

it('closes a panel of its toolbar by Escape, while going back leaves the list', async () => {
  await control('筛选').tap()
  await dialog('筛选').waitFor()
  await app.page.keyboard.press('Escape')
  await dialog('筛选').waitFor({ state: 'detached' })
  await control('筛选').tap()
  await dialog('筛选').waitFor()
  await app.page.goBack()
  await app.top('.crm-page__modules').waitFor()
})

it('stays narrowed by what was confirmed before its first view had come', async () => {
  const views = await app.hold('/system/viewConfig/list')
  await app.open('/crm/pages/crmList/customer?pageType=customer')
  await views.asked()
  await control('筛选').tap()
  await tap('筛选', 'A级')
  await dialog('筛选').getByRole('button', { name: '昨天' }).first().tap()
  await tap('筛选', '确定')
  await views.release()
  const yesterday = {
    beginTime: expect.stringMatching(/00:00:00$/),
    customerDetailList: [{ systemField: 'grade' }],
  }
  await expect.poll(async () => (await asked()).at(-1)).toMatchObject(yesterday)
})

it('shows the records of a scope and of colleagues in it, and drops what was cancelled', async () => {
  await control('全部').tap()
  await choose('选择范围', '我负责的')
  await tap('选择范围', '取消')
  await control('全部').tap()
  await choose('选择范围', '本部门及下属部门')
  await dialog('选择范围').getByRole('button', { name: '选择员工' }).tap()
  await tap('选择员工', '全选')
  await tap('选择员工', '确定')
  await tap('选择范围', '确定')
  await control('本部门及下属部门').waitFor()
  await expect.poll(async () => (await asked()).length).toBe(2)
  expect((await asked())[1]).toMatchObject({
    dataPermission: 'branchandsub',
    dataPermissions: expect.stringMatching(/^\d{19}(,\d{19})+$/),
  })
})
