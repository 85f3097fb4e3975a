/** The marks of the user's own on a plan: shown at once, and stored once the taps have paused. */
import { reactive, shallowRef, watch } from 'vue'
import type { Envelope } from '@/common/reply'
import { createMarks } from '@/mixins/records/serverMarks'
import { orNothing } from '@/util/requests'

type Turn = (id: string) => Promise<Envelope>

interface MarkConfig {
  id: string
  /** Whether the server holds it. */
  held: () => boolean | undefined
  on: Turn
  off: Turn
  /** Answered, for refusals too. */
  done: () => unknown
}

const setMark = createMarks(200)

export function usePlanMark(name: string, { id, held, on, off, done }: MarkConfig) {
  const isOn = shallowRef(false)
  let pending = 0
  // a plan that was asked for before the tap does not take the mark back
  watch(held, mark => {
    if (!pending) isOn.value = Boolean(mark)
  })

  return reactive({
    isOn,
    async toggle(): Promise<void> {
      isOn.value = !isOn.value
      pending++
      const stands = await setMark(`${name} ${id}`, isOn.value, async wanted => {
        const reply = await orNothing((wanted ? on : off)(id))
        return reply?.success === 0
      })
      if (--pending) return
      isOn.value = stands
      void done()
    },
  })
}
