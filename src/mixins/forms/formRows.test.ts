import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { systemApi } from '@/api/system'
import { useUnfinished } from '@/mixins/server/unfinished'
import { useFormRows } from './formRows'

const choice = (id: string) => ({
  id,
  identification: id,
  name: id,
  formType: 'radio',
  systemField: id,
  formOptionVoList: [{ identification: '1', value: 'one' }],
})

it('stops a save once where the rules of a new row come during it, and take out what was chosen', async () => {
  let arrive = (_reply: object) => {}
  const rules = new Promise<object>(resolve => (arrive = resolve))
  vi.spyOn(systemApi, 'getFormSetFindNew').mockReturnValue(rules as never)
  let rows!: ReturnType<typeof useFormRows<object, object>>
  let save!: ReturnType<typeof useUnfinished>
  const screen = {
    setup() {
      rows = useFormRows('contacts', () => ({}))
      save = useUnfinished()
    },
    render: () => null,
  }
  createApp(screen).mount(document.createElement('div'))
  rows.define({ defineFormList: [choice('trade'), choice('goods')] })
  rows.add({})
  const { form } = rows.rows.value[0]!
  const goods = form.findBySystemField('goods')!
  form.setValue(goods, '1')

  save.begin()
  const coming = save.wait()
  const formDependVoList = [
    { formId: 'goods', parentFormId: 'trade', formConfigVo: { jsonData: { 1: ['1'] } } },
  ]
  arrive({ success: 0, data: { id: '1', dataJson: JSON.stringify({ formDependVoList }) } })
  await coming
  expect(goods.defineFormContent).toBe('')
  expect([save.objection(), save.objection()]).toEqual(['goods已更新，请确认后再提交', ''])
})
