import { expect, it, vi } from 'vitest'
import { systemApi } from '@/api/system'
import { useDefinedForm } from './definedForm'
import { useMapping } from './mapping'

vi.mock('@/api/crm', () => {
  const customerDetailVoList = [{ systemField: 'phone', defineFormContent: '0571-88001234' }]
  return { crmApi: { getCustomerDetail: async () => ({ data: { data: { customerDetailVoList } } }) } }
})

const field = (systemField: string) => ({
  id: systemField,
  identification: systemField,
  name: systemField,
  formType: 'text',
  systemField,
})

it('fills in late what the customer gives, but not over what was filled in meanwhile', async () => {
  const dataJsonArray = ['phone', 'money'].map(name => ({ systemField: name, toSystemField: name }))
  vi.spyOn(systemApi, 'getObjectMappingForm').mockResolvedValue({
    data: [{ toObjectType: 'contract', dataJsonArray }],
  } as never)
  const form = useDefinedForm()
  await form.fill({ defineFormList: ['phone', 'money', 'note'].map(field) })
  form.setFieldValue('note', 'of another customer')

  const mapped = useMapping(form, 'contract')('customer', '1')
  form.setFieldValue('money', '335000')
  await mapped
  expect(form.entries.value.map(entry => entry.defineFormContent)).toEqual(['0571-88001234', '335000', ''])
})
