/** A large form, drawn as the app draws it, or as its bare controls. */
import { createPinia } from 'pinia'
import { createApp, h, nextTick, provide, type Component } from 'vue'
import EditCustomerForm from '@/components/common/defineForm/EditCustomerForm.vue'
import { editorKey } from '@/components/common/defineForm/editor'
import { widgetOf } from '@/components/common/defineForm/widgets'
import { useDefinedForm, type DefinedForm } from '@/mixins/forms/definedForm'
import type { DefineFormVo } from '@/util/defineForm/model'
import '@/theme.css'

const GROUPS = 20
const kinds: [formType: string, mode?: 'tiled' | 'dropDown'][] = [
  ['text'],
  ['phone'],
  ['number'],
  ['amount'],
  ['textarea'],
  ['date'],
  ['date_range'],
  ['radio', 'tiled'],
  ['radio', 'dropDown'],
  ['checkbox', 'tiled'],
]
const RULES = 100

const options = ['甲', '乙', '丙'].map(value => ({ id: value, identification: value, value }))

const named = (id: string, formType: string, attributes = {}): DefineFormVo => ({
  id,
  identification: id,
  name: `字段 ${id}`,
  systemField: id,
  formType,
  attributes: JSON.stringify(attributes),
  formOptionVoList: options,
})

const groups = Array.from({ length: GROUPS }, (_, group) => ({
  box: named(`group${group}`, 'group'),
  fields: kinds.map(([formType, mode], index) => named(`${group}_${index}`, formType, { mode })),
}))

/** Each asks what a choice of the group before holds. */
const rules = Array.from({ length: RULES }, (_, index) => ({
  isEnable: 1,
  formConfigVo: {
    jsonDataList: [
      {
        condition: [
          {
            field: `${index % GROUPS}_7`,
            formType: 'radio',
            symbol: 'NLIKE',
            defineFormContent: ['乙'],
          },
        ],
        operation: [
          {
            childOperation: [
              { operationType: 'show', field: `${(index + 1) % GROUPS}_${Math.floor(index / GROUPS)}` },
            ],
          },
        ],
      },
    ],
  },
}))

const whole = {
  defineFormList: groups.flatMap(({ box, fields }) => [box, ...fields]),
  formStyle: {
    content: groups.map(({ box, fields }) => ({
      identification: box.id,
      id: 'group',
      children: fields.map(({ id }) => ({ identification: id })),
    })),
  },
  formSetVo: { id: '1', dataJson: JSON.stringify({ formLayoutRuleVoList: rules }) },
}

/** The same controls without labels, groups and rules. */
const bareControls = (form: DefinedForm): Component => ({
  setup() {
    provide(editorKey, {
      form,
      recalculate: async () => undefined,
      options: { validateIndex: '', checkRequire: true },
    })
    return () =>
      form.entries.value.map(entry =>
        h(widgetOf(entry.filedData)!, {
          modelValue: entry.defineFormContent,
          'onUpdate:modelValue': (value: unknown) => form.setValue(entry, value),
          field: entry.filedData,
          entry,
          disabled: false,
        }),
      )
  },
})

const pinia = createPinia()

/** Milliseconds from the server's answer to the drawn form. */
async function measure(bare: boolean): Promise<number> {
  const container = document.createElement('div')
  document.getElementById('app')!.replaceChildren(container)
  const start = performance.now()
  const form = useDefinedForm()
  if (bare) await form.fill({ defineFormList: groups.flatMap(({ fields }) => fields) })
  else await form.fill(whole)
  const app = createApp(bare ? bareControls(form) : EditCustomerForm, bare ? {} : { form }).use(pinia)
  app.mount(container)
  await nextTick()
  // makes the browser lay the page out now
  void container.offsetHeight
  const time = performance.now() - start
  app.unmount()
  return time
}

Object.assign(window, { measure })
