import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { scheduleApi } from '@/api/schedule'
import { Unanswered } from '@/common/transport'
import { feedback } from '@/shell/feedback'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { useTicking } from './ticking'

const reload = vi.fn()

function open() {
  let ticking!: ReturnType<typeof useTicking>
  createApp({ setup: () => void (ticking = useTicking(reload)), render: () => null })
    .provide(screenKey, { route: '', query: {} } as Screen)
    .mount(document.createElement('div'))
  return ticking
}

it.each<['scheduleComplete' | 'workTasksComplete', boolean, keyof typeof scheduleApi]>([
  ['scheduleComplete', false, 'scheduleIncomplete'],
  ['scheduleComplete', true, 'scheduleComplete'],
  ['workTasksComplete', false, 'workTasksCancelComplete'],
  ['workTasksComplete', true, 'workTasksComplete'],
])('%s with %s sends %s, and tells whether it has worked', async (way, isDone, name) => {
  const call = vi.fn()
  vi.spyOn(scheduleApi, name).mockImplementation(call)
  const tick = open()[way]
  reload.mockClear()
  call.mockResolvedValueOnce({ success: 1, msg: '无权操作' })
  expect(await tick('7', isDone)).toBe(false)
  expect([feedback.toast?.text, reload.mock.calls.length]).toEqual(['无权操作', 0])

  call.mockResolvedValueOnce({ success: 0 })
  expect(await tick('7', isDone)).toBe(true)
  expect([call.mock.calls.length, reload.mock.calls.length]).toEqual([2, 1])
})

it('reads anew what may have been stored', async () => {
  vi.spyOn(scheduleApi, 'workTasksComplete').mockRejectedValueOnce(new Unanswered())
  reload.mockClear()
  expect(await open().workTasksComplete('7', true)).toBe(false)
  expect(reload).toHaveBeenCalledTimes(1)
  expect(feedback.modals.pop()?.content).toContain('可能已经提交')
})
