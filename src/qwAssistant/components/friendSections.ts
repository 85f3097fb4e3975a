/** What the lists of friends and groups can be narrowed and sorted by. */
import { wecomApi } from '@/api/wecom'
import { vocabulary, type Vocabulary } from '@/config/vocabulary'
import type { Chip, FilterSection } from '@/util/filters'

/** How a friend was added, by the codes of WeCom. */
export const addWays: Vocabulary<string> = vocabulary({
  0: '未知来源',
  1: '扫描二维码',
  2: '搜索手机号',
  3: '名片分享',
  4: '群聊',
  5: '手机通讯录',
  8: '安装第三方应用时自动添加的客服人员',
  9: '搜索邮箱',
  10: '视频号添加',
  11: '通过计划参与人添加',
  12: '通过会议参与人添加',
  13: '添加微信好友对应的企业微信',
  14: '通过智慧硬件专属客服添加',
  15: '通过上门服务客服添加',
  201: '内部成员共享',
  202: '管理员/负责人分配',
})

/** Journeys tell of two more. */
export const allAddWays = vocabulary({ ...addWays, 6: '微信联系人', 16: '通过获客链接添加' })

interface TagGroup {
  name: string
  tags?: Chip[]
}

/**
 * Flattens the tag groups into one list of chips, where each chip keeps the name of its group as
 * `group`. A reply without data gives an empty list, and a group that comes without `tags` adds
 * nothing.
 */
async function tags(): Promise<Chip[]> {
  const { data } = (await wecomApi.corpTagGroupList<TagGroup[]>()).data
  return (data ?? []).flatMap(({ name: group, tags = [] }) =>
    tags.map(({ id, name }) => ({ id, name, group })),
  )
}

/**
 * Callers choose a section by its property name here, not by its `key`: `raceState` stands for the
 * section whose key is `traceState`, and `source` for `addWay`. `satisfies` checks the shape and
 * still keeps these names for `SectionName`. Their order is the order of the returned filters.
 */
const sections = {
  unRepeat: {
    key: 'isUnRepeat',
    title: '是否去重',
    kind: 'one',
    always: true,
    chips: [
      { id: '1', name: '是' },
      { id: '0', name: '否' },
    ],
    start: ['0'],
    // Chip ids are strings, so '1' becomes true and '0' false. Where nothing is chosen, it is
    // false too.
    send: ([isWanted]) => ({ isUnRepeat: isWanted === '1' }),
  },
  gender: {
    key: 'gender',
    title: '性别',
    kind: 'several',
    chips: [
      { id: '1', name: '男' },
      { id: '2', name: '女' },
      { id: '0', name: '未知' },
    ],
    // The ids are sent as numbers: ['1', '0'] becomes [1, 0], and no choice an empty list.
    send: genders => ({ gender: genders.map(Number) }),
  },
  source: {
    key: 'addWay',
    title: '添加渠道',
    kind: 'several',
    chips: Object.entries(addWays).map(([id, name]) => ({ id, name })),
  },
  raceState: {
    key: 'traceState',
    title: '跟进状态',
    kind: 'several',
    chips: [
      { id: '0', name: '待跟进' },
      { id: '1', name: '跟进中' },
    ],
  },
  tag: { key: 'tagIds', title: '标签', kind: 'several', asTapped: true, chips: tags },
  date: {
    key: 'time',
    title: '创建时间',
    kind: 'range',
    isShort: true,
    firstYear: 2010,
    members: ['startTime', 'endTime'],
  },
} satisfies Record<string, FilterSection>

type SectionName = keyof typeof sections

/** Requests are told of all of them; those that are not shown stay empty. */
export const friendSections = (shown?: SectionName[]): FilterSection[] =>
  Object.entries<FilterSection>(sections).map(([name, section]) => ({
    ...section,
    // Without `shown` every section is shown; an empty list hides them all, as it is not the same
    // as none given.
    when: () => !shown || shown.includes(name as SectionName),
  }))

/**
 * `corpGroups` takes these over and drops `trace_time` by its id, so a changed id must be changed
 * there too.
 */
export const friendSorts: readonly Chip[] = [
  { id: 'create_date', name: '按时间排序' },
  { id: 'trace_time', name: '按最近跟进时间排序' },
  { id: 'initial', name: '按首字母排序' },
]
