import { ref, shallowRef, toValue, watchEffect, type MaybeRefOrGetter } from 'vue'
import { scheduleApi } from '@/api/schedule'
import type { ScheduleType } from '@/api/types'
import type { Envelope } from '@/common/reply'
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
export function useDataMixin<Item extends Completable>({ receiveTypeList, complete }: Host<Item> = {}) {
  const typeList = shallowRef<ScheduleType[]>([])
  const workTasksTypeList = shallowRef<ScheduleType[]>([])
  /** Name by the id of a work task's type. */
  const taskTypeObj = ref<Record<string, string>>({})

  watchEffect(() => (typeList.value = toValue(receiveTypeList) ?? []))

  async function getTypeList(): Promise<void> {
    const { success, data } = await answer(scheduleApi.getScheduleTypeList())
    if (success === 0) typeList.value = data ?? []
  }

  async function getWorkTasksTypeList(): Promise<void> {
    const { success, data } = await answer(scheduleApi.getWorkTasksTypeList())
    if (success !== 0) return
    workTasksTypeList.value = (data ?? []).map(({ type, remark }) => ({ id: String(type), name: remark }))
    taskTypeObj.value = Object.fromEntries(workTasksTypeList.value.map(({ id, name }) => [id, name]))
  }

  async function scheduleComplete(schedule: Item): Promise<void> {
    const { id, isComplete } = schedule
    if (!id) return
    const toggle = isComplete === 1 ? scheduleApi.scheduleIncomplete : scheduleApi.scheduleComplete
    const reply = await answer(toggle({ id }))
    complete?.(schedule, reply)
  }

  async function workTasksComplete(task: Item): Promise<void> {
    const { id, isComplete } = task
    if (!id) return
    const toggle = isComplete === 1 ? scheduleApi.workTasksCancelComplete : scheduleApi.workTasksComplete
    const { success, msg } = await answer(toggle(id))
    if (success !== 0) return
    showToast(msg || '操作成功')
    complete?.(task)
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

/** The user has been told why a request failed; here it only counts as one that did not succeed. */
const answer = <T>(request: Promise<Envelope<T>>): Promise<Envelope<T>> => request.catch(() => ({}))
