/*
 * Mounts the form on small hand-made layouts and rules, then works it from both sides: through
 * events on the page and through reads and writes on the form object. The tests cover which rows
 * are redrawn, how an input takes values from outside, and an upload that outlasts its hidden row.
 * The last two draw the kinds of field that have a widget through `drawKinds`, to check locking
 * and faults.
 */
import { createPinia } from 'pinia'
import { createApp, nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import * as upload from '@/common/upload'
import { useDefinedForm, type DefinedForm } from '@/mixins/forms/definedForm'
import { phone } from '@/shell/phone'
import { screenKey } from '@/shell/screen'
import { fieldKinds } from '@/util/defineForm/fieldKinds'
import EditCustomerForm from './EditCustomerForm.vue'
import { widgetOf } from './widgets'
import './widgets/UploadWidget.vue'

/**
 * One string serves as id, identification and name, so the same short key finds a row, an entry or
 * the target of a rule.
 */
const text = (id: string) => ({ id, identification: id, name: id, formType: 'text', systemField: id })

/** While `a` holds "1". */
const rule = (operationType: string, field: string) => ({
  isEnable: 1,
  formConfigVo: {
    jsonDataList: [
      {
        condition: [{ field: 'a', formType: 'text', symbol: 'EQ', defineFormContent: ['1'] }],
        operation: [{ childOperation: [{ operationType, field }] }],
      },
    ],
  },
})

/**
 * Not mounted yet, so that a test can still add a mixin, plugins or provided values.
 */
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
    formSetVo: { id: '1', dataJson: JSON.stringify({ formLayoutRuleVoList: [rule('show', 'b')] }) },
  })
  const drawn = new Set<string | undefined>()
  const page = document.createElement('div')
  draw(form)
    .mixin({
      updated() {
        // A component with an entry is noted by its field's id, others by their own name, so a
        // redraw of the whole form would show up too.
        drawn.add(this.$props.entry?.defineFormId ?? this.$options.__name)
      },
    })
    .mount(page)

  const type = async (row: string, value: string) => {
    const input = page.querySelector<HTMLInputElement>(`#form_item_${row} input`)!
    input.value = value
    // Setting the value from code fires no event, so the input event has to be sent by hand.
    input.dispatchEvent(new Event('input'))
    await nextTick()
    // Copied before the set is cleared, so that each call tells only of its own redraws.
    const all = [...drawn]
    drawn.clear()
    return all
  }
  // An exact match: neither the group around the row nor the form itself may update.
  expect(await type('c', 'x')).toEqual(['c'])
  expect(form.valueOf('c')).toBe('x')
  expect(page.querySelector('#form_item_b')).toBeNull()
  // Other components may update as well here, since row b has to be put into the page.
  expect(await type('a', '1')).toEqual(expect.arrayContaining(['a', 'b']))
  expect(page.querySelector('#form_item_b')).not.toBeNull()
})

it('selects what comes into the field in hand, and leaves alone whoever goes on writing there', async () => {
  const form = useDefinedForm()
  form.fill({ defineFormList: [text('a')], formStyle: { content: [{ identification: 'a' }] } })
  // An element takes the focus only while it is attached to the document.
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
  // All three characters are selected, 0 to 3, so that the next key replaces them.
  expect(await after('356')).toEqual(['356', 0, 3])
  input.setSelectionRange(1, 1)
  // The same value again is no change, so the cursor stays at 1.
  expect(await after('356')).toEqual(['356', 1, 1])
  input.dispatchEvent(new Event('compositionstart'))
  input.value = 'yi'
  input.setSelectionRange(2, 2)
  // During a composition the input keeps its own text, although the form already holds 400.
  expect(await after('400')).toEqual(['yi', 2, 2])
  page.remove()
})

it('lets a file that is on its way arrive while the group around its row is hidden', async () => {
  // The promise runs its executor at once, so this stand-by function is replaced by the real
  // resolver as soon as the mock is set up.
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
    formSetVo: { id: '1', dataJson: JSON.stringify({ formLayoutRuleVoList: [rule('show', 'group')] }) },
  })
  // Entries follow the order of the field list, so the upload field is third, here and in
  // `toSend()` below.
  const [a, , b] = form.entries.value
  // The group has to show at first, or there would be no upload button to click.
  a!.defineFormContent = '1'
  const page = document.createElement('div')
  draw(form).mount(page)
  const button = await vi.waitUntil(() => page.querySelector<HTMLElement>('.file-upload__button'))
  button.click()
  // The name already stands there while the upload is still pending.
  await vi.waitUntil(() => page.textContent!.includes('plan.pdf'))

  a!.defineFormContent = '0'
  await nextTick()
  arrive(JSON.stringify({ code: 200, data: '7' }))
  await vi.waitUntil(() => b!.defineFormContent)
  // While hidden, the field is sent as an empty list, though its entry holds the file. Once the
  // group shows again, the same entry is sent with id 7, without a second upload.
  expect(form.toSend()[2]!.defineFormContent).toBe('[]')
  a!.defineFormContent = '1'
  await nextTick()
  expect(page.textContent).toContain('plan.pdf')
  expect(form.toSend()[2]!.defineFormContent).toContain('"id":"7"')
})

/** A form with a field of every kind, each under the same rule. */
async function drawKinds(operation: string) {
  // Kinds without a widget of their own, such as group or country, are left out.
  const kinds = Object.keys(fieldKinds).filter(kind => widgetOf({ ...text(kind), formType: kind }))
  const form = useDefinedForm()
  form.fill({
    defineFormList: [text('a'), ...kinds.map(formType => ({ ...text(formType), formType }))],
    formStyle: { content: kinds.map(identification => ({ identification })) },
    formSetVo: {
      id: '1',
      dataJson: JSON.stringify({ formLayoutRuleVoList: kinds.map(kind => rule(operation, kind)) }),
    },
  })
  // Field a has no place in the layout and so no input; its value is set on the form to make the
  // rules apply.
  form.setValue(form.entryById('a')!, '1')
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('offline'))
  const page = document.createElement('div')
  draw(form)
    .use(createPinia())
    .provide(screenKey, undefined as never)
    .mount(page)
  // Widgets that are imported on demand must have come before the rows are looked at.
  await vi.dynamicImportSettled()
  const rows = [...page.querySelectorAll<HTMLElement>('.form-row')]
  // A kind that was not drawn would otherwise slip through the checks unnoticed.
  expect(rows).toHaveLength(kinds.length)
  return { form, rows }
}

it('lets what a rule locks be read, whatever its kind, and not be changed', async () => {
  const { rows } = await drawKinds('readonly')
  const open = ':is(button, input, textarea):not([disabled]), [contenteditable=true]'
  // An inert row counts as wrong too, since its content is closed to reading aids. Comparing ids
  // makes a failure name the kinds concerned.
  expect(rows.filter(row => row.inert || row.querySelector(open)).map(({ id }) => id)).toEqual([])
})

it('tells of each field, whatever its kind, what is wrong with it', async () => {
  const { form, rows } = await drawKinds('required')
  // Called for its effect: it marks the faults, which are drawn a tick later.
  form.complaint()
  await nextTick()
  const wrong = rows.filter(row => row.querySelector('.form-row__fault'))
  // Without this floor the last check would also pass on an empty list.
  expect(wrong.length).toBeGreaterThan(20)
  const isTold = (row: HTMLElement) =>
    row.querySelector(`[aria-describedby="${row.querySelector('.form-row__fault')!.id}"]`)
  // Some element in the row must point to the id of the fault text, so that it is read out with
  // the field.
  expect(wrong.filter(row => !isTold(row)).map(({ id }) => id)).toEqual([])
})
