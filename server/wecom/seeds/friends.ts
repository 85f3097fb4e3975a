/** Customers who are friends of the staff in WeCom. */
import type { Company } from '../../company.ts'

export const writeFriends = ({ store }: Company) =>
  store
    .all('contacts')
    .slice(0, 40)
    .map((contact, index) => ({
      id: String(BigInt(contact.id) + 500_000n),
      friends: {
        id: String(BigInt(contact.id) + 500_001n),
        name: store.nameOf(contact),
        avatar: `avatar/${contact.id}.svg`,
        type: index % 3 ? 1 : 2,
      },
      remark: store.nameOf(store.find(contact.columns.customerId)),
    }))
