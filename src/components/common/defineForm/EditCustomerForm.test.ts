import { createApp, nextTick } from 'vue'
import { expect, it } from 'vitest'
import { useDefinedForm } from '@/mixins/forms/definedForm'
import EditCustomerForm from './EditCustomerForm.vue'

const text = (id: string) => ({ id, identification: id, name: id, formType: 'text', systemField: id })

/** Shows `b` while `a` holds "1". */
const rule = {
  isEnable: 1,
  formConfigVo: {
    jsonDataList: [
      {
        condition: [{ field: 'a', formType: 'text', symbol: 'EQ', defineFormContent: ['1'] }],
        operation: [{ childOperation: [{ operationType: 'show', field: 'b' }] }],
      },
    ],
  },
}

it('draws nothing but the row that is typed into, and those that its rules change', async () => {
  const form = useDefinedForm()
  await form.fill({
    defineFormList: ['a', 'b', 'c', 'd'].map(text).concat({ ...text('group'), formType: 'group' }),
    formStyle: {
      content: [
        { identification: 'a' },
        { identification: 'b' },
        {
          identification: 'group',
          id: 'group',
          children: [{ identification: 'c' }, { identification: 'd' }],
        },
      ],
    },
    formSetVo: { id: '1', dataJson: JSON.stringify({ formLayoutRuleVoList: [rule] }) },
  })
  const drawn = new Set<string | undefined>()
  const page = document.createElement('div')
  createApp(EditCustomerForm, { form })
    .mixin({
      updated() {
        drawn.add(this.$props.entry?.defineFormId ?? this.$options.__name)
      },
    })
    .mount(page)

  const type = async (row: string, value: string) => {
    const input = page.querySelector<HTMLInputElement>(`#form_item_${row} input`)!
    input.value = value
    input.dispatchEvent(new Event('input'))
    await nextTick()
    const all = [...drawn]
    drawn.clear()
    return all
  }
  expect(await type('c', 'x')).toEqual(['c'])
  expect(form.valueOf('c')).toBe('x')
  expect(page.querySelector('#form_item_b')).toBeNull()
  expect(await type('a', '1')).toEqual(expect.arrayContaining(['a', 'b']))
  expect(page.querySelector('#form_item_b')).not.toBeNull()
})
