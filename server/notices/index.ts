/** Notices to the user: of the messages tab, and of the records that the user follows. */
import type { Area } from '../admission.ts'
import { textOf, type StaffCall } from '../call.ts'
import type { Company, User } from '../company.ts'
import { now } from '../crm/store.ts'
import { mayFind } from '../crm/tables.ts'
import type { Process, Step } from '../flow/engine.ts'
import { remember } from '../memory.ts'
import { toPage, wantedValues } from '../paging.ts'
import { writeNotices, type Notice } from './seeds.ts'
import { endNotice, taskNotice, type Told } from './tasks.ts'

const memoryOf = remember<User, { notices?: Notice[] }>(() => ({}))

/** Each user's own, written when they are first asked for. */
const noticesOf = ({ company, me }: { company: Company; me: User }): Notice[] =>
  (memoryOf(me).notices ??= writeNotices(company, me))

/** Puts a notice on top for those users, unless it leads to a kind of record that they have no right to. */
export function tell(company: Company, userIds: string[], notice: Told): void {
  const type = textOf(notice.jsonStr.type)
  for (const me of company.users.filter(user => userIds.includes(user.id) && mayFind(user, type)))
    noticesOf({ company, me }).unshift({
      ...notice,
      id: company.newId(),
      createTime: now(),
      isRead: 0,
      objectType: '',
      isAttention: false,
    })
}

/** Everybody who may handle a task hears of it. */
export const tellOfTask = (
  company: Company,
  ...[process, step, urgedBy]: Parameters<typeof taskNotice>
): void => tell(company, step.candidates, taskNotice(process, step, urgedBy))

/** Who has ended it knows. */
export function tellOfEnd(
  company: Company,
  process: Process,
  turn: 'agreed' | 'refused',
  { by, comment }: Step,
): void {
  const { starter, plan } = process
  // the rows of a ticket have no screen of their own
  const hasScreen = plan.systemType !== 'ticket' || plan.objectType === 'ticket'
  if (hasScreen && starter.id !== by?.id) tell(company, [starter.id], endNotice(process, turn, comment))
}

const general = (call: StaffCall) => noticesOf(call).filter(notice => !notice.isAttention)
const attention = (call: StaffCall) => noticesOf(call).filter(notice => notice.isAttention)

/** An empty text stands for both read and unread. */
const isWanted =
  ({ fields }: StaffCall) =>
  (notice: Notice) => {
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
  memoryOf(call.me).notices = noticesOf(call).filter(notice => !isDropped(notice))
}

function attentionCount(call: StaffCall) {
  const notices = attention(call).filter(isWanted({ ...call, fields: { isRead: call.fields.isRead } }))
  const count = (type: string) => notices.filter(({ objectType }) => objectType === type).length
  return {
    allCount: notices.length,
    ...Object.fromEntries(
      ['customer', 'contacts', 'opportunity', 'clue', 'schedule'].map(type => [`${type}Count`, count(type)]),
    ),
  }
}

export const notices: Area = {
  staff: {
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
  },
}
