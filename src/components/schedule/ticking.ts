/** Ticking plans and work tasks off, and opening them again. */
import { scheduleApi } from '@/api/schedule'
import { bySuccess, type Envelope } from '@/common/reply'
import { useRecordActions } from '@/mixins/server/recordActions'

interface Options {
  refused?: () => unknown
  /** Others can be ticked while one is on its way. */
  isBeside?: boolean
}

export function useTicking(reload: () => unknown, { refused, isBeside }: Options = {}) {
  const { start } = useRecordActions(reload, refused)

  /** True when it has worked. */
  const turnOver =
    (tick: (id: string) => Promise<Envelope>, open: (id: string) => Promise<Envelope>) =>
    (id: string, isDone: boolean): Promise<boolean> =>
      start({ send: () => (isDone ? tick : open)(id), succeeded: bySuccess, isBeside })

  return {
    scheduleComplete: turnOver(
      id => scheduleApi.scheduleComplete({ id }),
      id => scheduleApi.scheduleIncomplete({ id }),
    ),
    workTasksComplete: turnOver(scheduleApi.workTasksComplete, scheduleApi.workTasksCancelComplete),
  }
}
