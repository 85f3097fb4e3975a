import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { scheduleApi } from '@/api/schedule'
import * as feedback from '@/shell/feedback'
import { usePlansAndTasks } from './plansAndTasks'

const inScope = <T>(make: () => T): T => effectScope().run(make)!

it.each([
  [1, 'scheduleIncomplete'],
  [0, 'scheduleComplete'],
  [2, 'scheduleComplete'],
] as const)('turns the state %d of a schedule over with %s', async (isComplete, name) => {
  const call = vi.spyOn(scheduleApi, name).mockResolvedValue({ success: 1, msg: '无权操作' })
  const complete = vi.fn()
  const schedule = { id: '7', isComplete }
  await inScope(() => usePlansAndTasks({ complete })).scheduleComplete(schedule)
  expect(call).toHaveBeenCalledWith({ id: '7' })
  expect(complete).toHaveBeenCalledWith(schedule, { success: 1, msg: '无权操作' })
})

it('turns a schedule over for a screen that need not hear of it', async () => {
  const call = vi.spyOn(scheduleApi, 'scheduleComplete').mockResolvedValue({ success: 0 })
  await inScope(() => usePlansAndTasks()).scheduleComplete({ id: '7' })
  expect(call).toHaveBeenCalled()
})

it('tells the screen of a schedule whose toggle got no answer', async () => {
  vi.spyOn(scheduleApi, 'scheduleComplete').mockRejectedValue(new Error('offline'))
  const complete = vi.fn()
  await inScope(() => usePlansAndTasks({ complete })).scheduleComplete({ id: '7' })
  expect(complete).toHaveBeenCalledWith({ id: '7' }, undefined)
})

it('reports a work task as done only when it is', async () => {
  const toast = vi.spyOn(feedback, 'toast')
  const call = vi.spyOn(scheduleApi, 'workTasksComplete').mockResolvedValueOnce({ success: 1 })
  const complete = vi.fn()
  const { workTasksComplete } = inScope(() => usePlansAndTasks({ complete }))
  await workTasksComplete({ id: '7' })
  expect(complete).not.toHaveBeenCalled()
  expect(toast).not.toHaveBeenCalled()

  call.mockResolvedValueOnce({ success: 0, msg: '操作成功' })
  await workTasksComplete({ id: '7' })
  expect(complete).toHaveBeenCalledWith({ id: '7' })
  expect(toast).toHaveBeenCalledWith('操作成功', expect.anything())
})

it("keeps the host's types until the server's have come", async () => {
  const received = ref([{ id: '1', name: '拜访' }])
  const { typeList, getTypeList } = inScope(() => usePlansAndTasks({ receiveTypeList: received }))
  const call = vi.spyOn(scheduleApi, 'getScheduleTypeList').mockRejectedValueOnce(new Error('offline'))
  await getTypeList()
  expect(typeList.value).toEqual(received.value)

  call.mockResolvedValueOnce({ success: 0, data: [{ id: '2', name: '会议' }] })
  await getTypeList()
  expect(typeList.value).toEqual([{ id: '2', name: '会议' }])
})
