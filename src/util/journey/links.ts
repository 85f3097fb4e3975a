/** Where the names in an entry lead. */
import { recordAddress } from '@/config/records'
import type { Address } from '@/config/screens'
import { crmType } from '@/config/statuses'
import type { Params } from '@/shell/address'
import { matchingName } from '../list'
import type { CrmEvent } from './event'
import { formatTime_ } from '../time'

export interface EventLink {
  address: Address
  query: Params
}

/** Clues and customers are named, but not opened: most of their entries stand in their own journey. */
const opened = [
  'agent',
  'deputy',
  'contacts',
  'contract',
  'invoice',
  'arrival',
  'ticket',
  'opportunity',
  'collection',
  'plan',
  'quotation',
  'quotation_particular',
]

export function toDetail(objectType = '', id = ''): EventLink | undefined {
  const kind = objectType === 'create_schedule' ? 'schedule' : objectType
  const address = kind === 'schedule' || opened.includes(kind) ? recordAddress(kind) : undefined
  return address && id ? { address, query: { id } } : undefined
}

const isChat = ({ type }: CrmEvent) => type === 'corp_message' || type === 'wx_message'

/** The chat that an entry tells of. */
export function toHref(event: CrmEvent): EventLink | undefined {
  if (!isChat(event)) return undefined
  const { associateId: id, creator, wxId, createTime } = event
  return event.type === 'wx_message'
    ? {
        address: '/qwAssistant/pages/wx/messageRecord',
        query: { userId: wxId, friends: id, id, typeId: 'wx' },
      }
    : {
        address: '/qwAssistant/pages/goodFriend/messageRecord',
        query: { userId: creator, friends: id, id, time: formatTime_(createTime), typeId: 'customerFriend' },
      }
}

const unnamed = ['customer', 'ticket', 'schedule']

/** The record that stands at the foot of an entry; of a chat the related one is a friend, and no record. */
export function recordOf(event: CrmEvent): { kind: string; name: string; link?: EventLink } | undefined {
  const { objectType = '', objectId, objectName, associateId, associateName } = event
  const [name, id] =
    associateId && associateName && !isChat(event) ? [associateName, associateId] : [objectName, objectId]
  if (unnamed.includes(objectType) || !name) return undefined
  return { kind: matchingName(objectType, [...crmType]) ?? '', name, link: toDetail(objectType, id) }
}
