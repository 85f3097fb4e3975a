/** Friends as each of the two books tells of them, and what colleagues do with them. */
import { textOf, type Routes, type StaffCall } from '../call.ts'
import { now } from '../crm/store.ts'
import { readValues } from '../crm/values.ts'
import { fileInfo } from '../files/index.ts'
import { passes, toPage, wantedValues } from '../paging.ts'
import { Said } from '../reply.ts'
import { usersInScope } from '../staff/index.ts'
import {
  bookOf,
  friendIn,
  inBook,
  linksOf,
  relationIn,
  tagList,
  tagsNamed,
  tell,
  valuesOf,
  type Book,
  type BookName,
  type FriendEvent,
  type Relation,
} from './book.ts'
import { accountIdOf, type Friend } from './seeds/friends.ts'

const newestFirst = (time: 'createTime' | 'traceTime') => (a: Friend, b: Friend) =>
  a[time] < b[time] ? 1 : -1

const orders: Record<string, (a: Friend, b: Friend) => number> = {
  create_date: newestFirst('createTime'),
  trace_time: newestFirst('traceTime'),
  initial: (a, b) => a.friends.name.localeCompare(b.friends.name, 'zh-CN'),
}

/** The work phone's own account. */
function accountOf({ company }: StaffCall, userId: string) {
  const { name, head } = company.users.find(({ id }) => id === userId)!
  return { id: accountIdOf(userId), userId, name: `青屿-${name}`, userName: name, avatar: head }
}

/** Those that all colleagues have given a friend. */
function tagsOf({ relations }: Book, friendsId: string) {
  const own = relations.filter(relation => relation.friendsId === friendsId)
  return tagsNamed(own.flatMap(({ tags }) => tags.map(({ id }) => id)))
}

/** Friends by their names, or by what the staff calls them. */
export function friendsPage(call: StaffCall, name: BookName = 'corp') {
  const { q, startTime, endTime, gender, tagIds, addWay, traceState, sortField } = call.fields
  const users = usersInScope(call)
  const genders = wantedValues(gender)
  const wantedTags = wantedValues(tagIds)
  const filters = { beginTime: startTime, endTime, addWay, traceState }
  const book = bookOf(call.company, name)
  const rows = book.friends
    .map(friend => ({ ...friend, tags: tagsOf(book, friend.friends.id) }))
    .filter(
      ({ friends, remark, userIdList, tags, ...columns }) =>
        (friends.name + remark).includes(textOf(q)) &&
        userIdList.some(id => users.has(id)) &&
        (!genders.length || genders.includes(String(friends.gender))) &&
        (!wantedTags.length || tags.some(({ id }) => wantedTags.includes(id))) &&
        passes(columns, filters),
    )
    .sort(orders[textOf(sortField)] ?? (() => 0))
  const page = toPage(rows, call)
  return {
    ...page,
    records: page.records.map(row => ({
      ...row,
      friendsId: row.friends.id,
      friends: friendWithLinks(call, book, row.friends.id),
      ...(name === 'wx' && { wxUserList: [accountOf(call, row.userIdList[0]!)] }),
    })),
  }
}

const friendWithLinks = (call: StaffCall, book: Book, id: unknown) => {
  const friend = friendIn(book, id)
  const known =
    book.name === 'corp' ? { externalUserId: `wm${id}` } : { wechatNum: `wx${friend.id.slice(-8)}` }
  return { ...friend, ...known, ...linksOf(call, book, friend.id) }
}

function shownRelation(call: StaffCall, book: Book, relation: Relation) {
  const { userId, tags, values: _values, ...columns } = relation
  const { name } = call.company.users.find(({ id }) => id === userId)!
  return book.name === 'corp'
    ? { ...columns, userId, user: { id: userId, name }, tags }
    : {
        ...columns,
        wxUserList: [accountOf(call, userId)],
        tagList: tags,
        friendsUserDetailVoList: valuesOf(call, book, relation),
      }
}

function record(call: StaffCall, book: Book) {
  // a customer's journey knows the friend alone
  const own = book.relations.find(({ friendsId }) => friendsId === call.path.id)
  const { id, userId, friendsId } = own ?? relationIn(book, call.path.id)
  return { id, userId, friendsId, friends: friendWithLinks(call, book, friendsId) }
}

const relations = (call: StaffCall, book: Book) =>
  book.relations
    .filter(({ friendsId }) => friendsId === call.query.friendsId)
    .map(relation => shownRelation(call, book, relation))

/** Links with the customer's records, and their ends. */
const linkEvents = ({ company }: StaffCall): FriendEvent[] =>
  company.store.events
    .filter(({ more }) => more.friendsId)
    .map(({ id, type, creator, createTime, objectType, objectName, more }) => ({
      id,
      type: type.startsWith('un_') ? 'remove_relation_crm' : 'relation_crm',
      friendsId: textOf(more.friendsId),
      creator,
      createTime,
      associateType: objectType,
      associateName: objectName,
    }))

function events(call: StaffCall, book: Book) {
  const asked = { ...call.query, ...call.fields }
  const friendsId = asked.friendsId ?? asked.objectId
  const types = wantedValues(asked.type)
  return [...linkEvents(call), ...book.events]
    .filter(event => event.friendsId === friendsId && (!types.length || types.includes(event.type)))
    .sort((a, b) => b.createTime.localeCompare(a.createTime))
    .map(event => {
      const { name = '' } = call.company.users.find(({ id }) => id === event.creator) ?? {}
      return { ...event, creatorData: { name }, ...(book.name === 'wx' && { userData: { name } }) }
    })
}

function follow(call: StaffCall, book: Book) {
  const { friendsUserId, objectId, follow } = call.fields
  const { content, uploadFileIds } = Object(follow)
  const relation = book.relations.find(({ id }) => id === friendsUserId)
  const files = wantedValues(uploadFileIds).map(id => fileInfo(call.world, id))
  const { id } = friendIn(book, relation?.friendsId ?? objectId)
  const friend = book.friends.find(({ friends }) => friends.id === id)!
  Object.assign(friend, { traceState: '1', traceTime: now() })
  tell(book, call, id, {
    type: 'follow',
    follow: { content, uploadFileVoList: files },
  })
}

function saveValues(call: StaffCall, book: Book) {
  const relation = relationIn(book, call.fields.id)
  const before = relation.values
  relation.values = readValues(call.fields.corpFriendsUserDetailList, before)
  const defineFormIds = Object.keys(relation.values).filter(
    id => (relation.values[id] ?? '') !== (before[id] ?? ''),
  )
  if (defineFormIds.length)
    tell(book, call, relation.friendsId, { type: 'modify_user', content: { defineFormIds } })
  return new Said('保存成功')
}

function saveTags(call: StaffCall, book: Book) {
  const { friendsUserId, tagIds } = call.query
  const relation = relationIn(book, friendsUserId ?? call.fields.id)
  const ids = wantedValues(tagIds?.split(',') ?? call.fields.tagIds)
  const added = ids.filter(id => !relation.tags.some(tag => tag.id === id))
  relation.tags = tagsNamed(ids)
  if (added.length) tell(book, call, relation.friendsId, { type: 'add_tag', content: { tagIds: added } })
  return new Said('保存成功')
}

function removeTag(call: StaffCall, book: Book) {
  const { friendsUserId, tagId } = call.query
  const relation = relationIn(book, friendsUserId)
  relation.tags = relation.tags.filter(({ id }) => id !== tagId)
  tell(book, call, relation.friendsId, { type: 'remove_tag', content: { tagId } })
}

const corp = inBook('corp')
const wx = inBook('wx')

const definitions = (_call: StaffCall, { form }: Book) => ({
  defineFormList: form.fields,
  formStyleList: [form.style],
})

export const friendRoutes: Routes = {
  'GET /system/defineForm/listToCorp': corp(definitions),
  'GET /system/defineForm/listToPhoneWx': wx(definitions),
  'GET /corp/corpTag/listAll': tagList,

  'POST /corp/corpFriendsUser/page': call => friendsPage(call),
  'GET /corp/corpFriends/findById': corp((call, book) => {
    const friend = friendWithLinks(call, book, call.query.id)
    const { userId } = book.relations.find(({ friendsId }) => friendsId === friend.id)!
    return { ...friend, friendsId: friend.id, userId }
  }),
  'GET /corp/corpFriends/listByFriendsId': corp(relations),
  'GET /corp/corpFriends/:id{\\d+}': corp(record),
  'GET /corp/corpFriendsUserDetail/listByFriendsUserId': corp((call, book) =>
    valuesOf(call, book, relationIn(book, call.query.friendsUserId)),
  ),
  'POST /corp/corpFriendsUserDetail/batchUpdate': corp(saveValues),
  'GET /corp/corpEvent/listByFriendsId': corp(events),
  'POST /corp/corpEvent/reviewSave': corp(follow),
  'GET /corp/corpFriendsUserTag/batchSave': corp(saveTags),
  'DELETE /corp/corpFriendsUserTag/delete': corp(removeTag),

  'POST /phone/wxFriendsUser/page': call => friendsPage(call, 'wx'),
  'GET /phone/wxFriendsUser/listByFriendsId': wx(relations),
  'GET /phone/wxFriendsUser/:id{\\d+}': wx(record),
  'POST /phone/wxFriendsUserDetail/batchUpdate': wx(saveValues),
  'POST /phone/event/list': wx(events),
  'POST /phone/event/reviewSave': wx(follow),
  'POST /phone/wxFriendsUserTag/batchSave': wx(saveTags),
  'DELETE /phone/wxFriendsUserTag/delete/': wx(removeTag),
}
