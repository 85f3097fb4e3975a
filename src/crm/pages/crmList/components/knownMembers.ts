/** Lists of money, whose servers take some of the choices only. */
import type { ListQuery } from '@/common/reply'

const shared = [
  'current',
  'size',
  'q',
  'beginTime',
  'endTime',
  'moneyMin',
  'moneyMax',
  'dataPermission',
  'typeDataPermission',
  'dataPermissions',
  'ticketTemplateId',
  'permission',
]

/** What of the request such a list understands: what all of them do, and its own. */
export const knownMembers = (query: ListQuery, own: readonly string[]): ListQuery =>
  Object.fromEntries([...shared, ...own].filter(name => name in query).map(name => [name, query[name]]))
