/** The form of a work plan. */
import { reactive, watch } from 'vue'
import { scheduleApi } from '@/api/schedule'
import type { ScheduleType, UserInfo } from '@/api/types'
import { bySuccess, type Envelope } from '@/common/reply'
import type { LinkedRecord } from '@/config/schedule'
import { useFilled } from '@/mixins/forms/filled'
import { useLoaded } from '@/mixins/server/loaded'
import { useRootStore } from '@/store/root'
import { showMessage } from '@/util/toasts'
import { usePlanTypes } from './plansAndTasks'
import { defaultTimes, newPlan, planComplaint, planToSend, readPlan, type StoredPlan } from './schedulePlan'

export interface ScheduleFormProps {
  /** The stored plan to edit. */
  dataId?: string
  /** A new plan is proposed for its day. */
  defaultTime?: string
  /** Plan types that are known already. */
  receiveTypeList?: ScheduleType[]
}

export function useScheduleForm(props: ScheduleFormProps) {
  const root = useRootStore()
  const { typeList, getTypeList } = usePlanTypes(() => props.receiveTypeList)
  const form = reactive(newPlan(props.defaultTime))

  watch(
    () => props.defaultTime,
    date => Object.assign(form, defaultTimes(date)),
  )

  /** The author takes part. Who that is may not be known yet where the app starts with this screen. */
  function proposeAuthor({ id, name = '' }: Partial<UserInfo>): void {
    if (!id || props.dataId || form.playersList.length) return
    Object.assign(form, { playersList: [id], playersNameList: [{ id, name }] })
  }
  watch(() => root.userInfo, proposeAuthor, { immediate: true })

  const { dataId = '' } = props
  const { state, refusal, load } = useFilled(
    dataId && (() => scheduleApi.getScheduleId<StoredPlan>(dataId)),
    stored => Object.assign(form, readPlan(stored)),
  )

  /** Proposes those who were told of the user's last plan. */
  function proposeReaders(): void {
    const last = useLoaded(() => scheduleApi.getScheduleLastCcUser<string[]>(), {
      once: true,
      succeeded: bySuccess,
    })
    watch(
      () => last.data,
      readers => readers && !form.ccList.length && (form.ccList = readers),
    )
  }

  // without the types nothing can be sent: the field asks again when it is tapped
  void getTypeList()
  if (!dataId) proposeReaders()

  /** Says what is wrong with the plan; false when anything is. */
  function submitValidate(): boolean {
    const message = planComplaint(form)
    if (message) showMessage(message)
    return !message
  }

  /** Their fields hold no more than the ids. */
  function withNames(ids: string[]) {
    const known = [...form.playersNameList, ...form.ccNameList, ...root.userAllList]
    return ids.map(id => ({ id, name: known.find(user => user.id === id)?.name ?? '' }))
  }

  /** Saves the plan, and answers what the server said. */
  function submit(links?: LinkedRecord[]): Promise<Envelope> {
    const playersNameList = withNames(form.playersList)
    const plan = { ...form, playersNameList, ccNameList: withNames(form.ccList) }
    return (form.id ? scheduleApi.upSchedule : scheduleApi.saveSchedule)(planToSend(plan, links))
  }

  return { form, state, refusal, load, typeList, getTypeList, submitValidate, submit }
}
