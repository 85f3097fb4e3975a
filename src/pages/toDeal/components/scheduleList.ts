/** Where the lists of plans come from, and what each can be narrowed by. */
import { scheduleApi } from '@/api/schedule'
import type { Envelope, PageResult } from '@/common/reply'
import { levelTagList } from '@/config/schedule'
import type { SearchListQuery } from '@/mixins/lists/searchList'
import type { FilterSection } from '@/util/filters'
import { formatTime_ } from '@/util/time'
import { quickRange } from '@/util/timeRanges'

/** A plan, as far as lists show it. */
export interface PlanRow {
  id: string
  title?: string
  level?: string
  /** YYYY-MM-DD HH:mm:ss */
  startTime: string
  endTime: string
  isComplete?: number
  /** 1: carried out on site. */
  isOutWorker?: number
  signInTime?: string | null
  creator?: string
}

export const planTabs = [
  { id: 'my', name: '我的' },
  { id: 'all', name: '团队' },
  { id: 'cc', name: '知晓' },
  { id: 'follow', name: '关注' },
]

/** They show a single day, picked on a calendar that marks those with plans. */
const byDay = {
  my: { list: scheduleApi.getMyScheduleList, marks: scheduleApi.getMyDay, more: {} },
  all: { list: scheduleApi.getScheduleList, marks: scheduleApi.getListDay, more: { playersList: [] } },
}
const byPage = { cc: scheduleApi.getMyCCPage, follow: scheduleApi.getMyAttentionPage }

export const isDayTab = (tab: string): tab is keyof typeof byDay => tab in byDay

/** In the order of the day; of those that begin together, the one that ends first comes first. */
const inOrderOfDay = (plans: PlanRow[]): PlanRow[] => {
  const span = ({ startTime, endTime }: PlanRow) => startTime + endTime
  return [...plans].sort((a, b) => (span(a) < span(b) ? -1 : 1))
}

export async function loadPlans(
  { page, tab, filter }: SearchListQuery,
  day: string,
): Promise<Envelope<PageResult<PlanRow>>> {
  if (!isDayTab(tab)) return byPage[tab as keyof typeof byPage]<PageResult<PlanRow>>(filter, page)
  const { list, more } = byDay[tab]
  const window = { startTime: `${day} 00:00:00`, endTime: `${day} 23:59:59` }
  const reply = await list<PlanRow[]>({ ...window, ...more, ...filter })
  // a day comes as a whole: nothing follows
  return { ...reply, data: { records: inOrderOfDay(reply.data ?? []), total: 0, pages: 1 } }
}

/** The days of a month that have plans. */
export function loadMarks(tab: keyof typeof byDay, month: string, filter: object) {
  const [startTime, endTime] = formatTime_(month, 'month')
  const { marks, more } = byDay[tab]
  return marks<string[]>({ startTime, endTime, ...more, ...filter })
}

async function planTypes() {
  const { success, data } = await scheduleApi.getScheduleTypeList()
  return success === 0 ? (data ?? []) : []
}

const planTime = (): FilterSection => {
  const { startTime, endTime } = quickRange(1)
  return {
    key: 'time',
    title: '计划时间',
    kind: 'range',
    keepsDays: true,
    start: [startTime, endTime, '1'],
    members: ['startTime', 'endTime'],
  }
}

const ofAnyPlan: FilterSection[] = [
  { key: 'levelList', title: '等级', kind: 'several', chips: levelTagList },
  { key: 'typeList', title: '类型', kind: 'several', chips: planTypes },
  {
    key: 'isOutWorker',
    title: '外勤计划',
    kind: 'one',
    chips: [
      { id: '1', name: '是' },
      { id: '0', name: '否' },
    ],
    members: ['isOutWorker'],
  },
]

const ofColleagues: FilterSection[] = [
  {
    key: 'customerIdList',
    title: '关联客户',
    kind: 'records',
    placeholder: '请选择关联业务',
    type: { value: 'customer', name: '客户' },
  },
  { key: 'branchIdList', title: '部门', kind: 'branches', placeholder: '请选择处理部门' },
  { key: 'creatorIdList', title: '员工', kind: 'staff', placeholder: '请选择员工', scope: 'all' },
]

export const planSections = (tab: string): FilterSection[] => [
  ...(isDayTab(tab) ? [] : [planTime()]),
  ...ofAnyPlan,
  ...(tab === 'my' ? [] : ofColleagues),
]
