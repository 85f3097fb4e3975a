import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { useRecordValues, type RecordValues } from './recordValues'

it('names a record that is shown whole where the fields of its form did not come', async () => {
  vi.spyOn(coreApi, 'getDefineFormList').mockRejectedValue(new Error('offline'))
  let values!: RecordValues
  createApp({ setup: () => void (values = useRecordValues('contract')), render: () => null })
    .provide(screenKey, { hooks: { show: new Set() } } as unknown as Screen)
    .mount(document.createElement('div'))
  await vi.waitUntil(() => values.state === 'failed')
  const name = { defineFormId: '7', defineFormContent: '输送线订单' }
  const record = { contractDetailVoList: [{ ...name, defineFormVo: { id: '7', systemField: 'name' } }] }
  expect(values.raw(record, 'name')).toBe('输送线订单')
  expect(values.raw({ contractDetailVoList: [name] }, 'name')).toBe('')
})
