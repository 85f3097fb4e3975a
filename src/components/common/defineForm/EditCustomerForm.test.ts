import { createApp, nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import * as upload from '@/common/upload'
import { useDefinedForm, type DefinedForm } from '@/mixins/forms/definedForm'
import { phone } from '@/shell/phone'
import EditCustomerForm from './EditCustomerForm.vue'
import './widgets/UploadWidget.vue'

const text = (id: string) => ({ id, identification: id, name: id, formType: 'text', systemField: id })

/** While `a` holds "1". */
const shows = (field: string) => ({
  isEnable: 1,
  formConfigVo: {
    jsonDataList: [
      {
        condition: [{ field: 'a', formType: 'text', symbol: 'EQ', defineFormContent: ['1'] }],
        operation: [{ childOperation: [{ operationType: 'show', field }] }],
      },
    ],
  },
})

const draw = (form: DefinedForm) => createApp(EditCustomerForm, { form })

it('draws nothing but the row that is typed into, and those that its rules change', async () => {
  const form = useDefinedForm()
  form.fill({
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
    formSetVo: { id: '1', dataJson: JSON.stringify({ formLayoutRuleVoList: [shows('b')] }) },
  })
  const drawn = new Set<string | undefined>()
  const page = document.createElement('div')
  draw(form)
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

it('selects what comes into the field in hand, and leaves alone whoever goes on writing there', async () => {
  const form = useDefinedForm()
  form.fill({ defineFormList: [text('a')], formStyle: { content: [{ identification: 'a' }] } })
  const page = document.body.appendChild(document.createElement('div'))
  draw(form).mount(page)
  const input = page.querySelector('input')!
  const after = async (value: string) => {
    form.setFieldValue('a', value)
    await nextTick()
    await nextTick()
    return [input.value, input.selectionStart, input.selectionEnd]
  }
  input.focus()
  expect(await after('356')).toEqual(['356', 0, 3])
  input.setSelectionRange(1, 1)
  expect(await after('356')).toEqual(['356', 1, 1])
  input.dispatchEvent(new Event('compositionstart'))
  input.value = 'yi'
  input.setSelectionRange(2, 2)
  expect(await after('400')).toEqual(['yi', 2, 2])
  page.remove()
})

it('lets a file that is on its way arrive while the group around its row is hidden', async () => {
  let arrive = (_answer: string) => {}
  vi.spyOn(upload, 'sendFileOf').mockReturnValue(new Promise(resolve => (arrive = resolve)))
  vi.spyOn(phone, 'chooseFiles').mockResolvedValue([new File(['x'], 'plan.pdf')])
  const form = useDefinedForm()
  form.fill({
    defineFormList: [
      text('a'),
      { ...text('group'), formType: 'group' },
      { ...text('b'), formType: 'upload' },
    ],
    formStyle: {
      content: [
        { identification: 'a' },
        { identification: 'group', id: 'group', children: [{ identification: 'b' }] },
      ],
    },
    formSetVo: { id: '1', dataJson: JSON.stringify({ formLayoutRuleVoList: [shows('group')] }) },
  })
  const [a, , b] = form.entries.value
  a!.defineFormContent = '1'
  const page = document.createElement('div')
  draw(form).mount(page)
  const button = await vi.waitUntil(() => page.querySelector<HTMLElement>('.file-upload__button'))
  button.click()
  await vi.waitUntil(() => page.textContent!.includes('plan.pdf'))

  a!.defineFormContent = '0'
  await nextTick()
  arrive(JSON.stringify({ code: 200, data: '7' }))
  await vi.waitUntil(() => b!.defineFormContent)
  expect(form.toSend()[2]!.defineFormContent).toBe('[]')
  a!.defineFormContent = '1'
  await nextTick()
  expect(page.textContent).toContain('plan.pdf')
  expect(form.toSend()[2]!.defineFormContent).toContain('"id":"7"')
})
