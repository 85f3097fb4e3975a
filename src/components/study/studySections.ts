/** What the lists of online study can be narrowed by. */
import { systemApi } from '@/api/system'
import type { Chip, FilterSection } from '@/util/filters'

async function courseTypes(): Promise<Chip[]> {
  const { data } = await systemApi.studyCourseTypeList<Chip[]>()
  return data ?? []
}

const numberOrNothing = ([id = '']: string[]) => ({ status: id && Number(id) })

const results: FilterSection = {
  key: 'status',
  title: '考试结果',
  kind: 'one',
  chips: [
    { id: '3', name: '待批改' },
    { id: '1', name: '合格' },
    { id: '2', name: '不合格' },
  ],
  send: numberOrNothing,
}

export const studySections = {
  /** Published courses. */
  index: [
    {
      key: 'learnStateList',
      title: '学习状态',
      kind: 'several',
      chips: [
        { id: '0', name: '未学习' },
        { id: '1', name: '学习中' },
        { id: '2', name: '已学完' },
      ],
    },
    { key: 'typeIds', title: '课程分类', kind: 'several', chips: courseTypes },
  ],
  /** Exams that colleagues have handed in. */
  record: [
    {
      key: 'scope',
      title: '课程分类',
      kind: 'scope',
      send: ([dataPermission, ...users]) =>
        dataPermission ? { permission: { dataPermission, dataPermissions: users.join(',') } } : {},
    },
    results,
  ],
  /** Papers of one exam. */
  review: [results],
  /** Exams that can be taken. */
  online: [
    {
      key: 'status',
      title: '试卷状态',
      kind: 'one',
      chips: [
        { id: '1', name: '未开始' },
        { id: '2', name: '进行中' },
        { id: '3', name: '已结束' },
      ],
      send: numberOrNothing,
    },
  ],
} satisfies Record<string, FilterSection[]>
