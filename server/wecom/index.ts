/** The friends in chat apps, and how they are marked. */
import type { Area } from '../admission.ts'
import { textOf, type StaffCall } from '../call.ts'
import { passes, toPage, wantedValues } from '../paging.ts'
import { usersInScope } from '../staff/index.ts'
import { aiRoutes } from './ai.ts'
import { allottedRoutes } from './allotted.ts'
import { libraryRoutes } from './library.ts'
import { friendsOf, type Friend } from './seeds/friends.ts'
import { friendTags, groupTags } from './seeds/tags.ts'

const newestFirst = (time: 'createTime' | 'traceTime') => (a: Friend, b: Friend) =>
  a[time] < b[time] ? 1 : -1

const orders: Record<string, (a: Friend, b: Friend) => number> = {
  create_date: newestFirst('createTime'),
  trace_time: newestFirst('traceTime'),
  initial: (a, b) => a.friends.name.localeCompare(b.friends.name, 'zh-CN'),
}

/** Friends by their names, or by what the staff calls them. */
export function friendsPage(call: StaffCall) {
  const { q, startTime, endTime, gender, tagIds, addWay, traceState, sortField } = call.fields
  const { dataPermission, dataPermissions } = call.query
  const users = usersInScope(call, dataPermission || call.me.scope)
  const colleagues = wantedValues(dataPermissions?.split(','))
  const genders = wantedValues(gender)
  const wantedTags = wantedValues(tagIds)
  const filters = { beginTime: startTime, endTime, addWay, traceState }
  const rows = friendsOf(call.company)
    .filter(
      ({ friends, remark, userIdList, tags, ...columns }) =>
        (friends.name + remark).includes(textOf(q)) &&
        userIdList.some(id => users.has(id) && (!colleagues.length || colleagues.includes(id))) &&
        (!genders.length || genders.includes(String(friends.gender))) &&
        (!wantedTags.length || tags.some(({ id }) => wantedTags.includes(id))) &&
        passes(columns, filters),
    )
    .sort(orders[textOf(sortField)] ?? (() => 0))
  return toPage(rows, call)
}

/** WeCom has ids of its own: wmSample001 is the first friend. */
const findFriend = ({ company, query }: StaffCall) =>
  friendsOf(company)[Number(query.externalUserId?.replace(/\D/g, '')) - 1]?.friends

export const wecom: Area = {
  staff: {
    'GET /corp/corpFriends/findByExternalUserId': findFriend,
    'GET /corp/corpTagGroup/list': () => friendTags,
    'GET /corp/corpTagFriendsGroup/list': () => groupTags,
    'POST /corp/corpFriendsUser/page': friendsPage,
    ...libraryRoutes,
    ...aiRoutes,
    ...allottedRoutes,
  },
}
