/** The figures of a card: whose records and which time they count, and how they are asked for. */
import { watch, type WatchSource } from 'vue'
import type { HttpReply } from '@/common/reply'
import { loadable, onReturn, type Loaded } from '@/mixins/server/loaded'
import { showMessage } from '@/util/toasts'
import { periodRange, type Period } from '@/util/periods'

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

/**
 * Asked for whenever `question` changes, and on each return to the screen. What answered the same question stands
 * when asking again fails.
 */
export function useFigures<Data>(
  question: WatchSource<unknown>,
  request: () => Promise<HttpReply<Data>>,
): Loaded<Data> {
  const figures = loadable(
    async () => {
      const reply = await request()
      if (reply.data.code !== 200 && reply.data.msg) showMessage(reply.data.msg)
      return reply
    },
    { keeps: true },
  )

  watch(question, () => {
    figures.data = undefined
    figures.state = 'loading'
    void figures.load()
  })

  onReturn(figures.load)
  return figures
}
