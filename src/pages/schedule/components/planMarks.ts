/** The marks of the user's own on a plan: shown at once, and stored once the taps have paused. */
import { reactive, shallowRef, watch } from 'vue'
import type { Envelope } from '@/common/reply'
import type { RecordDetail } from '@/mixins/records/recordDetail'
import { createMarks } from '@/mixins/records/serverMarks'
import { orNothing } from '@/util/requests'
import type { PlanRecord } from '../plan'

type Turn = (id: string) => Promise<Envelope>

const marks = createMarks(200)

export function usePlanMark(
  name: 'like' | 'collect',
  detail: RecordDetail<PlanRecord>,
  { on, off, done }: { on: Turn; off: Turn; /** Answered, for refusals too. */ done: () => unknown },
) {
  const key = `${name} ${detail.id}`
  const isOn = shallowRef(false)
  let pending = 0
  watch(
    () => detail.record,
    plan => plan && (isOn.value = marks.read(key, Boolean(plan[name]), detail.askedAt)),
  )

  return reactive({
    isOn,
    async toggle(): Promise<void> {
      isOn.value = !isOn.value
      pending++
      const turn = async (wanted: boolean) => {
        const reply = await orNothing((wanted ? on : off)(detail.id))
        return reply?.success === 0
      }
      const stands = await marks.set(key, isOn.value, turn, detail.reload)
      if (--pending) return
      isOn.value = stands
      void done()
    },
  })
}
