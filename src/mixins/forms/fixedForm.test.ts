/*
 * Checks that a fixed form reads and writes the screen's own record through its entries, and that
 * its field definitions decide what is asked for and which callbacks run. `draw` builds a fresh
 * form per test.
 */
import { shallowReactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { pickOf, useFixedForm, type Row } from './fixedForm'

function draw() {
  const values = shallowReactive({
    customer: undefined as Row | undefined,
    money: '',
    isMake: '1',
    reason: '',
  })
  const chosen = vi.fn()
  const changed = vi.fn()
  const form = useFixedForm(values, [
    {
      key: 'customer',
      label: '所属客户',
      kind: 'row',
      required: true,
      missing: '请选择客户',
      chosen,
      changed,
    },
    {
      key: 'money',
      label: '金额',
      kind: 'amount',
      required: true,
      // Written as a negation so that text fails too: "12元" becomes NaN, which is not above 0.
      check: money => !(Number(money) > 0) && '请输入正确金额',
    },
    { key: 'isMake', label: '是否成交', kind: 'radio', options: { 1: '是', 0: '否' } },
    {
      key: 'reason',
      label: '原因',
      // Both are functions over the reactive record, so a change of `isMake` takes effect at the
      // next `complaint`.
      required: () => values.isMake === '0',
      shown: () => values.isMake === '0',
    },
  ])
  const fields = Object.fromEntries(form.entries.value.map(entry => [entry.defineFormId, entry]))
  return { values, form, fields, chosen, changed }
}

it('tells the first fault, marks all, and asks only for what is shown', () => {
  const { values, form, fields } = draw()
  expect(form.complaint()).toBe('请选择客户')
  // The message names only the first fault, but the empty amount is marked as well. `isMake` is
  // optional, and the reason is hidden.
  expect(Object.values(fields).map(({ marked }) => marked)).toEqual([true, true, false, false])
  values.customer = pickOf('1', '青屿')
  expect(form.complaint()).toBe('[金额]不能为空')
  for (const wrong of ['0', '-5', '12元']) {
    values.money = wrong
    expect(form.complaint()).toBe('请输入正确金额')
  }
  values.money = '12.5'
  expect(form.complaint()).toBe('')
  values.isMake = '0'
  expect(form.complaint()).toBe('[原因]不能为空')
})

it('hands on what the user chooses, not what the screen fills in', () => {
  const { values, form, fields, chosen, changed } = draw()
  // Written straight to the record, this passes by `setValue`, so no callback runs.
  values.customer = { id: '1', name: '青屿' }
  expect(fields.customer!.defineFormContent).toBe(values.customer)
  expect(chosen).not.toHaveBeenCalled()
  form.setValue(fields.customer!, { id: '2', name: '禾舟' })
  expect(values.customer).toEqual({ id: '2', name: '禾舟' })
  expect(chosen).toHaveBeenCalledWith(values.customer)
  // chosen once more, it is no other one
  form.setValue(fields.customer!, { id: '2', name: '禾舟', remark: '杭州' })
  expect(values.customer).toEqual({ id: '2', name: '禾舟', remark: '杭州' })
  // Rows are compared by id: the second "2" brings a new remark and calls `chosen` again, but not
  // `changed`.
  expect([chosen, changed].map(({ mock }) => mock.calls.length)).toEqual([2, 1])
})
