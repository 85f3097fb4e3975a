/** Customers who are friends of the staff in WeCom. */
import dayjs from 'dayjs'
import type { Company } from '../../company.ts'
import { remember } from '../../memory.ts'
import { friendTags } from './tags.ts'

const MOST = 120
const ways = ['1', '2', '3', '4', '1', '9', '201', '202', '13', '10']
const tags = friendTags.flatMap(group => group.tags)

const after = (id: string, distance: bigint) => String(BigInt(id) + distance)
/** Of the friend that a contact is in WeCom. */
export const friendIdOf = (contactId: string): string => after(contactId, 500_001n)
/** People on WeChat are known there under other ids. */
export const phoneIdOf = (id: string): string => after(id, 20_000n)
/** Of the account on a colleague's work phone. */
export const accountIdOf = (userId: string): string => after(userId, 7n)

const writeFriends = ({ store, users }: Company) =>
  store
    .all('contacts')
    .slice(0, MOST)
    .map((contact, index) => {
      const customer = store.find(contact.columns.customerId)
      const owner = String(contact.columns.userId || contact.columns.creator)
      const colleague = users[index % users.length]!.id
      const createTime = dayjs()
        .subtract(index * 2, 'day')
        .format('YYYY-MM-DD HH:mm:ss')
      return {
        id: after(contact.id, 500_000n),
        friends: {
          id: friendIdOf(contact.id),
          name: store.nameOf(contact),
          avatar: `avatar/${contact.id}.svg`,
          type: index % 3 ? 1 : 2,
          gender: index % 7 ? 1 + (index % 2) : 0,
          crmContacts: index % 5 ? { id: contact.id, customerName: store.nameOf(customer) } : null,
          crmClue: null,
        },
        remark: `${store.nameOf(customer).slice(2, 6)}${store.nameOf(contact)}`,
        userIdList: index % 4 ? [owner] : [...new Set([owner, colleague])],
        tags: tags.filter((_, place) => (index + place * 3) % 8 === 0 || (index % 6 === 0 && place < 4)),
        addWay: ways[index % ways.length]!,
        traceState: String(index % 2),
        createTime,
        traceTime: dayjs(createTime)
          .add(index % 9, 'day')
          .format('YYYY-MM-DD HH:mm:ss'),
      }
    })

export const friendsOf = remember(writeFriends)

export type Friend = ReturnType<typeof writeFriends>[number]
