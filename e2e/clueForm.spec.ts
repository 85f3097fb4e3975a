/*
 * Creates clues through their form and compares what the form sends with what the server lists
 * afterwards. A clue of one's own goes to one address, a clue for a pool to another, and both
 * share the steps that fill in the required fields. The form refuses to submit until the flow or
 * the pool is chosen.
 */
import { beforeEach, expect, it } from 'vitest'
import { visit, type Visit } from './app'
import { MANAGER, onForm, type OnForm } from './form'

const FORM = '/crm/pages/createCustomer/createClue'

interface Clue {
  id: string
  name: string
  userName: string
  poolName?: string
  isAssign: number
  corpFriendsName?: string
}

let app: Visit
let on: OnForm
beforeEach(async () => {
  app = await visit(MANAGER)
  on = onForm(app)
  // Vitest runs a returned function after the test, so complaints of the page fail it even when
  // its own checks passed.
  return () => expect(app.problems).toEqual([])
})

/**
 * Relies on the list having the newest record first.
 */
const newest = async () => (await on.records<Clue>('/crm/clue/page'))[0]

async function fillIn(name: string) {
  await on.field('销售流程').tap()
  await on.sheet().getByText('线索培育流程').tap()
  await on.input('线索名称').fill(name)
  await on.input('手机').fill('13666660002')
}

it('is its author’s own, and stays so when it is mended', async () => {
  await app.open(FORM)
  await expect.poll(() => on.field('负责人').textContent()).toBe('林晓彤')
  await on.button('提交').tap()
  await app.says('请选择销售流程')
  await fillIn('展会名片 沈一诺')
  await on.button('提交').dblclick()
  await app.says('提交成功')
  // One request in spite of the double tap.
  expect(await on.sent('POST', '/crm/clue')).toHaveLength(1)
  const clue = (await newest())!
  expect(clue).toMatchObject({ name: '展会名片 沈一诺', userName: '林晓彤' })

  await app.open(`${FORM}?id=${clue.id}`)
  await expect.poll(() => on.input('线索名称').inputValue()).toBe('展会名片 沈一诺')
  expect(await on.field('负责人').isDisabled()).toBe(true)
  await on.input('需求描述').fill('想看视觉检测')
  await on.button('提交').tap()
  await app.says('提交成功')
  // The same id shows that the clue was changed and no second one created.
  expect(await newest()).toMatchObject({ id: clue.id, userName: '林晓彤' })
})

it('waits in a pool when it is created there', async () => {
  await app.open(`${FORM}?pageType=cluePool`)
  await on.input('线索名称').waitFor()
  await on.button('提交').tap()
  await app.says('请选择公海')
  await on.field('公海').tap()
  await on.sheet().getByText('展会线索池').tap()
  await fillIn('扫码留资')
  await on.button('提交').tap()
  await app.says('提交成功')
  const [sent] = await on.sent('POST', '/crm/clue/saveUnAllot')
  // No owner is sent, but the id of a pool in digits.
  expect(sent).toMatchObject({ userId: '', poolId: expect.stringMatching(/^\d+$/) })
})
