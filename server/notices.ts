/** Notices to the user: of the messages tab, and of the records that the user follows. */
import type { Routes, StaffCall } from './call.ts'
import { textOf } from './call.ts'
import { toPage, wantedValues } from './paging.ts'
import { writeNotices, type Notice } from './seeds/notices.ts'

/** Each user's own, written when they are first asked for. */
function noticesOf({ world, me, company }: StaffCall): Notice[] {
  // An existing list is stored again unchanged; only the first request writes one. From then on
  // the routes share the same notice objects, so a mark set by one shows in the others.
  const notices = world.notices.get(me.id) ?? writeNotices(company, me)
  world.notices.set(me.id, notices)
  return notices
}

/**
 * Filtering copies the array but not the notices, so marking the result as read changes the stored
 * ones.
 */
const general = (call: StaffCall) => noticesOf(call).filter(notice => !notice.isAttention)
const attention = (call: StaffCall) => noticesOf(call).filter(notice => notice.isAttention)

/** An empty text stands for both read and unread. */
const isWanted =
  ({ fields }: StaffCall) =>
  (notice: Notice) => {
    // The text '0' is truthy, so it does filter and keeps the unread, while an empty text skips
    // the test.
    const isRead = textOf(fields.isRead)
    const types = wantedValues(fields.objectType)
    return (
      (!isRead || notice.isRead === Number(isRead)) &&
      (!fields.associateType || notice.associateType === fields.associateType) &&
      (types.length === 0 || types.includes(notice.objectType))
    )
  }

const markRead = (notices: Notice[]) => notices.forEach(notice => (notice.isRead = 1))

function drop(call: StaffCall, isDropped: (notice: Notice) => boolean) {
  // A new array takes the place of the old one, so a list fetched before this call still holds the
  // dropped notices.
  call.world.notices.set(
    call.me.id,
    noticesOf(call).filter(notice => !isDropped(notice)),
  )
}

function attentionCount(call: StaffCall) {
  // Of the filters only `isRead` is kept. With `objectType` left in, asking for one type would
  // bring the counts of the others to 0.
  const notices = attention(call).filter(isWanted({ ...call, fields: { isRead: call.fields.isRead } }))
  // A notice of a type outside the five below counts in `allCount` alone, so the total may exceed
  // the sum of the counts.
  const count = (type: string) => notices.filter(({ objectType }) => objectType === type).length
  return {
    allCount: notices.length,
    ...Object.fromEntries(
      ['customer', 'contacts', 'opportunity', 'clue', 'schedule'].map(type => [`${type}Count`, count(type)]),
    ),
  }
}

/**
 * Marking and deleting by id search both kinds of notices, and an id that matches nothing changes
 * nothing. The other routes keep to one kind.
 */
export const noticeRoutes: Routes = {
  'GET /system/consoleMessage/unReadCount': call => general(call).filter(notice => !notice.isRead).length,
  'POST /system/consoleMessage/page': call => toPage(general(call).filter(isWanted(call)), call),
  'POST /system/consoleMessage/attentionPage': call => toPage(attention(call).filter(isWanted(call)), call),
  'POST /system/consoleMessage/attentionCount': attentionCount,
  'POST /system/consoleMessage/read': call =>
    markRead(noticesOf(call).filter(notice => notice.id === call.fields.id)),
  'POST /system/consoleMessage/readAll': call => markRead(general(call)),
  'POST /system/consoleMessage/readAllAttention': call => markRead(attention(call)),
  'DELETE /system/consoleMessage/deleteAll': call => drop(call, notice => !notice.isAttention),
  'DELETE /system/consoleMessage': call => drop(call, notice => notice.id === textOf(call.body)),
}
