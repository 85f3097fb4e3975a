/*
 * Takes one customer's forecast through a refused amount, a save and a reopening for editing, and
 * looks up or changes the stored record through the server in between.
 */
import { expect, it } from 'vitest'
import { visit } from './app'
import { MANAGER, onForm } from './form'

it('forecasts what a customer brings in, and mends it', async () => {
  const app = await visit(MANAGER)
  const on = onForm(app)
  const FORM = '/crm/pages/newTurnover/newTurnover'
  const [customer] = await on.records<{ id: string; name: string }>('/crm/customer/page')
  const opener = new URLSearchParams({ customerId: customer!.id, customerName: customer!.name })

  await app.open(`${FORM}?${opener}`)
  await on.field('预测月份').tap()
  await on.sheet().getByText('确定').tap()
  await on.input('预测金额').fill('-5')
  await on.field('权重').tap()
  await on.sheet().getByText('60%').tap()
  await on.button('确认提交').tap()
  await app.says('请输入正确金额')
  await on.input('预测金额').fill('1200.5')
  await on.button('确认提交').tap()
  await app.says('提交成功')
  const [forecast] = await on.ask<{ id: string }[]>(
    'get',
    `/crm/customer/customerTurnoverList?customerId=${customer!.id}`,
  )
  // Amounts are stored a thousandfold: 1200.5 becomes 1,200,500, and the reopened form has to
  // divide it again.
  expect(forecast).toMatchObject({ money: 1_200_500, weight: '60', arrivalMoney: 0, thirdMoney: 0 })

  // A stored weight of 0 counts as none chosen, so the form must ask for one.
  await on.ask('put', '/crm/customerTurnover', { id: forecast!.id, weight: 0 })
  await app.open(`${FORM}?id=${forecast!.id}&${opener}`)
  await expect.poll(() => on.input('预测金额').inputValue()).toBe('1200.5')
  await on.button('确认提交').tap()
  await app.says('请选择权重')
  expect(app.problems).toEqual([])
})
