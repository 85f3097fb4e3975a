/** The user's tasks of one category: those that wait, and those that are handled. */
import { reactive } from 'vue'
import { systemApi } from '@/api/system'
import type { PageResult } from '@/common/reply'
import { useSearchList, type SearchListConfig, type SearchListQuery } from '@/mixins/lists/searchList'
import { moment } from '@/mixins/server/moments'
import type { FlowTask } from '@/util/flow'

/** 1: approvals; 2: tasks to carry out. */
export type TaskCategory = number | string

export interface TaskRow extends FlowTask {
  id: string
  /** The moment of the question that brought it. */
  askedAt: number
}

type TaskTab = 'incomplete' | 'finished'

interface FlowTasksConfig extends Pick<SearchListConfig<TaskRow>, 'title' | 'isFresh' | 'isPane'> {
  taskCategory: TaskCategory
  /** The names of the tabs; `count` is missing until it is known. */
  tabName: (tab: TaskTab, count?: number) => string
  /** Waiting tasks tell what can be done with them. */
  withOperations?: boolean
}

const requests = { incomplete: systemApi.getTaskToDoList, finished: systemApi.getTaskFinishedList }

export function useFlowTasks({ taskCategory, tabName, withOperations, ...config }: FlowTasksConfig) {
  const totals = reactive<Partial<Record<TaskTab, number>>>({})

  async function request({ page, tab }: Pick<SearchListQuery, 'page' | 'tab'>) {
    const askedAt = moment()
    const reply = await requests[tab as TaskTab]<PageResult<FlowTask>>(
      { q: '', taskCategory },
      { params: { ...page, ...(withOperations && { isOperation: 1 }) } },
    )
    const { data, success } = reply
    if (success !== 0 || !data) return { ...reply, data: undefined }
    totals[tab as TaskTab] = data.total
    const records = (data.records ?? []).map(task => ({ ...task, id: task.taskId, askedAt }))
    return { ...reply, data: { ...data, records } }
  }

  const page = useSearchList<TaskRow>({
    ...config,
    request,
    tabs: () => (['incomplete', 'finished'] as const).map(id => ({ id, name: tabName(id, totals[id]) })),
  })

  return { page, totals, request }
}
