import { createPinia } from 'pinia'
import { createApp, h, nextTick, ref, type Ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import type { BusinessCommonPick } from '@/mixins/records/businessCommon'
import { emit } from '@/shell/events'
import type { SelectFormProps, SelectValue } from './selectForm'
import SelectForm from './SelectForm.vue'

const customer = { id: '1', name: '青屿', modularType: 'customer' }
const other = { id: '2', name: '禾舟', modularType: 'customer' }

beforeEach(() => void vi.spyOn(coreApi, 'getUserList').mockRejectedValue(new Error('offline')))

/** A form with one field, which keeps what the field reports. */
function draw(props: SelectFormProps, value: Ref<SelectValue>) {
  const change = vi.fn()
  const element = document.createElement('div')
  const app = createApp(() =>
    h(SelectForm, {
      ...props,
      // made anew each time the form draws
      value: Array.isArray(value.value) ? [...value.value] : value.value,
      'onUpdate:value': (given: SelectValue) => (value.value = given),
      onChange: change,
    }),
  )
  app.use(createPinia()).mount(element)
  const reported = () => change.mock.calls.map(([given]) => given as unknown)
  return { reported, text: () => element.textContent, close: () => app.unmount() }
}

it('takes the records that come back on its own event, until it is closed', async () => {
  const value = ref<SelectValue>('')
  const field = draw({ type: 'common', styleType: 'common', isRadio: true, commonId: 'own' }, value)
  emit('another', [other])
  emit('own', [customer, other])
  await nextTick()
  await nextTick()
  expect([value.value, field.text()]).toEqual([customer, '青屿'])
  expect(field.reported()).toEqual([customer])
  emit('own', [])
  await nextTick()
  expect(value.value).toBe('')
  field.close()
  emit('own', [other])
  expect(value.value).toBe('')
})

it.each([
  { initialize: false, reported: [customer] },
  { initialize: true, reported: false },
])('reports a value that the form sets: $reported', async ({ initialize, reported }) => {
  const value = ref<SelectValue>([])
  const field = draw({ type: 'common', initialize }, value)
  value.value = [customer]
  await nextTick()
  await nextTick()
  expect(field.reported()).toEqual([reported])
})

it('calls linked follow-ups by one name', async () => {
  const value = ref<SelectValue>([])
  draw({ type: 'common', commonId: 'many' }, value)
  emit('many', [{ id: '3', name: '已报价', modularType: 'follow' }, customer])
  expect((value.value as BusinessCommonPick[]).map(({ name }) => name)).toEqual(['跟进记录', '青屿'])
})

const list = [
  { code: 0, label: '电话' },
  { code: 1, label: '上门' },
]

it.each<[SelectFormProps, SelectValue, string]>([
  [{ list, valueName: 'code', labelName: 'label' }, 0, '电话'],
  [{ list, valueName: 'code', labelName: 'label' }, 7, ''],
  [{ list, valueName: 'code', labelName: 'label', type: 'form' }, [1, 0], '上门,电话'],
  [{ placeholder: '请选择时间', type: 'scheduleTime' }, '', '请选择时间'],
  [{ type: 'scheduleTime' }, '2026-12-22 09:30', '2026-12-22 09:30'],
  [{ type: 'scheduleTime', styleType: 'tag' }, '2026-12-22 09:30', '2026-12-2209:30'],
  [{ type: 'scheduleTime', styleType: 'tag' }, '2026-12-22 09:30:00', '2026-12-2209:30'],
  [{ type: 'user', styleType: 'tag', defaultList: [{ id: '5', name: '林晓彤' }] }, ['5', '6'], '林晓彤+  1'],
  [{ type: 'user', styleType: 'tag' }, [], '+'],
  [{ type: 'common', styleType: 'tag' }, [customer, other], '(客户)青屿+  1'],
])('%o shows %o as "%s"', (props, value, text) => {
  expect(draw(props, ref(value)).text()).toBe(text)
})
