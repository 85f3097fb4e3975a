import { expect, it, vi } from 'vitest'
import { systemApi } from '@/api/system'
import type { Envelope } from '@/common/reply'
import type { DefineFormVo } from '@/util/defineForm/model'
import { useDefinedForm } from './definedForm'
import { formulaChain, useFormulas } from './formulas'

const field = (name: string, formType = 'number', formula = ''): DefineFormVo => ({
  id: name,
  identification: name,
  name,
  formType,
  systemField: name,
  attributes: formula ? { isFormula: 1, formula } : {},
})
const total = field('total', 'amount', '${form_price} * ${form_count}')
const taxed = field('taxed', 'formula', '${form_total} * 1.13 + ${form_taxed}')
const fields = [taxed, field('price', 'amount'), field('count'), total]

it.each([
  ['price', ['total', 'taxed']],
  ['total', ['taxed']],
  ['taxed', []],
])('a change of %s asks for %j', (name, chain) => {
  expect(
    formulaChain(
      fields,
      fields.find(({ id }) => id === name)!,
    ),
  ).toEqual(chain)
})

it('keeps newer figures, and what was typed meanwhile, when an older answer comes late', async () => {
  const form = useDefinedForm()
  await form.fill({ defineFormList: fields })
  form.setFieldValue('price', '2')
  const answers: ((reply: Envelope) => void)[] = []
  const batch = vi
    .spyOn(systemApi, 'batchCalculate')
    .mockImplementation(() => new Promise<Envelope>(resolve => answers.push(resolve)) as never)
  const recalculate = useFormulas(form, () => 'quotation')

  const older = recalculate(fields[1]!)
  const newer = recalculate(fields[1]!)
  expect(batch.mock.calls[0]![0]).toMatchObject({
    editField: 'price',
    formCalculateField: {
      quotation: [
        { field: 'total', order: 0 },
        { field: 'taxed', order: 0 },
      ],
    },
    masterDataMap: { price: 2000, count: '' },
  })
  answers[1]!({ success: 0, data: { quotation: { total: 9000 } } })
  await newer
  answers[0]!({ success: 0, data: { quotation: { total: 1000, taxed: '1.13' } } })
  await older
  expect([form.valueOf('total'), form.valueOf('taxed')]).toEqual(['9', '1.13'])

  const late = recalculate(fields[1]!)
  form.setValue(form.findBySystemField('total')!, '12.5')
  answers[2]!({ success: 0, data: { quotation: { total: 1000, taxed: '2' } } })
  await late
  expect([form.valueOf('total'), form.valueOf('taxed')]).toEqual(['12.5', '2'])
})
