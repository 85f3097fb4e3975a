/*
 * Checks where `typeList` comes from: the host's types stand after a failed request, and a
 * successful one replaces them.
 */
import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { scheduleApi } from '@/api/schedule'
import { usePlanTypes } from './plansAndTasks'

const inScope = <T>(make: () => T): T => effectScope().run(make)!

it("keeps the host's types until the server's have come", async () => {
  const received = ref([{ id: '1', name: '拜访' }])
  const { typeList, getTypeList } = inScope(() => usePlanTypes(received))
  // Only the first request fails; the second gets its own answer below, on the same spy.
  const call = vi.spyOn(scheduleApi, 'getScheduleTypeList').mockRejectedValueOnce(new Error('offline'))
  await getTypeList()
  expect(typeList.value).toEqual(received.value)

  call.mockResolvedValueOnce({ success: 0, data: [{ id: '2', name: '会议' }] })
  await getTypeList()
  expect(typeList.value).toEqual([{ id: '2', name: '会议' }])
})
