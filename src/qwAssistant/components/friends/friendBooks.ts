/** Friends as the two chat apps keep them: in WeCom, and on the work phones. The screens are the same. */
import { wecomApi } from '@/api/wecom'
import { bodyOf, bySuccess, hasWorked, type Envelope, type Reply } from '@/common/reply'
import type { Address } from '@/config/screens'
import { readRows } from '@/mixins/server/loaded'
import type { FormStyleVo } from '@/util/defineForm/layout'
import type { DefineFormContentVo, DefineFormVo } from '@/util/defineForm/model'
import { faceOf, type ChatPerson } from '@/util/chatMessage'
import type { Chip } from '@/util/filters'
import { addWays } from '../friendSections'
import type { Group, Tag } from '../groups/groupBooks'
import type { FriendLinks } from './crmLinks'
import type { FriendEvent } from './friendEvents'

export interface FriendProfile extends ChatPerson, FriendLinks {
  id: string
  /** In WeCom. 1: a user of WeChat, else one of WeCom. */
  type?: number
  externalUserId?: string
}

export interface Friend {
  id: string
  /** The friend's own id; the record's may be that of a colleague's friendship. */
  friendsId: string
  /** The colleague to whom the record belongs. */
  userId?: string
  friends: FriendProfile
}

/** A friend as one colleague has them. */
export interface Relation {
  id: string
  friendsId: string
  /** The colleague, and the account that has the friend. */
  userId: string
  accountId: string
  name: string
  tags: Tag[]
  remark?: string
  mobile?: string
  addWay?: number | string
  createTime?: string
  /** 4: the friend has gone. */
  trackState?: number
}

export interface FriendFields {
  defineFormList?: DefineFormVo[]
  formStyleList?: FormStyleVo[] | null
}

/**
 * All that differs between the two apps goes through this one shape, so `useFriendDetail` never
 * asks which of them it serves. A member added here has to be filled in by both `corpFriends` and
 * `phoneFriends`.
 */
export interface FriendBook {
  /** Names the calls that link friends with the customer's records. */
  network: 'Corp' | 'Wx'
  /** How the server tells that a friend is no longer linked with a record. */
  isUntied: (reply: Envelope) => boolean
  fields: () => Promise<Reply<FriendFields>>
  /** By the id of a friendship, or by the friend's own. */
  find: (id: string, isOwnId: boolean) => Promise<Reply<Friend>>
  relations: (friendsId: string) => Promise<Envelope<Relation[]>>
  /** What the company's own fields hold of a relation. */
  values: (relation: Pick<Relation, 'id' | 'friendsId'>) => Promise<Reply<DefineFormContentVo[]>>
  saveValues: (id: string, values: DefineFormContentVo[]) => Promise<Reply>
  /**
   * An empty `type` asks for every kind; `useFriendDetail` turns the chip 'all' into it.
   */
  events: (friendsId: string, type: string) => Promise<Reply<FriendEvent[]>>
  journeyKinds: readonly Chip[]
  groups: (friendsId: string) => Promise<Reply<Group[]>>
  /** What of a group is told beside its name, its owner and its size. */
  groupLines: (group: Group & { status?: number }) => string[]
  /** Where a group opens. */
  groupScreen?: Address
  profile: (relation: Relation) => { label: string; text?: string }[]
  removeTag: (relationId: string, tagId: string) => Promise<Reply>
  tagApi: string
  followQuery: (relation: Relation) => Record<string, string>
  saveFollow: (id: string, content: string) => Promise<Reply>
  screens: Record<'edit' | 'archive', Address>
}

/**
 * What both servers send of a relation under the same names. The four left out are built by
 * `relations` of each book, out of fields that differ.
 */
type Sent<Row> = Omit<Row, 'name' | 'accountId' | 'userId' | 'tags'>

interface CorpRelation extends Sent<Relation> {
  userId?: string
  user?: { id: string; name?: string }
  tags?: Tag[]
}

interface PhoneRelation extends Sent<Relation> {
  wxUserList?: { id: string; userId?: string; name?: string }[]
  tagList?: Tag[]
  friendsUserDetailVoList?: DefineFormContentVo[]
}

/**
 * Puts 'all' in front of the kinds of a book. It is a choice of the screen and is not sent as
 * such.
 */
const kinds = (names: Record<string, string>): readonly Chip[] =>
  Object.entries({ all: '全部', ...names }).map(([id, name]) => ({ id, name }))

/**
 * The place in the list is the status, from 0 to 3.
 */
const groupStates = ['正常', '跟进人离职', '离职继承中', '离职继承完成']
const note = (content: string) => ({ content, uploadFileIds: [] })

export const corpFriends: FriendBook = {
  network: 'Corp',
  isUntied: bySuccess,
  fields: () => wecomApi.defineFormListToCorp<FriendFields>({ type: 'friends' }),
  // Two calls with two shapes of reply, brought to one. By the id of a friendship the reply is a
  // record with the profile inside it; by the friend's own id it is the profile itself. Code and
  // message are passed on as they came, and missing data stays missing, so a failure does not look
  // like a friend.
  async find(id, isOwnId) {
    if (!isOwnId) {
      const { data, ...envelope } = bodyOf(await wecomApi.corpFriendsId<Friend>(id))
      // A record without a profile gets one that holds just the id, so that readers of `friends`
      // always find an object.
      return { ...envelope, data: data && { ...data, friends: data.friends ?? { id: data.friendsId } } }
    }
    const { data, ...envelope } = (await wecomApi.corpFriendsIdFindById<Friend & FriendProfile>(id)).data
    // The profile serves as the record and as its own `friends`. Where it has no `friendsId`, its
    // id is taken, since relations, events and groups are asked for by that.
    return { ...envelope, data: data && { ...data, friendsId: data.friendsId || data.id, friends: data } }
  },
  // The colleague and the account are kept apart: a row with `userId` '7' and no `user` gives
  // userId '7' but an empty accountId and name. Without `userId`, the id of `user` serves for
  // both.
  relations: friendsId =>
    readRows(
      wecomApi.corpFriendslist<CorpRelation[]>({ friendsId }),
      ({ user, userId, tags, ...relation }) => ({
        ...relation,
        friendsId,
        userId: userId ?? user?.id ?? '',
        accountId: user?.id ?? '',
        name: user?.name ?? '',
        tags: tags ?? [],
      }),
    ),
  values: ({ id }) => wecomApi.listByFriendsUserId<DefineFormContentVo[]>({ friendsUserId: id }),
  saveValues: (id, values) => wecomApi.corpFriendsUserDetail({ corpFriendsUserDetailList: values, id }),
  events: (friendsId, type) => wecomApi.corpEventListByFriendsId<FriendEvent[]>({ friendsId, type }),
  journeyKinds: kinds({
    add_tag: '添加标签',
    create: '添加好友',
    modify_user: '修改好友信息',
    follow: '跟进记录',
    records_template: '修改状态',
  }),
  groups: friendsId => wecomApi.corpFriendsGroup<Group[]>({ friendsId }),
  // Status 2 reads '离职继承中'. A missing status becomes -1, which no entry has, and so leaves the
  // words after the label empty, as does a number above 3.
  groupLines: ({ status, createTime = '' }) => [
    `群聊状态:${groupStates[status ?? -1] ?? ''}`,
    `创建时间:${createTime}`,
  ],
  // `??` keeps the code 0, which reads '未知来源'. A code that `addWays` lacks leaves the text
  // undefined.
  profile: ({ addWay, remark, createTime }) => [
    { label: '来源', text: addWays[String(addWay ?? '')] },
    { label: '备注名', text: remark },
    { label: '添加时间', text: createTime },
  ],
  removeTag: (friendsUserId, tagId) => wecomApi.corpFriendsUserTagDelete({ friendsUserId, tagId }),
  tagApi: 'friends',
  // The id of the relation, under which `saveFollow` files the note. On the work phones it is the
  // friend's id instead, with a `type`.
  followQuery: ({ id }) => ({ id }),
  saveFollow: (friendsUserId, content) =>
    wecomApi.corpEventReviewSave({ friendsUserId, type: '', follow: note(content) }),
  screens: {
    edit: '/qwAssistant/pages/goodFriend/editBasicInformation',
    archive: '/qwAssistant/pages/goodFriend/messageRecord',
  },
}

/**
 * `relations` reshapes these rows, while `values` reads the company's own fields straight from
 * them.
 */
const phoneRelations = (friendsId: string) =>
  wecomApi.wxFriendsUserListByFriendsId<PhoneRelation[]>({ friendsId })

export const phoneFriends: FriendBook = {
  network: 'Wx',
  isUntied: hasWorked,
  fields: () => wecomApi.defineFormListToPhoneWx<FriendFields>({ type: 'wx_friends' }),
  // Takes no `isOwnId`: whichever id it is goes to the same call. The avatar is replaced by what
  // `faceOf` makes of the profile.
  async find(id) {
    const { data, ...envelope } = await wecomApi.wxFriendsUserId<Friend>(id)
    return {
      ...envelope,
      data: data && { ...data, friends: { ...data.friends, avatar: faceOf(data.friends) } },
    }
  },
  // Only the first account of a row stands for the relation. Where the list is empty or missing,
  // colleague, account and name are empty strings, not undefined. `tagList` goes on as `tags`, the
  // name that both books share.
  relations: friendsId =>
    readRows(phoneRelations(friendsId), ({ wxUserList, tagList, ...relation }) => {
      const account = wxUserList?.[0]
      return {
        ...relation,
        friendsId,
        userId: account?.userId ?? '',
        accountId: account?.id ?? '',
        name: account?.name ?? '',
        tags: tagList ?? [],
      }
    }),
  // Asks for the friend's relations anew and picks the values out of the one with this id, which
  // is why `friendsId` is needed beside `id`. If the call brought no data, there is none here
  // either; if the relation is not among the rows or has no values, the answer is an empty list.
  async values({ id, friendsId }) {
    const { data, ...envelope } = bodyOf(await phoneRelations(friendsId))
    const relation = data?.find(relation => relation.id === id)
    // what is saved for one colleague must not come from another
    return { ...envelope, data: data && (relation?.friendsUserDetailVoList ?? []) }
  },
  saveValues: (id, values) =>
    wecomApi.wxFriendsUserDetailBatchUpdate({
      corpFriendsUserDetailList: values,
      friendsUserDetailList: values,
      id,
    }),
  // Events are filed under the friend's id together with this `objectType`. `saveFollow` writes
  // with the same type, so the two must stay alike for a new note to turn up in the journey.
  events: (objectId, type) => wecomApi.eventList<FriendEvent[]>({ objectId, objectType: 'wx_friends', type }),
  journeyKinds: kinds({
    add_tag: '添加标签',
    remove_tag: '删除标签',
    build: '添加好友',
    modify_user: '修改好友信息',
    follow: '跟进记录',
    modify_status: '修改状态',
  }),
  groups: friendsId => wecomApi.wxFriendsGroupListByFriendsId<Group[]>({ friendsId }),
  // A group without counts reads 0 for staff and friends.
  groupLines: ({ memberCount, createTime = '' }) => [
    `员工人数:${memberCount?.userNum ?? 0}`,
    `好友人数:${memberCount?.friendsNum ?? 0}`,
    `创建时间:${createTime}`,
  ],
  groupScreen: '/qwAssistant/pages/groupChatWx/detail',
  // `||` and not `??`, so that an empty string is shown as '--' too.
  profile: ({ remark, mobile }) => [
    { label: '微信号备注', text: remark || '--' },
    { label: '手机号', text: mobile || '--' },
  ],
  removeTag: (relationId, tagId) =>
    wecomApi.wxFriendsUserTagDelete(`?friendsUserId=${relationId}&tagId=${tagId}`),
  tagApi: 'wx',
  followQuery: ({ friendsId }) => ({ id: friendsId, type: 'wx' }),
  saveFollow: (objectId, content) =>
    wecomApi.eventReviewSave({ objectId, objectType: 'wx_friends', follow: note(content) }),
  screens: {
    edit: '/qwAssistant/pages/wx/editBasicInformation',
    archive: '/qwAssistant/pages/wx/messageRecord',
  },
}
