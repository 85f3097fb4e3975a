/*
 * Checks what a record form holds once it has opened, and when it must not open at all. Each case
 * mounts a small screen through `open`, which answers the form's request with fixed fields and
 * waits until loading has ended, in success or failure.
 */
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { systemApi } from '@/api/system'
import { useRecordForm, type FormReply } from './recordForm'

type ContactReply = FormReply & { contacts?: object | null }

const choice = (id: string, options: string[], defaultValue = '') => ({
  id,
  identification: id,
  name: id,
  formType: 'radio',
  systemField: id,
  attributes: { defaultValue },
  formOptionVoList: options.map(identification => ({ identification, value: identification })),
})
const defineFormList = [choice('trade', ['food', 'cars']), choice('goods', ['tea', 'tyres'], 'tea')]
const offered = { food: ['tea'], cars: ['tyres'] }
/**
 * What `goods` offers hangs on `trade`: food allows tea, cars allow tyres.
 */
const formDependVoList = [{ formId: 'goods', parentFormId: 'trade', formConfigVo: { jsonData: offered } }]
const formSetVo = { id: '1', dataJson: JSON.stringify({ formDependVoList }) }

async function open(contacts: object | null | undefined, id = '', trade = '') {
  let record!: ReturnType<typeof useRecordForm<ContactReply>>
  const screen = {
    setup() {
      record = useRecordForm<ContactReply>({
        name: 'contacts',
        id,
        request: async () => ({ code: 200, data: { defineFormList, contacts } }),
        // Runs after the fields are filled and before the settings are applied, so the default of
        // `goods` is judged against this `trade`.
        prepare: async () => record.form.setFieldValue('trade', trade),
      })
    },
    render: () => null,
  }
  createApp(screen).mount(document.createElement('div'))
  await vi.waitFor(() => expect(record.state.value).not.toBe('loading'))
  return record
}

it.each([
  ['food', ['food', 'tea']],
  ['cars', ['cars', '']],
  ['', ['', '']],
])('opens with a default where what it hangs on is filled in: %j', async (trade, values) => {
  vi.spyOn(systemApi, 'getFormSetFindNew').mockResolvedValue({ success: 0, data: formSetVo })
  // Without a record the settings come from the mocked request; in the second round the record
  // brings them along.
  for (const contacts of [undefined, { formSetVo }]) {
    const { form } = await open(contacts, '', trade)
    expect(form.entries.value.map(entry => entry.defineFormContent)).toEqual(values)
  }
})

it('opens no stored record that did not come: saved, it would be emptied', async () => {
  // An id with a null record makes loading fail.
  const { state } = await open(null, '7')
  expect(state.value).toBe('failed')
})
