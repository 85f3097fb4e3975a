/*
 * Checks how a new form takes its values from a stored customer, with fixed replies in place of
 * the server's. A test first declares which fields are mapped, since `fill` asks for that, then
 * builds a form, calls `fill` with a customer's id and compares the values in the order of the
 * form's fields.
 */
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import { systemApi } from '@/api/system'
import { useDefinedForm, type DefinedForm } from './definedForm'
import { useMapping } from './mapping'

// Vitest lifts this call above the imports, so the factory builds its data inside itself. It
// offers customers alone: `fill` with another source type would find no request to call.
vi.mock('@/api/crm', () => {
  const valuesOf = (values: Record<string, string>) =>
    Object.entries(values).map(([systemField, defineFormContent]) => ({ systemField, defineFormContent }))
  const customers: Record<string, object[]> = {
    1: valuesOf({ phone: '0571-88001234', payment: '预付', address: '江陵路' }),
    2: valuesOf({ phone: '0574-88005678', address: '中山路', money: '100' }),
    3: [
      { systemField: 'phone', formType: 'phone', defineFormContent: '138****8000' },
      { systemField: 'size', formType: 'text', defineFormContent: '300*500' },
    ],
  }
  const getCustomerDetail = ({ id }: { id: string }) => ({
    statusCode: 200,
    data: { code: 200, data: { customerDetailVoList: customers[id] } },
  })
  return { crmApi: { getCustomerDetail } }
})

const field = (systemField: string, defaultValue = '') => ({
  id: systemField,
  identification: systemField,
  name: systemField,
  formType: 'text',
  systemField,
  attributes: { defaultValue },
})

const mapped = (...names: string[]) => {
  const dataJsonArray = names.map(name => ({ systemField: name, toSystemField: name }))
  // `toObjectType` must equal the type that `mappingOf` passes on, or no mapping is found and
  // nothing is filled.
  vi.spyOn(systemApi, 'getObjectMappingForm').mockResolvedValue({
    code: 200,
    data: [{ toObjectType: 'contract', dataJsonArray }],
  } as never)
}

function mappingOf(form: DefinedForm): ReturnType<typeof useMapping> {
  let mapping!: ReturnType<typeof useMapping>
  // Mounting runs `setup` at once, so `mapping` is set before it is returned, and `useMapping`
  // runs inside a component.
  const screen = { setup: () => void (mapping = useMapping(form, 'contract')), render: () => null }
  createApp(screen).mount(document.createElement('div'))
  return mapping
}

it('fills the mapped fields alone, and over nothing that was entered or has come meanwhile', async () => {
  mapped('phone', 'payment', 'address', 'money')
  const form = useDefinedForm()
  const payment = field('payment', '月结')
  const unmapped = [field('odds', '30'), field('total')]
  form.fill({
    defineFormList: [field('phone'), payment, field('address'), field('money'), ...unmapped],
  })
  form.setFieldValue('total', '9')
  const values = () => form.entries.value.map(entry => entry.defineFormContent)

  const { fill } = mappingOf(form)
  await fill('customer', '1')
  expect(values()).toEqual(['0571-88001234', '预付', '江陵路', '', '30', '9'])

  // This counts as entered by the user, which is why 中山路 of customer 2 does not replace it.
  form.setValue(form.findBySystemField('address')!, '文渊北路')
  const before = form.figures.fillings.value
  // Not awaited yet: `fill` has already noted `money` as empty, so the 335000 set next differs
  // from that note and outlasts the 100 of customer 2.
  const late = fill('customer', '2')
  form.setFieldValue('money', '335000')
  await late
  // Customer 2 has no `payment`, so 预付 gives way to the field's default, 月结.
  expect(values()).toEqual(['0574-88005678', '月结', '文渊北路', '335000', '30', '9'])
  // figures that depend on them are worked out anew
  expect(form.figures.fillings.value).toBe(before + 2)
})

it.each([
  ['the number behind them', { code: 200, data: '13800138000' }, '13800138000'],
  ['nothing where it is refused', { code: 500, success: 1 }, ''],
  ['nothing where it stays masked', { code: 200, data: '138****8000' }, ''],
])('puts in place of the stars of a phone number %s', async (_, reply, number) => {
  mapped('phone', 'size')
  const ask = vi.spyOn(coreApi, 'getPhoneByMasked').mockResolvedValue(reply)
  const form = useDefinedForm()
  form.fill({ defineFormList: [field('phone'), field('size')] })
  await mappingOf(form).fill('customer', '3')
  expect(form.entries.value.map(entry => entry.defineFormContent)).toEqual([number, '300*500'])
  // One call only: `size` holds a star too, but 300*500 is a text and is copied as it stands.
  expect(ask.mock.calls).toEqual([
    [{ phone: '138****8000', objectId: '3', objectType: 'customer', systemField: 'phone', channel: '' }],
  ])
})

it('fills in nothing where the server refuses to tell what fills what, and asks again for the next source', async () => {
  const ask = vi.spyOn(systemApi, 'getObjectMappingForm').mockResolvedValue({ code: 500, success: 1 })
  const form = useDefinedForm()
  form.fill({ defineFormList: [field('phone', '110')] })
  const { fill } = mappingOf(form)
  await fill('customer', '1')
  expect(form.entries.value[0]!.defineFormContent).toBe('110')
  // The refused answer is not kept, so the same source type is asked for a second time.
  await fill('customer', '2')
  expect(ask).toHaveBeenCalledTimes(2)
})
