import { afterEach, expect, it } from 'vitest'
import { feedback } from '@/shell/feedback'
import { phone } from '@/shell/phone'
import { storage } from '@/shell/storage'
import { mayChooseFiles } from './photoPermission'

const isMadeBy = (maker: string) => Object.assign(phone, { maker })
afterEach(() => void isMadeBy(''))

it('explains the use of files on the phones whose maker asks for it, until the user agrees', async () => {
  isMadeBy('Huawei Device')
  for (const agrees of [false, true]) {
    const answer = mayChooseFiles()
    feedback.modals[0]!.answer(agrees)
    expect(await answer).toBe(agrees)
  }
  expect(await mayChooseFiles()).toBe(true)
  expect(feedback.modals).toEqual([])
})

it('asks nothing on other phones', async () => {
  isMadeBy('Xiaomi')
  expect(await mayChooseFiles()).toBe(true)
  expect(storage.get('isPermissionAlert')).toBeUndefined()
})
