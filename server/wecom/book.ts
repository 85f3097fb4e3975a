/** Friends and groups of the staff. There are two books of one kind: that of WeCom and that of the work phones. */
import { textOf, type StaffCall } from '../call.ts'
import type { Company } from '../company.ts'
import { createForm, type Form } from '../crm/forms.ts'
import { radio, text, textarea } from '../crm/seeds/fields.ts'
import { now, type Row } from '../crm/store.ts'
import { sentValue } from '../crm/values.ts'
import { remember } from '../memory.ts'
import { Refusal } from '../reply.ts'
import { friendsOf, phoneIdOf, type Friend } from './seeds/friends.ts'
import { groupNames } from './seeds/groups.ts'
import type { ArchivedMessage, Speaker } from './seeds/messages.ts'
import { friendTags, groupTags } from './seeds/tags.ts'

export type BookName = 'corp' | 'wx'

interface Tag {
  id: string
  name: string
}

/** A friend as one colleague has them. */
export interface Relation {
  id: string
  friendsId: string
  userId: string
  remark: string
  mobile: string
  addWay: string
  createTime: string
  /** 4: the friend has gone. */
  trackState: number
  tags: Tag[]
  /** Of the company's own fields. */
  values: Record<string, string>
}

export interface Member extends Speaker {
  userId: string
  /** 1: of the staff, 2: a customer. */
  type: 1 | 2
  joinTime: string
}

export interface Group {
  id: string
  chatId: string
  name: string
  ownerUserId: string
  status: number
  createTime: string
  notice: string
  tags: Tag[]
  members: Member[]
}

export interface FriendEvent {
  id: string
  friendsId: string
  type: string
  creator: string
  createTime: string
  [member: string]: unknown
}

const allTags: Tag[] = [...friendTags, ...groupTags].flatMap(({ tags }) => tags)
export const tagList = () => allTags
export const tagsNamed = (ids: readonly string[]) => allTags.filter(({ id }) => ids.includes(id))

const fields = {
  fields: [
    radio('role', '决策角色', ['决策人', '使用人', '采购']),
    text('hobby', '兴趣爱好'),
    textarea('note', '沟通要点'),
  ],
}

const onPhone = ({ id, friends, ...friend }: Friend): Friend => ({
  ...friend,
  id: phoneIdOf(id),
  friends: { ...friends, id: phoneIdOf(friends.id) },
})

function writeRelations(friends: Friend[], { newId, users }: Company): Relation[] {
  return friends.flatMap((friend, place) =>
    friend.userIdList.map((userId, index) => ({
      id: index ? newId() : friend.id,
      friendsId: friend.friends.id,
      userId,
      remark: index
        ? `${friend.friends.name}（${users.find(({ id }) => id === userId)?.name}）`
        : friend.remark,
      mobile: place % 4 ? String(13600000000 + place * 7919) : '',
      addWay: friend.addWay,
      createTime: friend.createTime,
      trackState: place % 9 === 5 ? 4 : 1,
      tags: index ? [] : friend.tags,
      values: {},
    })),
  )
}

function writeGroups(friends: Friend[], { newId, users }: Company): Group[] {
  const staff = users.map(({ id, name, head }): Speaker => ({ id, name, avatar: head }))
  const customers = friends.map(({ friends: { id, name, avatar } }): Speaker => ({ id, name, avatar }))
  return groupNames.map((name, index) => {
    const createTime = friends[index % friends.length]!.createTime
    const member =
      (type: Member['type']) =>
      (person: Speaker): Member => ({ ...person, id: newId(), userId: person.id, type, joinTime: createTime })
    const owner = index % 3 ? staff[index % staff.length]! : staff[0]!
    const colleagues = staff.filter(({ id }) => id !== owner.id).slice(0, 2)
    return {
      id: newId(),
      chatId: `wrSample${String(index + 1).padStart(3, '0')}`,
      name,
      ownerUserId: owner.id,
      status: index % 8 === 7 ? 1 : 0,
      createTime,
      notice:
        index % 4 === 3 ? '' : '群内只讨论项目进度，报价与合同请单独联系。\n设备异常请附照片和报警代码。',
      tags: groupTags.flatMap(({ tags }) => tags).filter((_, place) => (index + place) % 2 === 0),
      members: [
        ...[owner, ...colleagues].map(member(1)),
        ...customers.slice(index, index + 4 + ((index * 7) % 20)).map(member(2)),
      ],
    }
  })
}

function createBook(company: Company, name: BookName) {
  const { newId, users } = company
  const friends = friendsOf(company).map(name === 'corp' ? friend => ({ ...friend }) : onPhone)
  const relations = writeRelations(friends, company)
  // those whose customer is known are linked to their contact, who tells it too
  for (const { friends: friend } of name === 'corp' ? friends : []) {
    const contact = company.store.rows.get(friend.crmContacts?.id ?? '')
    if (contact && !contact.columns.corpFriendsId)
      Object.assign(contact.columns, { corpFriendsId: friend.id, corpFriendsName: friend.name })
  }
  const form: Form = createForm(name === 'corp' ? 'friends' : 'wx_friends', fields, newId)
  const [role, hobby] = form.fields
  for (const [index, { values }] of relations.entries()) {
    if (index % 3 === 0) values[role!.id] = role!.formOptionVoList[index % 2]!.identification
    if (index % 4 === 0) values[hobby!.id] = '徒步、摄影'
  }
  const events: FriendEvent[] = relations.flatMap(({ friendsId, userId, createTime, addWay, tags }) => {
    const event = { friendsId, creator: userId, createTime }
    const { name: friendName } = friends.find(({ friends }) => friends.id === friendsId)!.friends
    const userName = users.find(({ id }) => id === userId)?.name
    const added =
      name === 'corp'
        ? { type: 'create', userName, friends: { name: friendName }, content: { addWay } }
        : { type: 'build', associateName: userName, objectName: friendName }
    return [
      ...(tags.length
        ? [{ ...event, id: newId(), type: 'add_tag', content: { tagIds: tags.map(({ id }) => id) } }]
        : []),
      { ...event, id: newId(), ...added },
    ]
  })
  return {
    name,
    friends,
    relations,
    groups: writeGroups(friends, company),
    form,
    events,
    archives: new Map<string, ArchivedMessage[]>(),
  }
}

export type Book = ReturnType<typeof createBook>

const books = {
  corp: remember((company: Company) => createBook(company, 'corp')),
  wx: remember((company: Company) => createBook(company, 'wx')),
}
export const bookOf = (company: Company, name: BookName): Book => books[name](company)

const found = <Item>(item: Item | undefined): Item => {
  if (!item) throw new Refusal(500, '数据不存在或已被删除')
  return item
}
export const friendIn = ({ friends }: Book, id: unknown) =>
  found(friends.find(friend => friend.friends.id === id)).friends
export const relationIn = ({ relations }: Book, id: unknown) =>
  found(relations.find(relation => relation.id === id))
export const groupIn = ({ groups }: Book, id: unknown) => found(groups.find(group => group.id === id))

export const tell = (book: Book, { company, me }: StaffCall, friendsId: string, event: object) =>
  book.events.unshift({
    id: company.newId(),
    type: '',
    ...event,
    friendsId,
    creator: me.id,
    createTime: now(),
  })

/** What of the customer's records a friend is linked to. */
export function linksOf({ company: { store } }: StaffCall, book: Book, friendsId: string) {
  const column = `${book.name}FriendsId`
  const linked = [...store.rows.values()].find(({ columns }) => columns[column] === friendsId)
  const named = (row?: Row) => ({ id: row?.id, name: row && store.nameOf(row) })
  if (!linked) return { objectId: '', objectType: '', crmClue: null, crmContacts: null }
  const isCustomer = linked.table.name === 'customer'
  const customer = isCustomer ? linked : store.rows.get(textOf(linked.columns.customerId))
  const link = {
    ...(!isCustomer && named(linked)),
    customerId: customer?.id,
    customerName: named(customer).name,
  }
  const isClue = linked.table.name === 'clue'
  return {
    objectId: linked.id,
    objectType: linked.table.type,
    crmClue: isClue ? link : null,
    crmContacts: isClue ? null : link,
  }
}

/** The values of the company's own fields, as a detail list. */
export const valuesOf = ({ company }: StaffCall, { form }: Book, { id, values }: Relation) =>
  form.fields
    .filter(field => field.id in values)
    .map((field, index) => ({
      id: String(BigInt(id) + BigInt(index) + 1n),
      defineFormId: field.id,
      defineFormContent: sentValue(company.store, field, values[field.id]),
      defineFormVo: field,
    }))

/** Makes the handlers of one of the books. */
export const inBook =
  (name: BookName) =>
  (handler: (call: StaffCall, book: Book) => unknown) =>
  (call: StaffCall): unknown =>
    handler(call, bookOf(call.company, name))
