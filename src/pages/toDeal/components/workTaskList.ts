/** Where the lists of work tasks come from, and what they can be narrowed by. */
import { scheduleApi } from '@/api/schedule'
import type { PageResult } from '@/common/reply'
import { taskPriorityList } from '@/config/schedule'
import type { SearchListQuery } from '@/mixins/lists/searchList'
import type { FilterSection } from '@/util/filters'

/** A task, as far as lists show it. */
export interface TaskRow {
  id: string
  title?: string
  typeId?: string | number
  isComplete?: number
  /** Who does it. */
  userId?: string
}

export const taskTabs = [
  { id: 'my', name: '我的任务', list: scheduleApi.getWorkTasksMyPage },
  { id: 'all', name: '全部任务', list: scheduleApi.getWorkTasksPage },
  { id: 'attention', name: '关注任务', list: scheduleApi.getWorkTasksAttentionPage },
  { id: 'create', name: '我创建的任务', list: scheduleApi.getWorkTasksCreatePage },
  { id: 'myAllocation', name: '我分配的任务', list: scheduleApi.getWorkTasksMyAllocationPage },
]

export const loadTasks = ({ page, tab, filter }: SearchListQuery) =>
  taskTabs.find(({ id }) => id === tab)!.list<PageResult<TaskRow>>(filter, page)

export const taskSections = (types: readonly { id: string; name: string }[]): FilterSection[] => [
  { key: 'q', title: '状态', kind: 'inputs', placeholders: ['任务标题/内容搜索'], members: ['q'] },
  {
    key: 'complete',
    title: '状态',
    kind: 'several',
    start: ['0'],
    chips: [
      { id: '0', name: '待处理' },
      { id: '1', name: '已完成' },
    ],
  },
  { key: 'priority', title: '等级', kind: 'several', chips: taskPriorityList },
  { key: 'typeId', title: '类型', kind: 'several', chips: types },
  {
    key: 'deadline',
    title: '截止时间',
    kind: 'range',
    members: ['deadlineTimeStart', 'deadlineTimeEnd'],
  },
]
