/*
 * Supplies the types to choose from for plans and for work tasks. Plan types start as what the
 * host passes in and are replaced when `getTypeList` succeeds; task types are loaded here and
 * reshaped into a list and a lookup by id.
 */
import { computed, shallowRef, toValue, watchEffect, type MaybeRefOrGetter } from 'vue'
import { scheduleApi } from '@/api/schedule'
import type { ScheduleType } from '@/api/types'
import { bySuccess } from '@/common/reply'
import { useLoaded } from '@/mixins/server/loaded'
import { orNothing } from '@/util/requests'

/** The types of plans. `known`: those that the host has already. */
export function usePlanTypes(known?: MaybeRefOrGetter<ScheduleType[] | undefined>) {
  const typeList = shallowRef<ScheduleType[]>([])
  watchEffect(() => (typeList.value = toValue(known) ?? []))

  async function getTypeList(): Promise<void> {
    const reply = await orNothing(scheduleApi.getScheduleTypeList())
    // A failed or refused request keeps the current list, while a success without data empties it.
    if (reply?.success === 0) typeList.value = reply.data ?? []
  }

  return { typeList, getTypeList }
}

export function useTaskTypes() {
  const types = useLoaded(() => scheduleApi.getWorkTasksTypeList(), { once: true, succeeded: bySuccess })
  // Ids become strings: type 1 with remark "x" gives `{ id: '1', name: 'x' }`.
  const workTasksTypeList = computed(() =>
    (types.data ?? []).map(({ type, remark }) => ({ id: String(type), name: remark })),
  )
  /** Name by the id of the type. */
  const taskTypeObj = computed(() =>
    Object.fromEntries(workTasksTypeList.value.map(({ id, name }) => [id, name])),
  )

  return { workTasksTypeList, taskTypeObj }
}
