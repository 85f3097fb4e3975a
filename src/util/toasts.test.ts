/*
 * Lets the phone's copying succeed once and then fail, and reads each outcome from the shared
 * feedback state.
 */
import { expect, it, vi } from 'vitest'
import { feedback } from '@/shell/feedback'
import { phone } from '@/shell/phone'
import { copyText, dataLoading } from './toasts'

it('tells whether a text was copied, in place of the mask', async () => {
  const copy = vi.spyOn(phone, 'copyText').mockResolvedValueOnce()
  dataLoading()
  await copyText('KH-2026-001')
  expect(copy).toHaveBeenCalledWith('KH-2026-001')
  expect([feedback.masks.length, feedback.toast]).toMatchObject([0, { text: '复制成功', icon: 'none' }])

  // `copyText` turns the rejection into a text, so awaiting it does not throw.
  copy.mockRejectedValueOnce(new Error('refused'))
  await copyText('KH-2026-001')
  expect(feedback.toast?.text).toBe('复制失败，请重试')
})
