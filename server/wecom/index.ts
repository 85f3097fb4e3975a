/** The friends in chat apps, and how they are marked. */
import type { Area } from '../admission.ts'
import { textOf, type StaffCall } from '../call.ts'
import { toPage } from '../paging.ts'
import { writeFriends } from './seeds/friends.ts'
import { friendTags, groupTags } from './seeds/tags.ts'

/** Friends by their names, or by those of their companies. */
export function friendsPage(call: StaffCall) {
  const q = textOf(call.fields.q)
  return toPage(
    writeFriends(call.company).filter(({ friends, remark }) => (friends.name + remark).includes(q)),
    call,
  )
}

export const wecom: Area = {
  staff: {
    'GET /corp/corpTagGroup/list': () => friendTags,
    'GET /corp/corpTagFriendsGroup/list': () => groupTags,
    'POST /corp/corpFriendsUser/page': friendsPage,
  },
}
