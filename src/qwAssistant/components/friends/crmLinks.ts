/** The customer's records that a friend is linked to, and what can be done about each. */
export type LinkKind = 'clue' | 'contacts' | 'customer'

interface LinkedRecord {
  id?: string
  name?: string
  customerId?: string
  customerName?: string
}

export interface FriendLinks {
  /** The record that the friend is bound to. */
  objectId?: string | null
  objectType?: string | null
  crmClue?: (LinkedRecord & { contactsId?: string; contactsName?: string }) | null
  crmContacts?: LinkedRecord | null
}

export interface CrmLink {
  kind: LinkKind
  label: string
  /** The record, where there is one. */
  id?: string
  name?: string
  canAdd: boolean
  canUntie: boolean
}

/** A friend is bound to one record at most; `bindsCustomers` is a setting of the company. */
export function crmLinks(friend: FriendLinks, bindsCustomers: boolean): CrmLink[] {
  const { objectId, objectType, crmClue: clue, crmContacts } = friend
  const contact = crmContacts ?? (clue?.contactsId ? { id: clue.contactsId, name: clue.contactsName } : null)
  const holder = crmContacts ?? clue
  const links: (CrmLink & { isShown: boolean })[] = [
    {
      kind: 'clue',
      label: '关联线索',
      id: clue?.id,
      name: clue?.name,
      canAdd: !clue?.id && !contact,
      canUntie: Boolean(clue?.id),
      isShown: !objectId || objectType === 'clue',
    },
    {
      kind: 'contacts',
      label: '关联联系人',
      id: contact?.id,
      name: contact?.name,
      canAdd: !contact?.id && !clue,
      canUntie: Boolean(contact?.id && crmContacts),
      isShown: !objectId || objectType === 'contacts',
    },
    {
      kind: 'customer',
      label: '关联客户',
      id: holder?.customerId,
      name: holder?.customerName,
      canAdd: !holder && bindsCustomers,
      canUntie: objectType === 'customer',
      isShown: objectType !== 'clue',
    },
  ]
  return links.filter(({ isShown }) => isShown).map(({ isShown: _isShown, ...link }) => link)
}
