/** The assistant for WeCom and WeChat: friends, groups, messages, materials, knowledge. */
import { minRequest } from '@/common/clients'
import type { DataScope } from '@/common/reply'
import { request } from '@/common/request'
import { escapeValue } from '@/shell/address'
import {
  detailById,
  fill,
  get,
  getInst,
  instId,
  page,
  post,
  postAsGuest,
  postInst,
  remove,
  type BodyCall,
  type Id,
  type ReplyCall,
} from './factories'
import type { CorpSignature } from './types'

interface HasId {
  id: Id
}

interface FilteredQuery {
  permissionFilter?: DataScope
  dataObj?: object
  [name: string]: unknown
}

/** The bare argument is the last value of the address. */
const find =
  (address: string): ReplyCall<[value: Id]> =>
  value =>
    request({ method: 'GET', url: `${address}=${escapeValue(value)}` })

/** Page, scope and owner travel in the address; only the filters in `dataObj` are the body. */
const filtered =
  (address: string): ReplyCall<[query: FilteredQuery]> =>
  query =>
    request({
      method: 'POST',
      url: fill(address, { ...query, ...query.permissionFilter }),
      data: query.dataObj,
    })

/** Callers bring the query as a text: `?friendsUserId=12&tagId=3`. */
const removeTag =
  (path: string): BodyCall<[query: `?${string}`]> =>
  query =>
    minRequest.delete(`${path}/${query}`)

const pendingOfFriend = find('/corp/corpSopDetail/friends/listNotSendByExternalUserId?externalUserId')
const pendingOfGroup = find('/corp/corpSopDetail/friendsGroup/listNotSendByChatId?chatId')

export const wecomApi = {
  // People to add
  getCorpAddFriends: page('/corp/corpAddFriends/page'),
  corpAddFriendsRecord: detailById('/corp/corpAddFriendsRecord'),
  updateNotPassState: find('/corp/corpAddFriends/updateNotPassState?id'),
  notAddCountByAllotUserId: find('/corp/corpAddFriends/notAddCountByAllotUserId?allotUserId'),

  // WeCom friends
  corpFriendsPage: filtered('/corp/corpFriendsUser/page?current&size&dataPermission&dataPermissions'),
  corpFriendsId: detailById('/corp/corpFriends'),
  corpFriendsIdFindById: find('/corp/corpFriends/findById?id'),
  findByExternalUserId: find('/corp/corpFriends/findByExternalUserId?externalUserId'),
  corpFriendslist: get('/corp/corpFriends/listByFriendsId'),
  listByFriendsUserId: get('/corp/corpFriendsUserDetail/listByFriendsUserId'),
  defineFormListToCorp: get('/system/defineForm/listToCorp'),
  corpFriendsUserDetail: post('/corp/corpFriendsUserDetail/batchUpdate'),
  corpEventListByFriendsId: get('/corp/corpEvent/listByFriendsId'),
  corpEventReviewSave: post('/corp/corpEvent/reviewSave'),
  contactsRelevanceCorpFriends: post('/crm/contacts/relevanceCorpFriends'),
  clueRelevanceCorpFriends: post('/crm/clue/relevanceCorpFriends'),
  contactsUntieCorpFriends: post('/crm/contacts/untieCorpFriends'),
  clueUntieCorpFriends: post('/crm/clue/untieCorpFriends'),

  // WeCom groups
  corpFriendsGroupPage: filtered('/corp/corpFriendsGroup/page?current&size&dataPermission&dataPermissions'),
  corpFriendsGroupId: detailById('/corp/corpFriendsGroup'),
  findByChatId: find('/corp/corpFriendsGroup/findByChatId?chatId'),
  corpFriendsGroup: get('/corp/corpFriendsGroup/listByFriendsId'),
  corpFriendsGroupMemberPage: filtered(
    '/corp/corpFriendsGroupMember/page?current&size&dataPermission&dataPermissions',
  ),
  corpFriendsGroupMember: get('/corp/corpFriendsGroupMember/isExist'),
  corpFriendsGroupMemberListByGroupIdHaveIsDeleted: find(
    '/corp/corpFriendsGroupMember/listByGroupIdHaveIsDeleted?friendsGroupId',
  ),

  // WeCom tags
  corpListAll: get('/corp/corpTag/listAll'),
  corpTagGroupList: get('/corp/corpTagGroup/list'),
  corpTagFriendsGroupList: get('/corp/corpTagFriendsGroup/list'),
  corpFriendsUserTagSave: get('/corp/corpFriendsUserTag/batchSave'),
  corpFriendsGroupTagSave: get('/corp/corpFriendsGroupTag/batchSave'),
  corpFriendsUserTagDelete: remove('/corp/corpFriendsUserTag/delete?friendsUserId&tagId'),
  corpFriendsGroupTagDelete: remove('/corp/corpFriendsGroupTag/delete?friendsGroupId&tagId'),
  listByFriendsGroupId: get('/corp/corpFriendsGroupTag/listByFriendsGroupId'),

  // Chat archive
  pageByFriendsIdAndUserId: filtered(
    '/corp/corpMessageDetail/pageByFriendsIdAndUserId?current&size&friendsId&userId',
  ),
  corpMessageDetailHistoryCount: filtered(
    '/corp/corpMessageDetail/historyCount?current&size&friendsId&userId',
  ),
  corpMessageDetailPage: filtered('/corp/corpMessageDetail/page?current&size&friendsGroupId'),
  getSensitiveMsgIndex: filtered('/corp/corpMessageDetail/pageIndexBySensitiveTriggerId?sensitiveTriggerId'),
  getSensitiveMsg: filtered(
    '/corp/corpMessageDetail/pageBySensitiveTriggerId?current&size&sensitiveTriggerId',
  ),

  // Materials
  corpDocumentPage: page('/corp/corpDocument/page'),
  corpDocumentGroupPage: page('/corp/corpDocumentGroup/page'),
  corpDocumentGroupListTree: post('/corp/corpDocumentGroup/listTree'),
  corpDocumentListContainsGroup: post('/corp/corpDocument/listContainsGroup'),
  corpScriptListContainsGroup: post('/corp/corpScript/listContainsGroup'),
  corpDocumentClick: (material: HasId) =>
    request({ method: 'POST', url: fill('/corp/corpDocument/click?id', material) }),
  corpDocumentVisitorGetById: postAsGuest('/corp/corpDocument/visitorGetById'),
  wxUpload: get('/corp/corpDocument/wxUpload'),
  wxUploadImg: get('/corp/corpDocument/wxUploadImg'),

  // Planned messages
  listNotSendByExternalUserId: <T>({ id }: HasId) => pendingOfFriend<T>(id),
  listNotSendByChatId: <T>({ id }: HasId) => pendingOfGroup<T>(id),

  // WeCom JS-SDK
  corpInformJsTicket: get<CorpSignature>('/system/corpInform/jsTicket'),
  workUrl: post('/auth/work/url?appid&jumpUrl'),

  // Knowledge
  knowledgeList: postInst('/app/knowledge/list'),
  knowledgeLabelListTree: postInst('/app/knowledge/listTree'),
  knowledgeOpenListTree: postInst('/app/knowledge/open/listTree'),
  knowledgeAuth: instId('/app/knowledge/auth'),
  knowledgeOpen: instId('/app/knowledge/open'),
  knowledgeBaseAuth: instId('/app/knowledgeBase/auth'),
  knowledgeOpenBase: instId('/app/knowledge/open/base'),
  knowledgeRelationListById: postInst('/app/knowledge/relationListById'),
  knowledgeOpenrelationListById: postInst('/app/knowledge/open/relationListById'),
  knowledgeOpenList: postInst('/app/knowledge/open/list'),
  knowledgeBaseAuthPage: postInst('/app/knowledgeBase/auth/page'),
  knowledgeBasePage: postInst('/app/knowledgeBase/page'),
  knowledgeReadList: postInst('/app/knowledge/read/list'),
  knowledgePartList: postInst('/app/knowledge/part/list'),
  knowledgeCollectList: postInst('/app/knowledge/collect/list'),
  knowledgeCreateList: postInst('/app/knowledge/create/list'),
  knowledgeCollectRecord: postInst('/app/knowledgeCollectRecord'),
  knowledgeCollectRecordCancel: postInst('/app/knowledgeCollectRecord/cancel'),
  knowledgeApplyAuthApply: postInst('/app/knowledgeApplyAuth/apply'),

  // WeChat friends
  wxFriendsUserPage: postInst('/phone/wxFriendsUser/page'),
  wxFriendsUserId: instId('/phone/wxFriendsUser'),
  wxFriendsUserListByFriendsId: getInst('/phone/wxFriendsUser/listByFriendsId'),
  defineFormListToPhoneWx: getInst('/system/defineForm/listToPhoneWx'),
  wxFriendsUserDetailBatchUpdate: postInst('/phone/wxFriendsUserDetail/batchUpdate'),
  eventList: postInst('/phone/event/list'),
  eventReviewSave: postInst('/phone/event/reviewSave'),
  wxFriendsUserTagBatchSave: postInst('/phone/wxFriendsUserTag/batchSave'),
  wxFriendsUserTagDelete: removeTag('/phone/wxFriendsUserTag/delete'),
  wxMessageDetailPage: postInst('/phone/wxMessageDetail/page'),
  wxMessageDetailVoicetrans: getInst('/phone/wxMessageDetail/voice/trans'),

  // WeChat groups
  wxFriendsGroupPage: postInst('/phone/wxFriendsGroup/page'),
  wxFriendsGroupId: instId('/phone/wxFriendsGroup'),
  wxFriendsGroupListByFriendsId: getInst('/phone/wxFriendsGroup/listByFriendsId'),
  wxFriendsGroupMemberPageByGroupId: postInst('/phone/wxFriendsGroupMember/pageByGroupId'),
  wxFriendsGroupTagBatchSave: postInst('/phone/wxFriendsGroupTag/batchSave'),
  wxFriendsGroupTagDelete: removeTag('/phone/wxFriendsGroupTag/delete'),

  // Calls and messages
  callAllPage: postInst('/call/allPage'),
  smsAllPage: postInst('/sms/allPage'),

  // AI assistant
  aiChatStream: postInst('/app/ai/chat'),
  aiLoadHistory: postInst('/app/ai/loadHistory'),
  corpMessageDetailNotReplyList: getInst('/corp/corpMessageDetail/notReplyList', { quiet: true }),
  corpSopDateSendByDetailDateld: postInst('/corp/corpSopDate/sendByDetailDateId'),
}
