/** The chat apps: friends and groups, what was said there, and what can be sent. */
import type { Area } from '../admission.ts'
import type { StaffCall } from '../call.ts'
import { aiRoutes } from './ai.ts'
import { allottedRoutes } from './allotted.ts'
import { archiveRoutes } from './archives.ts'
import { friendRoutes } from './friends.ts'
import { groupRoutes } from './groups.ts'
import { libraryRoutes, openLibraryRoutes } from './library.ts'
import { friendsOf } from './seeds/friends.ts'
import { friendTags, groupTags } from './seeds/tags.ts'

/** WeCom has ids of its own: wmSample001 is the first friend. */
const findFriend = ({ company, query }: StaffCall) =>
  friendsOf(company)[Number(query.externalUserId?.replace(/\D/g, '')) - 1]?.friends

/** What the app shows to the client of WeCom, so that it may use it. The sample company has no agent there. */
const signature = () => ({
  corpid: 'wwSample',
  agentid: '1000002',
  noncestr: 'sample',
  timestamp: Math.floor(Date.now() / 1000),
  signature: 'sample',
})

export const wecom: Area = {
  everybody: openLibraryRoutes,
  staff: {
    'GET /corp/corpFriends/findByExternalUserId': findFriend,
    'GET /system/corpInform/jsTicket': signature,
    'GET /system/corpInform/jsSdk': signature,
    'GET /corp/corpTagGroup/list': () => friendTags,
    'GET /corp/corpTagFriendsGroup/list': () => groupTags,
    ...friendRoutes,
    ...groupRoutes,
    ...archiveRoutes,
    ...libraryRoutes,
    ...aiRoutes,
    ...allottedRoutes,
  },
}
