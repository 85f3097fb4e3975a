/** What every area of the staff app needs: sign-in, forms, notices, approvals, calls, study. */
import { minRequest, type CallOptions } from '@/common/clients'
import { withParams } from '@/common/transport'
import { storage } from '@/shell/storage'
import { systemCore } from './core'
import { getInst, instId, postInst, postWithOptions } from './factories'
import type { Branch, UserRow } from './types'

/** The agent through whose address the user came to the login screen. */
const agentTag = () => ({ tag: storage.text('agTag') || undefined })

export const systemApi = {
  ...systemCore,

  // Account
  getMyCompany: getInst('/auth/myCompany'),
  selectCompanyLogin: postInst('/auth/selectCompanyLogin'),
  getCompany: getInst('/auth/getCompany'),
  wxLogin: postInst('/auth/work/login'),
  setPersonal: postInst('/system/user/updateMyInfo', 'put'),
  updatePassword: postWithOptions('/system/user/upPassword'),
  sendMyPasswordCode: (data?: unknown, options?: CallOptions) =>
    minRequest.post(withParams('/system/user/sendMyPasswordCode', agentTag()), data, options),
  signOut: getInst('/auth/logout'),
  userSignOut: getInst('/system/user/signOut'),

  // Forms and lookups
  getCommonModular: postInst('/system/common/modular/dataList'),
  getCrmCommonModular: postInst('/crm/common/modular/dataList'),
  getTicketCommonModular: postInst('/ticket/common/modular/dataList'),
  getCommonUserList: postInst('/system/user/page'),
  getCommonBranchList: getInst('/system/branch/list'),
  getViewConfig: getInst('/system/viewConfig/list'),
  getObjectMappingForm: getInst('/system/objectMapping/formList'),
  getFormSetFindNew: getInst('/system/formSet/findNew'),
  getFormDepend: getInst('/system/formDepend/list'),
  getModuleFormStyleList: getInst('/system/module/formStyleList'),
  getUserList: getInst<UserRow[]>('/system/user/formList'),
  getBranchList: getInst<Branch[]>('/system/branch/formList'),
  commonSearchAll: getInst('/crm/common/searchAll'),
  batchCalculate: postWithOptions('/system/common/formula/batchCalculate'),
  getDDConfig: postInst('/system/dingTalkInform/getDDConfig'),
  companyScheduleDetail: getInst('/system/company/scheduleDetail'),

  // Notices
  getMessageList: postWithOptions('/system/consoleMessage/page'),
  updateMessageRead: postInst('/system/consoleMessage/read'),
  updateMessageReadAll: postInst('/system/consoleMessage/readAll'),
  readAllAttention: postInst('/system/consoleMessage/readAllAttention'),
  messageDeleteAll: postInst('/system/consoleMessage/deleteAll', 'delete'),
  delMessage: postInst('/system/consoleMessage', 'delete'),
  getAttentionMsgList: postInst('/system/consoleMessage/attentionPage'),
  getAttentionCount: postInst('/system/consoleMessage/attentionCount'),

  // Approvals
  getTaskToDoList: postWithOptions('/flowable/task/toDoList'),
  getTaskFinishedList: postWithOptions('/flowable/task/finishedList'),
  getFlowRecord: getInst('/flowable/task/flowRecord'),
  assignTask: postInst('/flowable/task/assignTask'),
  completeTask: postInst('/flowable/task/complete'),
  rejectTask: postInst('/flowable/task/reject'),
  upTask: postInst('/flowable/task/up'),
  cancelUpTask: postInst('/flowable/task/cancelUp'),
  returnTaskNodeList: postInst('/flowable/task/returnList'),
  returnTask: postInst('/flowable/task/return'),
  rebutTask: postInst('/flowable/task/rebut'),
  getWorkflowBtn: getInst('/flowable/task/operation'),
  getProcessTaskList: getInst('/flowable/task/processTaskList'),
  taskSignIn: postInst('/flowable/task/signIn'),
  taskSignOut: postInst('/flowable/task/signOut'),
  getSignlist: postInst('/flowable/task/signlist'),
  reminderTask: postInst('/flowable/task/reminder'),

  // Records under review
  getReviewHistoryList: getInst('/crm/reviewHistory/page'),
  getReviewHistoryCustomerDetail: getInst('/crm/reviewHistory/customerDetail'),
  getReviewHistoryContactsDetail: getInst('/crm/reviewHistory/contactsDetail'),
  getReviewHistoryFollowDetail: getInst('/crm/reviewHistory/followDetail'),
  getReviewHistoryContractDetail: getInst('/crm/reviewHistory/contractDetail'),
  getReviewHistoryApprovalDetail: getInst('/crm/reviewHistory/approvalDetail'),
  getReviewHistoryInvoiceDetail: getInst('/crm/reviewHistory/makeInvoiceDetail'),
  getReviewHistoryApprovalFollowDetail: getInst('/crm/reviewHistory/approvalFollowEventList'),
  replyReviewApproval: postWithOptions('/crm/reviewHistory/approvalFollow'),
  getReviewTicketDetail: getInst('/ticket/reviewHistory/ticketDetail'),
  getReviewTicketDetailField: getInst('/ticket/reviewHistory/ticketFormDetailList'),

  // Tickets
  replyTicket: postInst('/ticket/ticketReply'),
  replyCooperate: postInst('/ticket/ticketReply/cooperate'),
  replySubTicket: postInst('/ticket/ticketReply/ticketSon'),
  replyReviewTicket: postWithOptions('/ticket/reviewHistory/ticketReply'),
  ticketTransition: postInst('/ticket/ticket/transition', 'put'),
  getTicketCountWaitingTask: postInst('/ticket/count/countWaitingTask'),
  getTicketModuleList: getInst('/ticket/module/list'),
  getModuleDetails: instId('/ticket/module'),
  ticketRejectModule: postInst('/ticket/ticket/rejectModule'),
  getModuleForm: getInst('/ticket/module/form'),
  saveModuleForm: postInst('/ticket/module', 'put'),
  updateModule: postInst('/ticket/reviewHistory/updateModule', 'put'),
  getModuleEventList: getInst('/ticket/module/eventList'),

  // WeChat and WeCom friends of a record
  contactsRelevanceWxFriends: postInst('/crm/contacts/relevanceWxFriends'),
  clueRelevanceWxFriends: postInst('/crm/clue/relevanceWxFriends'),
  upRelevanceWxFriendsCreateAll: postInst('/crm/contacts/relevanceWxFriendsCreateAll'),
  upRelevanceWxFriendsCreateContacts: postInst('/crm/contacts/relevanceWxFriendsCreateContacts'),
  clueRelevanceWxFriendsCreateClue: postInst('/crm/clue/relevanceWxFriendsCreateClue'),
  clueRelevanceWxFriendsCreateUnAllotClue: postInst('/crm/clue/relevanceWxFriendsCreateUnAllotClue'),
  contactsUntieWxFriends: postInst('/crm/contacts/untieWxFriends'),
  clueUntieWxFriends: postInst('/crm/clue/untieWxFriends'),
  customerRelevanceWxFriends: postInst('/crm/customer/relevanceWxFriends'),
  customerUntieWxFriends: postInst('/crm/customer/untieWxFriends'),
  customerRelevanceCorpFriends: postInst('/crm/customer/relevanceCorpFriends'),
  customerUntieCorpFriends: postInst('/crm/customer/untieCorpFriends'),
  clueRelevanceCorpFriends: postInst('/crm/clue/relevanceCorpFriends'),
  clueUntieCorpFriends: postInst('/crm/clue/untieCorpFriends'),
  contactsRelevanceCorpFriends: postInst('/crm/contacts/relevanceCorpFriends'),
  contactsUntieCorpFriends: postInst('/crm/contacts/untieCorpFriends'),

  // Places and visits
  aroundLocation: postInst('/system/common/around'),
  getMapSearch: getInst('/system/common/placeText'),
  getMapSearchSingle: getInst('/system/common/geocodeGeo'),
  getMapPlaceText: getInst('/system/common/placeText'),
  memberGetGaoDeKey: getInst('/system/member/common/getGaoDeKey'),
  scheduleSignIn: postInst('/system/schedule/signIn'),
  scheduleSignOut: postInst('/system/schedule/signOut'),

  // Work phones
  getCallMyList: getInst('/app/call/config/myUser/list'),
  getFindByObjectIdAndObjectType: getInst('/app/aiQualityResult/findByObjectIdAndObjectType'),
  locListByPhoneId: postInst('/phone/loc/listByPhoneId'),
  infoDel: instId('/phone/info', 'delete'),
  locList: postInst('/phone/loc/list'),
  locPage: postInst('/phone/loc/page'),
  locDateListByPhoneId: postInst('/phone/loc/dateListByPhoneId'),
  wxSensitiveTriggerFindIndexPageById: postInst('/phone/wxSensitiveTrigger/findIndexPageById'),
  signListByPhoneId: postInst('/phone/info/signListByPhoneId'),
  getPhoneDetail: instId('/phone/info'),

  // Courses and exams
  studyPublishPage: postInst('/study/studyCourseUser/publishPage'),
  studyCourseUserId: instId('/study/studyCourseUser'),
  studyCoursePartLearnList: postInst('/study/studyCoursePart/learnList'),
  studyExamPage: postInst('/study/examPaper/examPage'),
  studyExamPageHistorye: postInst('/study/examPaper/examPageHistory'),
  studyCountGrading: postInst('/study/examPaper/examHistory/countGrading'),
  studyCoursePartLearnRecordPage: postInst('/study/studyCoursePartLearnRecord/page'),
  studyExamPaper: instId('/study/examPaper/exam'),
  getExamHistoryDetail: instId('/study/examPaper/examHistory'),
  examstudyCoursePartPaperLearn: instId('/study/studyCoursePart/learn'),
  submitExam: postInst('/study/examPaper/submitExam'),
  studyCoursePartNote: postInst('/study/studyCoursePartNote'),
  listByCoursePartId: getInst('/study/studyCoursePartNote/listByCoursePartId'),
  studyCoursePartNotePut: postInst('/study/studyCoursePartNote', 'put'),
  studyCoursePartNoteDel: instId('/study/studyCoursePartNote', 'delete'),
  updateLearnRecord: postWithOptions('/study/studyCoursePartLearnRecord', 'put'),
  submitReadOverExam: postInst('/study/examPaper/correct'),
  studyCourseTypeList: postInst('/study/studyCourseType/list'),
  getAlyVodUrl: getInst('/system/files/getAlyVodUrl', { quiet: true }),
  getCourseMineList: getInst('/study/curriculum/mineList'),
  classAuthUserGetToken: getInst('/study/curriculum/userToken'),
}
