/** The figures of a card: whose records and which time they count, and how they are asked for. */
import { computed, type WatchSource } from 'vue'
import type { HttpReply } from '@/common/reply'
import { onReturn, useAnswer, type Loaded } from '@/mixins/server/loaded'
import { showMessage } from '@/util/toasts'
import { periodRange, type Period } from '@/util/periods'
import { today } from '@/util/time'

export interface FigureFilter {
  timeType: Period
  /** Whose records; empty until the user's own scope is known. */
  dataPermission: string
}

export const firstFilter = (): FigureFilter => ({ timeType: 'month', dataPermission: '' })

export const getfilterParams = ({ timeType, dataPermission }: FigureFilter) => ({
  ...periodRange(timeType),
  dataPermission,
})

/** Asked for whenever `question` changes, in another month, and on each return to the screen. */
export function useFigures<Data>(
  question: WatchSource<unknown>,
  request: () => Promise<HttpReply<Data>>,
): Loaded<Data> {
  const month = computed(() => today().slice(0, 'YYYY-MM'.length))
  const figures = useAnswer(
    [question, month],
    async () => {
      const reply = await request()
      if (reply.data.code !== 200 && reply.data.msg) showMessage(reply.data.msg)
      return reply
    },
    { isOpen: false },
  )
  onReturn(figures.load)
  return figures
}
