import { createPinia } from 'pinia'
import { createApp, h, nextTick, reactive, type Component } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import { crmApi } from '@/api/crm'
import { screenKey } from '@/shell/screen'
import SelectAuthUserPop from './SelectAuthUserPop.vue'
import SelectDepartPop from './SelectDepartPop.vue'
import SelectProductPop from './SelectProductPop.vue'
import SelectUserPop from './SelectUserPop.vue'
import SetFlowTaskIn from './SetFlowTaskIn.vue'

const settled = () => new Promise(resolve => setTimeout(resolve))

/** A host that opens a picker, changes what it hands in, and hears what comes back. */
function host(picker: Component, event: string, props: Record<string, unknown>) {
  const given = reactive({ ...props })
  const heard = vi.fn()
  const app = createApp(() =>
    h(picker, {
      ...given,
      ...('popShow' in given && { 'onUpdate:popShow': (shown: boolean) => (given.popShow = shown) }),
      [event]: heard,
    }),
  )
  // no screen: the picker is drawn in the page
  app.provide(screenKey, undefined as never)
  app.use(createPinia()).mount(document.body.appendChild(document.createElement('div')))
  const tap = async (text: string) => {
    const buttons = [...document.querySelectorAll<HTMLElement>('[role=dialog] button')]
    // a sheet that still slides out stands before the one that is open
    const named = buttons.filter(({ textContent }) => textContent.trim().includes(text))
    named.at(-1)!.click()
    await settled()
  }
  return {
    given,
    heard,
    tap,
    open: async (more = {}) => {
      Object.assign(given, more, { popShow: true })
      await settled()
    },
    close: () => app.unmount(),
  }
}

const reply = (data: unknown) =>
  ({ statusCode: 200, header: {}, data: { code: 200, success: 0, data } }) as never

let picker: ReturnType<typeof host>
afterEach(() => {
  picker.close()
  // a sheet that still slides out would take the next test's taps
  document.body.replaceChildren()
})

const member = (userId: string, name: string) => ({ userId, userFormValueVo: { name } })
const sales = { id: 'sales', name: '销售部', userBranchVoList: [member('1', '林晓彤'), member('2', '陈默')] }

it('chooses the owner that a form proposes, and reports who it is', async () => {
  vi.spyOn(coreApi, 'getUserList').mockResolvedValue(reply([{ id: '1', name: '林晓彤' }]))
  vi.spyOn(coreApi, 'getBranchList').mockResolvedValue(reply([sales]))
  picker = host(SelectUserPop, 'onChooseUserPop', {
    popShow: false,
    selectedUser: { id: '2' },
    defaultValue: '',
  })
  picker.given.defaultValue = '1'
  await settled()
  expect(picker.heard.mock.calls).toEqual([['1', '林晓彤', 'all']])
})

it('fetches the departments before it narrows them to a limit', async () => {
  vi.spyOn(coreApi, 'getUserList').mockResolvedValue(reply([]))
  vi.spyOn(coreApi, 'getBranchList').mockResolvedValue(reply([sales]))
  picker = host(SelectUserPop, 'onChooseUserPop', { popShow: false, filterDataSource: { user: ['2'] } })
  await picker.open()
  await picker.tap('陈默')
  await picker.tap('确定')
  expect(picker.heard.mock.calls).toEqual([['2', '陈默', 'all']])
  expect(picker.given.popShow).toBe(false)
})

it.each([
  [SelectUserPop, { multiple: true, selectedUsers: ['1', '2'] }],
  [SelectAuthUserPop, { multiple: true, selectedUsers: ['1', '2'], dataRange: 'all' }],
])('lets nobody confirm away whom the form holds when the staff did not come', async (popup, props) => {
  const refusal = { statusCode: 200, header: {}, data: { code: 500, success: 1 } }
  vi.spyOn(coreApi, 'getUserList').mockResolvedValue(refusal as never)
  vi.spyOn(coreApi, 'getBranchList').mockResolvedValue(refusal as never)
  picker = host(popup, 'onChooseUserPop', { popShow: false, ...props })
  await picker.open()
  await picker.tap('确定')
  expect(picker.heard).not.toHaveBeenCalled()
  await picker.tap('重试')
  expect(coreApi.getBranchList).toHaveBeenCalledTimes(2)
})

it.each([
  [SelectDepartPop, {}],
  [SelectUserPop, { filterDataSource: { branch: ['sales'] } }],
])('says that there is nothing where a company has no departments', async (popup, props) => {
  vi.spyOn(coreApi, 'getUserList').mockResolvedValue(reply([{ id: '1', name: '林晓彤' }]))
  vi.spyOn(coreApi, 'getBranchList').mockResolvedValue(reply([]))
  picker = host(popup, 'onChooseUserPop', { popShow: false, ...props })
  await picker.open()
  const text = document.querySelector('[role=dialog]')!.textContent
  expect(text).toContain('暂无数据')
  expect(text).not.toContain('加载失败')
})

it('draws thousands of people by and by, also once all of them are chosen', async () => {
  const people = Array.from({ length: 2000 }, (_, index) => member(String(index), `同事${index}`))
  vi.spyOn(crmApi, 'getPermissioList').mockResolvedValue(reply([{ ...sales, userBranchVoList: people }]))
  picker = host(SelectAuthUserPop, 'onChooseUserPop', { popShow: false, multiple: true })
  const drawn = () => document.querySelectorAll('.staff-picker:not([style*=none]) .staff-row').length
  await picker.open()
  expect(drawn()).toBeLessThan(100)
  await picker.tap('全选')
  await picker.tap('已选择2000名员工')
  expect(drawn()).toBeLessThan(100)
  await picker.tap('全选')
  await picker.tap('删除')
  expect(drawn()).toBe(0)
})

it('offers the people of the scope that was asked for last', async () => {
  const answers: ((branches: unknown) => void)[] = []
  vi.spyOn(crmApi, 'getPermissioList').mockImplementation(
    () => new Promise(resolve => answers.push(branches => resolve(reply(branches)))),
  )
  picker = host(SelectAuthUserPop, 'onChooseUserPop', { popShow: false, multiple: true })
  await picker.open()
  picker.given.popShow = false
  await nextTick()
  await picker.open()
  answers[1]!([sales])
  answers[0]!([{ ...sales, userBranchVoList: [member('9', '外人')] }])
  await settled()
  await picker.tap('全选')
  await picker.tap('确定')
  expect(picker.heard.mock.calls[0]!.slice(0, 2)).toEqual([['1', '2'], '林晓彤、陈默'])
})

it('names the handlers that a flow already has, and reports a new one with its node', async () => {
  const users = [member('1', '林晓彤'), member('2', '陈默')].map(({ userId, userFormValueVo }) => ({
    ...userFormValueVo,
    id: userId,
  }))
  vi.spyOn(coreApi, 'getUserList').mockResolvedValue(reply(users))
  vi.spyOn(coreApi, 'getBranchList').mockResolvedValue(reply([sales]))
  picker = host(SetFlowTaskIn, 'onSetAssignNodeValue', {
    flowTaskIn: { check: '9', join: ['2', 'gone', '1'], file: ['sales'] },
  })
  picker.given.assignNodeList = [
    { taskKey: 'check', name: '初审', selectValue: 'ASSIGNEE' },
    { taskKey: 'join', name: '会签', taskName: '会签人', selectValue: 'USERS' },
    { taskKey: 'file', name: '归档', selectValue: 'DEPT' },
    { taskKey: 'end', name: '结束', selectValue: 'NONE' },
  ]
  await nextTick()
  const rows = [...document.querySelectorAll<HTMLElement>('.form-row')]
  const texts = () => rows.map(({ textContent }) => textContent)
  expect(texts()).toEqual(['初审*加载中...', '会签人*加载中...', '归档*加载中...', '结束*'])
  await settled()
  expect(texts()).toEqual(['初审*请选择处理用户', '会签人*陈默,林晓彤', '归档*销售部', '结束*'])
  rows[0]!.querySelector('button')!.click()
  await settled()
  await picker.tap('林晓彤')
  await picker.tap('确定')
  expect(picker.heard.mock.calls).toEqual([[{ key: 'check', id: '1' }]])
})

const product = (id: string, name: string, price?: string) => ({
  id,
  typeId: id[0],
  productDetailVoList: [
    { defineFormId: 'n', defineFormContent: name },
    ...(price ? [{ defineFormId: 'p', defineFormContent: price }] : []),
  ],
})
const products: Record<string, unknown[]> = {
  a: [product('a1', '相机', '250'), product('a2', '光源')],
  b: [product('b1', '皮带机', '9000')],
}

beforeEach(() => {
  const fields = [
    { id: 'n', systemField: 'name' },
    { id: 'p', systemField: 'price' },
  ]
  vi.spyOn(coreApi, 'getDefineFormList').mockResolvedValue({ success: 0, data: fields } as never)
  vi.spyOn(crmApi, 'getProductTypeList').mockResolvedValue(
    reply([
      { id: 'a', name: '视觉' },
      { id: 'b', name: '输送' },
    ]),
  )
  vi.spyOn(crmApi, 'getProduct').mockImplementation(async query =>
    reply(products[(query as { productTypeId: string }).productTypeId]),
  )
})

it('reports products of several types in the order in which they were chosen', async () => {
  picker = host(SelectProductPop, 'onChooseProductPop', { popShow: false, multiple: true })
  await picker.open()
  await picker.tap('光源')
  await picker.tap('输送')
  await picker.tap('皮带机')
  await picker.tap('视觉')
  await picker.tap('相机')
  await picker.tap('光源')
  await picker.tap('确定')
  expect(picker.heard.mock.calls[0]!.slice(0, 2)).toEqual([['b1', 'a1'], '皮带机、相机'])
})

it('opens on the type of what is chosen, with all of its products, whatever was searched for before', async () => {
  const rows = () =>
    [...document.querySelectorAll('.pick-sheet__row')].map(row => [
      row.textContent!.trim(),
      row.getAttribute('aria-checked'),
    ])
  const search = async (text: string) => {
    const box = [...document.querySelectorAll<HTMLInputElement>('[type=search]')].at(-1)!
    box.value = text
    box.dispatchEvent(new Event('input'))
    await settled()
    box.form!.dispatchEvent(new Event('submit'))
    await settled()
    return box
  }
  // stored records name the type, and may lack its id
  const selectedProducts = [{ id: 'b1', productName: '皮带机', typeName: '输送' }]
  picker = host(SelectProductPop, 'onChooseProductPop', { popShow: false, multiple: true, selectedProducts })
  await picker.open()
  expect(rows()).toEqual([['皮带机', 'true']])

  const box = await search('相机')
  expect(rows()).toEqual([])
  await picker.tap('视觉')
  expect([box.value, rows()]).toEqual([
    '',
    [
      ['相机', 'false'],
      ['光源', 'false'],
    ],
  ])
})

it('reports the product whose dot is on, whatever was tapped for another line', async () => {
  picker = host(SelectProductPop, 'onChooseProductPop', { popShow: false })
  await picker.open()
  await picker.tap('光源')
  await picker.tap('确定')
  await picker.open({ selectedProduct: { id: 'a1' } })
  await picker.tap('确定')
  // it stands under another type than the one that opens: nothing is changed
  await picker.open({ selectedProduct: { id: 'b1' } })
  await picker.tap('确定')
  expect(picker.heard.mock.calls.map(([{ name, price }]) => [name, price])).toEqual([
    ['光源', 0],
    ['相机', 0.25],
  ])
})
