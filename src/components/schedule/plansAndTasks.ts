import { ref, shallowRef, toValue, watchEffect, type MaybeRefOrGetter } from 'vue'
import { scheduleApi } from '@/api/schedule'
import type { ScheduleType } from '@/api/types'
import { orNothing } from '@/util/requests'

/** The types of schedules and work tasks. `known`: schedule types that the host has already. */
export function usePlansAndTasks(known?: MaybeRefOrGetter<ScheduleType[] | undefined>) {
  const typeList = shallowRef<ScheduleType[]>([])
  const workTasksTypeList = shallowRef<ScheduleType[]>([])
  /** Name by the id of a work task's type. */
  const taskTypeObj = ref<Record<string, string>>({})

  watchEffect(() => (typeList.value = toValue(known) ?? []))

  async function getTypeList(): Promise<void> {
    const reply = await orNothing(scheduleApi.getScheduleTypeList())
    if (reply?.success === 0) typeList.value = reply.data ?? []
  }

  async function getWorkTasksTypeList(): Promise<void> {
    const reply = await orNothing(scheduleApi.getWorkTasksTypeList())
    if (reply?.success !== 0) return
    workTasksTypeList.value = (reply.data ?? []).map(({ type, remark }) => ({
      id: String(type),
      name: remark,
    }))
    taskTypeObj.value = Object.fromEntries(workTasksTypeList.value.map(({ id, name }) => [id, name]))
  }

  return {
    typeList,
    getTypeList,
    workTasksTypeList,
    taskTypeObj,
    getWorkTasksTypeList,
  }
}
