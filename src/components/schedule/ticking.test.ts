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

it.each<['scheduleComplete' | 'workTasksComplete', number, keyof typeof scheduleApi]>([
  ['scheduleComplete', 1, 'scheduleIncomplete'],
  ['scheduleComplete', 0, 'scheduleComplete'],
  ['scheduleComplete', 2, 'scheduleComplete'],
  ['workTasksComplete', 1, 'workTasksCancelComplete'],
  ['workTasksComplete', 0, 'workTasksComplete'],
])('%s turns the state %d over with %s, and tells whether it has worked', async (way, isComplete, name) => {
  const call = vi.fn()
  vi.spyOn(scheduleApi, name).mockImplementation(call)
  const tick = open()[way]
  reload.mockClear()
  call.mockResolvedValueOnce({ success: 1, msg: '无权操作' })
  expect(await tick({ id: '7', isComplete })).toBe(false)
  expect([feedback.toast?.text, reload.mock.calls.length]).toEqual(['无权操作', 0])

  call.mockResolvedValueOnce({ success: 0 })
  expect(await tick({ id: '7', isComplete })).toBe(true)
  expect([call.mock.calls.length, reload.mock.calls.length]).toEqual([2, 1])
})

it('reads anew what may have been stored', async () => {
  vi.spyOn(scheduleApi, 'workTasksComplete').mockRejectedValueOnce(new Unanswered())
  reload.mockClear()
  expect(await open().workTasksComplete({ id: '7' })).toBe(false)
  expect(reload).toHaveBeenCalledTimes(1)
  expect(feedback.modals.pop()?.content).toContain('可能已经提交')
})
