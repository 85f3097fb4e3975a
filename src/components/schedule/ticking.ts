/** Ticking plans and work tasks off, and opening them again. */
import { scheduleApi } from '@/api/schedule'
import { bySuccess, type Envelope } from '@/common/reply'
import { useRecordActions } from '@/mixins/server/recordActions'

interface Tickable {
  id?: string
  /** 1: done. */
  isComplete?: number
}

export function useTicking(reload: () => unknown) {
  const { start } = useRecordActions(reload)

  /** True when it has worked. */
  const turnOver =
    (tick: (id: string) => Promise<Envelope>, open: (id: string) => Promise<Envelope>) =>
    async ({ id, isComplete }: Tickable): Promise<boolean> =>
      Boolean(id) && start({ send: () => (isComplete === 1 ? open : tick)(id!), succeeded: bySuccess })

  return {
    scheduleComplete: turnOver(
      id => scheduleApi.scheduleComplete({ id }),
      id => scheduleApi.scheduleIncomplete({ id }),
    ),
    workTasksComplete: turnOver(scheduleApi.workTasksComplete, scheduleApi.workTasksCancelComplete),
  }
}
