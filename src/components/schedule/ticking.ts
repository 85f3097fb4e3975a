/** Ticking plans and work tasks off, and opening them again. */
import { scheduleApi } from '@/api/schedule'
import { bySuccess, type Envelope } from '@/common/reply'
import { useRecordActions } from '@/mixins/server/recordActions'

export function useTicking(reload: () => unknown, refused?: () => unknown) {
  const { start } = useRecordActions(reload, refused)

  /** True when it has worked. With `isBeside`, others can be ticked meanwhile. */
  const turnOver =
    (tick: (id: string) => Promise<Envelope>, open: (id: string) => Promise<Envelope>) =>
    (id: string, isDone: boolean, isBeside?: boolean): Promise<boolean> =>
      start({ send: () => (isDone ? tick : open)(id), succeeded: bySuccess, isBeside })

  return {
    scheduleComplete: turnOver(
      id => scheduleApi.scheduleComplete({ id }),
      id => scheduleApi.scheduleIncomplete({ id }),
    ),
    workTasksComplete: turnOver(scheduleApi.workTasksComplete, scheduleApi.workTasksCancelComplete),
  }
}
