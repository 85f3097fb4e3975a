import { expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import { Refused } from '@/common/reply'
import { useSetupStore } from '@/store/setup'
import { getFindFormListVal, getFormItem } from './formDefinitions'
import { signIn } from '@/util/signIns'

const fields = [
  { id: '1', name: '姓名', formType: 'text', systemField: 'name', attributes: '{"isMust":1}' },
  { id: '2', name: '手机', formType: 'phone', systemField: 'mobile' },
]

const answer = (success: number) =>
  vi.spyOn(coreApi, 'getDefineFormList').mockImplementation(async () => ({ success, data: fields as never }))

it('asks once for a form, however many want it, and keeps it', async () => {
  const ask = answer(0)
  const [first, second] = await Promise.all([getFormItem('contacts'), getFormItem('contacts')])
  expect(first).toBe(second)
  expect(first[0]!.attributes).toEqual({ isMust: 1 })
  expect(await getFormItem('contacts')).toBe(first)
  expect(ask.mock.calls).toEqual([[{ type: 'contacts', tableId: '' }]])
})

it('knows tickets by their template only', async () => {
  const ask = answer(0)
  expect(await getFormItem('ticket')).toEqual([])
  expect(ask).not.toHaveBeenCalled()
  expect(await getFormItem('ticket', 't1')).toHaveLength(2)
  expect(Object.keys(useSetupStore().formItemData)).toEqual(['t1'])
})

it('asks again after a refusal or a failure', async () => {
  const ask = answer(1)
  await expect(getFormItem('clue')).rejects.toThrow(Refused)
  ask.mockRejectedValueOnce(new Error('offline'))
  await expect(getFormItem('clue')).rejects.toThrow('offline')
  answer(0)
  expect(await getFormItem('clue')).toHaveLength(2)
})

it('does not keep one company’s form for the next', async () => {
  answer(0)
  signIn('staff', 'old')
  const form = getFormItem('customer')
  signIn('staff', 'new')
  await form
  expect(useSetupStore().formItemData).toEqual({})
})

it('finds a value by its role, told by the value, its definition or the form', async () => {
  answer(0)
  const list = [
    { defineFormId: '1', defineFormContent: '李雷' },
    { defineFormId: '2', defineFormContent: '13800000000' },
  ]
  expect(await getFindFormListVal(list, 'mobile', 'contacts')).toEqual({ name: '手机', value: '13800000000' })
  expect(await getFindFormListVal(list, 'role', 'contacts')).toEqual({ name: '', value: '' })
})
