/** Chats with several customers, and who takes part in them. */
import { textOf, type Routes, type StaffCall } from '../call.ts'
import { passes, toPage, wantedValues } from '../paging.ts'
import { Said } from '../reply.ts'
import { usersInScope } from '../staff/index.ts'
import { groupIn, inBook, tagsNamed, type Book, type Group } from './book.ts'

function shownGroup({ me, company }: StaffCall, book: Book, group: Group) {
  const { members, tags, ...columns } = group
  const owner = members.find(({ userId }) => userId === group.ownerUserId)!
  const ofStaff = members.filter(({ type }) => type === 1).length
  const common = {
    ...columns,
    tags,
    tagIds: tags.map(({ id }) => id),
    isMember: members.some(({ userId }) => userId === me.id),
  }
  return book.name === 'corp'
    ? {
        ...common,
        totalNum: members.length,
        ownerUser: owner,
        userIdList: company.users.flatMap(({ id }) =>
          members.some(({ userId }) => userId === id) ? id : [],
        ),
      }
    : {
        ...common,
        tagList: tags,
        owner,
        memberCount: { totalNum: members.length, userNum: ofStaff, friendsNum: members.length - ofStaff },
      }
}

function page(call: StaffCall, book: Book) {
  const { q, startTime, endTime } = call.fields
  const users = usersInScope(call)
  const rows = book.groups
    .filter(
      ({ name, ownerUserId, createTime }) =>
        name.includes(textOf(q)) &&
        users.has(ownerUserId) &&
        passes({ createTime }, { beginTime: startTime, endTime }),
    )
    .sort((a, b) => (call.fields.sortField === 'initial' ? a.name.localeCompare(b.name, 'zh-CN') : 0))
  return toPage(
    rows.map(group => shownGroup(call, book, group)),
    call,
  )
}

function members(call: StaffCall, book: Book) {
  const { friendsGroupId, q } = call.fields
  const rows = groupIn(book, friendsGroupId).members.filter(({ name }) => name.includes(textOf(q)))
  // only WeCom tells customers from staff
  const shown = rows.map(({ type, ...member }) => ({
    ...member,
    type: book.name === 'corp' ? type : undefined,
  }))
  return toPage(shown, call)
}

const groupsOfFriend = (call: StaffCall, book: Book) =>
  book.groups
    .filter(({ members }) => members.some(({ userId }) => userId === call.query.friendsId))
    .map(group => shownGroup(call, book, group))

function saveTags({ query, fields }: StaffCall, book: Book) {
  const group = groupIn(book, query.friendsGroupId ?? fields.id)
  group.tags = tagsNamed(wantedValues(query.tagIds?.split(',') ?? fields.tagIds))
  return new Said('保存成功')
}

function removeTag({ query }: StaffCall, book: Book) {
  const group = groupIn(book, query.friendsGroupId)
  group.tags = group.tags.filter(({ id }) => id !== query.tagId)
}

const corp = inBook('corp')
const wx = inBook('wx')

const one = (call: StaffCall, book: Book) => shownGroup(call, book, groupIn(book, call.path.id))

export const groupRoutes: Routes = {
  'POST /corp/corpFriendsGroup/page': corp(page),
  'GET /corp/corpFriendsGroup/listByFriendsId': corp(groupsOfFriend),
  'GET /corp/corpFriendsGroup/findByChatId': corp(({ query }, { groups }) =>
    groups.find(({ chatId }) => chatId === query.chatId),
  ),
  'GET /corp/corpFriendsGroup/:id{\\d+}': corp(one),
  'POST /corp/corpFriendsGroupMember/page': corp(members),
  'GET /corp/corpFriendsGroupMember/listByGroupIdHaveIsDeleted': corp(
    ({ query }, book) => groupIn(book, query.friendsGroupId).members,
  ),
  'GET /corp/corpFriendsGroupTag/listByFriendsGroupId': corp(
    ({ query }, book) => groupIn(book, query.friendsGroupId).tags,
  ),
  'GET /corp/corpFriendsGroupTag/batchSave': corp(saveTags),
  'DELETE /corp/corpFriendsGroupTag/delete': corp(removeTag),

  'POST /phone/wxFriendsGroup/page': wx(page),
  'GET /phone/wxFriendsGroup/listByFriendsId': wx(groupsOfFriend),
  'GET /phone/wxFriendsGroup/:id{\\d+}': wx(one),
  'POST /phone/wxFriendsGroupMember/pageByGroupId': wx(members),
  'POST /phone/wxFriendsGroupTag/batchSave': wx(saveTags),
  'DELETE /phone/wxFriendsGroupTag/delete/': wx(removeTag),
}
