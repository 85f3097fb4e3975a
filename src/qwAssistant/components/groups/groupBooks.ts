/** Groups as the two chat apps keep them: in WeCom, and on the work phones. The screens are the same. */
import { wecomApi } from '@/api/wecom'
import { hasWorked, type Envelope, type PageResult, type Reply } from '@/common/reply'
import type { Address } from '@/config/screens'
import type { PageParams } from '@/mixins/lists/pagedList'
import type { SearchListQuery } from '@/mixins/lists/searchList'
import type { Chip } from '@/util/filters'
import { friendSorts } from '../friendSections'

export interface Tag {
  id: string
  name: string
}

export interface Member {
  id: string
  name?: string
  avatar?: string | null
  joinTime?: string
  /** In WeCom. 1: of the staff, 2: a customer. */
  type?: number
}

export interface Group {
  id: string
  name?: string
  /** The chat's id in WeCom. */
  chatId?: string
  createTime?: string
  notice?: string
  /** The user takes part in it. */
  isMember?: boolean
  tags?: Tag[]
  tagIds?: string[]

  /**
   * Size and owner come under one of two sets of names, these or `memberCount` and `owner`. Read
   * them through `memberTotal` and `ownerOf`, which take whichever is there.
   */
  totalNum?: number
  ownerUserId?: string
  ownerUser?: Member

  memberCount?: { totalNum?: number; userNum?: number; friendsNum?: number }
  owner?: Member
  tagList?: Tag[]
}

interface MemberQuery {
  friendsGroupId: string
  q?: string
}

export interface GroupBook {
  list: (query: SearchListQuery) => Promise<Reply<PageResult<Group>>>
  sorts?: readonly Chip[]
  /**
   * Whenever there is data, `tags` is a list in it, perhaps an empty one, whatever the server
   * called it.
   */
  find: (id: string) => Promise<Envelope<Group>>
  members: (page: PageParams, query: MemberQuery) => Promise<Reply<PageResult<Member>>>
  membersTitle: string
  /** How many of them come at once. */
  memberSize: number
  /** Customers and staff stand apart. */
  splitsMembers?: true
  removeTag: (groupId: string, tagId: string) => Promise<Reply>
  /** How the tag picker saves the tags of a group. */
  tagging: (groupId: string) => { apiUrl: string; apiData: Record<string, string> }
  screens: Record<'detail' | 'members' | 'notice' | 'archive', Address>
}

/**
 * A `totalNum` of 0 counts as an answer and does not fall through to `memberCount`. The default
 * lets it be called before the group has come, which gives 0.
 */
export const memberTotal = ({ totalNum, memberCount }: Group = { id: '' }): number =>
  totalNum ?? memberCount?.totalNum ?? 0

export const ownerOf = ({ ownerUser, owner }: Group = { id: '' }): Member | undefined => ownerUser ?? owner

/**
 * Sent by both books when they ask for members, where `list` sends the permission out of its query
 * instead.
 */
const everybody = { dataPermission: '', dataPermissions: '' }

export const corpGroups: GroupBook = {
  // Words, sorting and filters go inside `dataObj`, with the page beside it. `sortField` is left
  // out altogether when unset. The filter is spread last, so a field of the same name in it would
  // win.
  list: ({ page, q, permission, sortField, filter }) =>
    wecomApi.corpFriendsGroupPage<PageResult<Group>>({
      ...page,
      permissionFilter: permission,
      dataObj: { q, ...(sortField && { sortField }), ...filter },
    }),
  sorts: friendSorts.filter(({ id }) => id !== 'trace_time'),
  // Group and tags are two calls, sent together. If the one for tags did not work, its code and
  // message are the answer and the group is dropped, even if it came.
  async find(id) {
    const [group, tags] = await Promise.all([
      wecomApi.corpFriendsGroupId<Group>(id),
      wecomApi.listByFriendsGroupId<Tag[]>({ friendsGroupId: id }),
    ])
    // what is saved takes the place of all tags: those that did not come are not taken for none
    if (!hasWorked(tags.data)) return { ...tags.data, data: undefined }
    // A group that did not come keeps its own code and message, and its data stays empty.
    const { data, ...envelope } = group.data
    return { ...envelope, data: data && { ...data, tags: tags.data.data ?? [] } }
  },
  members: (page, dataObj) =>
    wecomApi.corpFriendsGroupMemberPage<PageResult<Member>>({
      ...page,
      permissionFilter: everybody,
      dataObj,
    }),
  membersTitle: '群成员',
  memberSize: 10,
  splitsMembers: true,
  removeTag: (friendsGroupId, tagId) => wecomApi.corpFriendsGroupTagDelete({ friendsGroupId, tagId }),
  // The picker gets the id as `friendsGroupId` here, but as `id` from `phoneGroups`.
  tagging: friendsGroupId => ({ apiUrl: 'group', apiData: { friendsGroupId } }),
  screens: {
    detail: '/qwAssistant/pages/groupChat/groupDetail',
    members: '/qwAssistant/pages/groupChat/member',
    notice: '/qwAssistant/pages/groupChat/announcement',
    archive: '/qwAssistant/pages/goodFriend/messageRecord',
  },
}

export const phoneGroups: GroupBook = {
  // Words and filters form the first argument, permission and page the second. A `sortField` is
  // not passed on, and this book offers no `sorts`.
  list: ({ page, q, permission, filter }) =>
    wecomApi.wxFriendsGroupPage<PageResult<Group>>({ q, ...filter }, { ...permission, ...page }),
  // The tags come within the group as `tagList`, so one call is enough. They are handed on as
  // `tags`, as `corpGroups` does.
  async find(id) {
    const { data, ...envelope } = await wecomApi.wxFriendsGroupId<Group>(id)
    return { ...envelope, data: data && { ...data, tags: data.tagList ?? [] } }
  },
  members: (page, query) =>
    wecomApi.wxFriendsGroupMemberPageByGroupId<PageResult<Member>>(query, { ...everybody, ...page }),
  membersTitle: '成员列表',
  memberSize: 20,
  // Both ids travel in a query string that is built here, unlike the object that `corpGroups`
  // passes.
  removeTag: (friendsGroupId, tagId) =>
    wecomApi.wxFriendsGroupTagDelete(`?friendsGroupId=${friendsGroupId}&tagId=${tagId}`),
  tagging: id => ({ apiUrl: 'groupWx', apiData: { id } }),
  screens: {
    detail: '/qwAssistant/pages/groupChatWx/detail',
    members: '/qwAssistant/pages/groupChatWx/member',
    notice: '/qwAssistant/pages/groupChatWx/announcement',
    archive: '/qwAssistant/pages/wx/messageRecord',
  },
}
