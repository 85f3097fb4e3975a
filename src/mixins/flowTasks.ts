/** Tasks of flows: those that wait for the user, or those that the user has handled. */
import { systemApi } from '@/api/system'
import { bySuccess, type PageResult } from '@/common/reply'
import type { FlowTask } from '@/util/flow'
import { usePagedList } from './pagedList'

/** 1: approvals; 2: tasks to carry out. */
export type TaskCategory = 1 | 2

export interface TaskRow extends FlowTask {
  id: string
}

interface FlowTasksConfig {
  taskCategory: TaskCategory | string
  isFinished: boolean
  /** Each task tells what can be done with it. */
  withOperations?: boolean
}

export function useFlowTasks({ taskCategory, isFinished, withOperations }: FlowTasksConfig) {
  const request = isFinished ? systemApi.getTaskFinishedList : systemApi.getTaskToDoList

  return usePagedList<TaskRow>({
    async load(page) {
      const reply = await request<PageResult<FlowTask>>(
        { q: '', taskCategory },
        { params: { ...page, ...(withOperations && { isOperation: 1 }) } },
      )
      // the client has told why; what stands goes on to count
      if (!bySuccess(reply)) throw new Error(reply.msg)
      const { records, total = 0 } = reply.data ?? {}
      return { total, records: (records ?? []).map(task => ({ ...task, id: task.taskId })) }
    },
  })
}

export type FlowTasks = ReturnType<typeof useFlowTasks>
