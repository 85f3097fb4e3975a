import { createApp, h } from 'vue'
import { beforeEach, expect, it, onTestFinished, vi, type MockInstance } from 'vitest'
import { systemApi } from '@/api/system'
import type { DefineFormVo } from '@/util/defineForm/model'
import { useUnfinished } from '@/mixins/server/unfinished'
import { useDefinedForm, type DefinedForm } from './definedForm'
import { formulaChain, useFormulas } from './formulas'

const field = (name: string, formType = 'number', formula = ''): DefineFormVo => ({
  id: name,
  identification: name,
  name,
  formType,
  systemField: name,
  attributes: formula ? { isFormula: 1, formula, isMust: 1 } : {},
})
/** Of `price` and `count`, in thousandths. */
const total = field('total', 'amount', '${form_price} * ${form_count}')
const taxed = field('taxed', 'formula', '${form_total} * 1.13 + ${form_taxed}')
const freight = [field('weight'), field('freight', 'formula', '${form_weight} * 2')]
const fields = [taxed, field('price', 'amount'), field('count'), total, ...freight]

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

type Question = Parameters<typeof systemApi.batchCalculate>[0] & {
  masterDataMap: Record<string, number>
  formCalculateField: { quotation: { field: string }[] }
}

let form: DefinedForm
let recalculate: () => Promise<void>
let batch: MockInstance<typeof systemApi.batchCalculate>
let save: ReturnType<typeof useUnfinished>
/** Each calculation waits for its turn here. It is answered as it should be, or else as told; `null` loses it. */
let questions: ((reply?: object | null) => void)[]
/** Comes on top of each price, in thousandths. */
let surcharge = 0
const settled = () => new Promise(resolve => setTimeout(resolve))

/** Answers all that is asked until nothing is. */
async function answerAll(): Promise<number> {
  let count = 0
  for (await settled(); questions.length && count < 50; await settled(), count++) questions.shift()!()
  return count
}

const rulesOf = (...rules: object[]): string =>
  JSON.stringify({
    formLayoutRuleVoList: rules.map(jsonData => ({
      isEnable: 1,
      formConfigVo: { jsonDataList: [jsonData] },
    })),
  })

async function open(rules: object[] = [], detailList?: object[]): Promise<void> {
  questions = []
  surcharge = 0
  batch = vi
    .spyOn(systemApi, 'batchCalculate')
    .mockReset()
    .mockImplementation(body => {
      const { masterDataMap: values, formCalculateField } = body as Question
      const asked = formCalculateField.quotation.map(({ field }) => field)
      const total = asked.includes('total')
        ? (Number(values.price) + surcharge) * Number(values.count)
        : Number(values.total)
      const all: Record<string, unknown> = {
        total,
        taxed: Math.round(total * 0.113) / 100,
        freight: Number(values.weight) * 2,
      }
      const quotation = Object.fromEntries(asked.map(field => [field, all[field]]))
      return new Promise((resolve, reject) =>
        questions.push((reply = { success: 0, data: { quotation } }) =>
          reply ? resolve(reply) : reject(new Error('offline')),
        ),
      )
    })
  form = useDefinedForm()
  form.fill({
    defineFormList: fields,
    formStyle: { content: fields.map(({ identification = '' }) => ({ identification })) },
    formSetVo: { id: '1', dataJson: rulesOf(...rules) },
    detailList,
  })
  const drawn = { setup: () => void (recalculate = useFormulas(form, () => 'quotation')), render: () => null }
  createApp({ setup: () => void (save = useUnfinished()), render: () => h(drawn) }).mount(
    document.createElement('div'),
  )
}
beforeEach(() => open())

const enter = (name: string, value: string) => {
  form.setValue(form.findBySystemField(name)!, value)
  void recalculate()
}
const figures = () => ['total', 'taxed'].map(form.valueOf)

/** Shows a field while another one compares so. */
const showWhile = (shown: string, field: string, symbol: string, value: string) => ({
  condition: [{ field, formType: 'amount', symbol, defineFormContent: [value] }],
  operation: [{ childOperation: [{ operationType: 'show', field: shown }] }],
})

it('works out one thing after the other, each from what stands there then', async () => {
  enter('price', '100')
  enter('count', '8')
  expect(questions).toHaveLength(1)
  void recalculate()
  // what is on its way is not missing
  expect(form.complaint()).toBe('')
  await answerAll()
  expect(figures()).toEqual(['800', 904])
  expect(batch.mock.calls.map(([body]) => (body as Question).masterDataMap.count)).toEqual(['', '8'])
})

it('leaves what was typed over a figure until something that it reads changes later', async () => {
  enter('price', '100')
  enter('count', '8')
  enter('total', '12.5')
  await answerAll()
  expect(form.valueOf('total')).toBe('12.5')
  enter('count', '9')
  await answerAll()
  expect(figures()).toEqual(['900', 1017])
})

it('works out nothing when a stored record is opened, and what is shown without being asked', async () => {
  const stored = { price: 100000, count: 2, total: 5, taxed: '7' }
  await open(
    [showWhile('total', 'count', 'GT', '5')],
    Object.entries(stored).map(([defineFormId, defineFormContent]) => ({ defineFormId, defineFormContent })),
  )
  await recalculate()
  expect(batch).not.toHaveBeenCalled()
  enter('price', '200')
  await answerAll()
  expect(batch).not.toHaveBeenCalled()
  enter('count', '8')
  await answerAll()
  expect(figures()).toEqual(['1600', 1808])
})

it('comes to rest where a figure hides what it is made of', async () => {
  await open([showWhile('price', 'total', 'LT', '500')])
  // without one its figure compares with nothing
  surcharge = 1000
  enter('count', '8')
  await answerAll()
  enter('price', '100')
  expect(await answerAll()).toBeLessThan(6)
})

it('follows a field each time that a figure shows or hides it', async () => {
  await open([showWhile('weight', 'total', 'GT', '500')])
  enter('price', '100')
  enter('weight', '5')
  const freight = []
  for (const count of ['8', '1', '8']) {
    enter('count', count)
    await answerAll()
    freight.push(form.valueOf('freight'))
  }
  expect(freight).toEqual([10, 0, 10])
})

it('leaves nothing made of a figure that was hidden while it was on its way', async () => {
  await open(
    [showWhile('total', 'count', 'LT', '9')],
    [
      { defineFormId: 'price', defineFormContent: 100000 },
      { defineFormId: 'count', defineFormContent: 8 },
    ],
  )
  enter('price', '200')
  enter('count', '9')
  await answerAll()
  expect(figures()).toEqual(['1600', 0])
})

it('works out anew what is made of a field that rules have hidden which came late', async () => {
  enter('price', '100')
  enter('count', '8')
  await answerAll()
  const rules = { id: '2', dataJson: rulesOf(showWhile('total', 'count', 'GT', '9')) }
  vi.spyOn(systemApi, 'getFormSetFindNew').mockResolvedValue({ success: 0, data: rules })
  form.settings.value = null
  await form.askSettings('quotation')
  void recalculate()
  await answerAll()
  expect(figures()).toEqual(['800', 0])
})

it('takes a refusal for an answer', async () => {
  enter('price', '100')
  questions.shift()!({ success: 1, code: 500, msg: '公式有误' })
  await settled()
  save.begin()
  expect(save.wait()).toBeUndefined()
  expect(save.complaint()).toBe('')
})

it.each([
  ['the connection', null],
  ['a gateway', { code: 502, msg: 'Bad Gateway' }],
])(
  'asks once more for what %s lost before anything is sent, and nobody for it meanwhile',
  async (_, reply) => {
    enter('price', '100')
    enter('count', '8')
    questions.shift()!(reply)
    await settled()
    questions.shift()!(reply)
    await settled()
    expect(figures()).toEqual(['', ''])
    save.begin()
    expect(form.complaint()).toBe('')
    const coming = save.wait()
    expect(questions).toHaveLength(1)
    await answerAll()
    await coming
    expect(figures()).toEqual(['800', 904])
  },
)

it('gives up what gets no answer, with those waiting behind it, and stops one save for it', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const trySaving = async () => {
    save.begin()
    expect(save.complaint()).toBe('')
    const coming = save.wait()
    await vi.advanceTimersByTimeAsync(20_000)
    await coming
    return save.complaint()
  }
  enter('price', '100')
  enter('count', '8')
  expect(await trySaving()).toBe('[taxed]未能计算，请确认后再提交')
  expect(questions).toHaveLength(2)
  questions.splice(0).forEach(answerLate => answerLate())
  await vi.advanceTimersByTimeAsync(0)
  expect(figures()).toEqual(['', ''])
  expect(await trySaving()).toBe('')
  // another change is another matter
  enter('count', '9')
  expect(await trySaving()).toBe('[taxed]未能计算，请确认后再提交')
})
