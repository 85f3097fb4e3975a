import { ref, shallowRef, toValue, watchEffect, type MaybeRefOrGetter } from 'vue'
import { scheduleApi } from '@/api/schedule'
import type { ScheduleType } from '@/api/types'
import type { Envelope } from '@/common/reply'
import { useRootStore } from '@/store/root'
import { orNothing } from '@/util/requests'
import { showToast } from '@/util/toasts'

interface Completable {
  id?: string
  isComplete?: number
}

interface Host<Item> {
  /** Schedule types that are known already. */
  receiveTypeList?: MaybeRefOrGetter<ScheduleType[] | undefined>
  /** After a schedule's toggle, with what the server answered; after a work task's, only if it worked. */
  complete?: (record: Item, reply?: Envelope) => void
}

/** The types of schedules and work tasks, and the ticking off of both. */
export function usePlansAndTasks<Item extends Completable>({ receiveTypeList, complete }: Host<Item> = {}) {
  const root = useRootStore()
  const typeList = shallowRef<ScheduleType[]>([])
  const workTasksTypeList = shallowRef<ScheduleType[]>([])
  /** Name by the id of a work task's type. */
  const taskTypeObj = ref<Record<string, string>>({})

  watchEffect(() => (typeList.value = toValue(receiveTypeList) ?? []))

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

  async function scheduleComplete(schedule: Item): Promise<void> {
    const { id, isComplete } = schedule
    if (!id) return
    const toggle = isComplete === 1 ? scheduleApi.scheduleIncomplete : scheduleApi.scheduleComplete
    const reply = await orNothing(toggle({ id }))
    complete?.(schedule, reply)
  }

  /** True when it has worked. */
  async function workTasksComplete(task: Item): Promise<boolean> {
    const { id, isComplete } = task
    if (!id) return false
    const toggle = isComplete === 1 ? scheduleApi.workTasksCancelComplete : scheduleApi.workTasksComplete
    const reply = await orNothing(toggle(id))
    if (reply?.success !== 0) return false
    showToast(reply.msg || '操作成功')
    void root.getPendingNum()
    complete?.(task)
    return true
  }

  return {
    typeList,
    getTypeList,
    workTasksTypeList,
    taskTypeObj,
    getWorkTasksTypeList,
    scheduleComplete,
    workTasksComplete,
  }
}
