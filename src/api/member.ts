/** The portal in which the company's customers follow their tickets. */
import { memberRequest } from '@/common/clients'
import { makersOf } from './factories'
import type { Branch, MapAddress, RegionNode, UserRow } from './types'

const { postInst, getInst, instId } = makersOf(memberRequest)

export const memberApi = {
  // Account
  getUserInfo: getInst('/system/member/user/getMyInfo'),
  logout: getInst('/auth/member/logout'),
  updateUserInfo: postInst('/system/member/user/updateMyInfo', 'put'),
  updateMyPassword: postInst('/system/member/user/myPassword', 'put'),
  sendMyPasswordCode: postInst('/system/member/user/sendMyPasswordCode'),
  upPassword: postInst('/system/member/user/upPassword'),

  // Templates
  addTicketTempType: postInst('/ticket/member/ticketTemplateType'),
  getTicketTempTypeList: getInst('/ticket/member/ticketTemplateType/list'),
  updateTicketTempType: postInst('/ticket/member/ticketTemplateType', 'put'),
  delTicketTempType: instId('/ticket/member/ticketTemplateType', 'delete'),
  getTicketTempTypeDetail: instId('/ticket/member/ticketTemplateType'),
  addTicketTemplate: postInst('/ticket/member/ticketTemplate'),
  updateTicketTemplate: postInst('/ticket/member/ticketTemplate', 'put'),
  getTicketTemplateList: getInst('/ticket/member/ticketTemplate/list'),
  delTicketTemplate: instId('/ticket/member/ticketTemplate', 'delete'),
  getTicketTemplateDetail: instId('/ticket/member/ticketTemplate'),
  getTicketTemplateTypeFormList: getInst('/ticket/member/ticketTemplateType/formList'),
  getTicketTemplateTypeIsCustomerFormList: getInst('/ticket/member/ticketTemplateType/isCustomerFormList'),

  // Tickets
  addTicket: postInst('/ticket/member/ticket'),
  updateTicket: postInst('/ticket/member/ticket', 'put'),
  delTicket: instId('/ticket/member/ticket', 'delete'),
  batchDelTicket: instId('/ticket/member/ticket/batch', 'delete'),
  getTicketForm: getInst('/ticket/member/ticket/form'),
  getTicketPoolList: postInst('/ticket/member/ticket/poolPage'),
  getAllTicketList: postInst('/ticket/member/ticket/page'),
  getMyTicketList: postInst('/ticket/member/ticket/myCreatePage'),
  getPendingTicketList: postInst('/ticket/member/ticket/reviewPage'),
  getCompleteTicketList: postInst('/ticket/member/ticket/isCompletePage'),
  getTicketDetail: instId('/ticket/member/ticket'),
  getReviewTicketDetail: getInst('/ticket/member/reviewHistory/ticketDetail'),
  getReviewTicketDetailField: getInst('/ticket/member/reviewHistory/ticketFormDetailList'),
  getTicketEventList: getInst('/ticket/member/ticket/eventList'),
  getTicketEventlistSon: getInst('/ticket/member/ticketEvent/listSon'),
  addTicketAssistUser: postInst('/ticket/member/ticket/addAssistUser'),
  changeTicketePriority: postInst('/ticket/member/ticket/updatePriority', 'put'),
  changeTicketStatus: postInst('/ticket/member/ticket/updateTicketStatus', 'put'),
  receiveTicket: postInst('/ticket/member/ticket/draw', 'put'),
  suspendTicket: postInst('/ticket/member/ticket/suspend', 'put'),
  unSuspendTicket: postInst('/ticket/member/ticket/unSuspend', 'put'),
  assignTicket: postInst('/ticket/member/ticket/assign', 'put'),
  getMergeTicketList: getInst('/ticket/member/ticket/mergeList'),
  mergeTicket: postInst('/ticket/member/ticket/merge', 'put'),
  remergeTicket: postInst('/ticket/member/ticket/unMerge', 'put'),
  closeTicket: postInst('/ticket/member/ticket/isClosed', 'put'),
  archiveTicket: postInst('/ticket/member/ticket/isArchive', 'put'),

  // Replies
  ticketReply: postInst('/ticket/member/ticket/reply'),
  ticketReviewReply: postInst('/ticket/member/reviewHistory/ticketReply'),
  ticketReplyCooperate: postInst('/ticket/member/ticketReply/cooperate'),
  delTicketReply: instId('/ticket/member/ticketReply', 'delete'),

  // Forms and process
  getFormSetFindNew: getInst('/system/member/formSet/findNew'),
  formDepend: getInst('/system/formDepend/list'),
  getProcessTaskList: getInst('/system/member/task/processTaskList'),
  getDefinitionFormlist: getInst('/system/member/definition/formList'),
  getProcessRecord: getInst('/system/member/task/processRecord'),
  reminderTask: postInst('/system/member/task/reminder'),
  memberCompanyScheduleDetail: getInst('/system/member/company/scheduleDetail'),

  // Whom a ticket may be given to
  getUserList: getInst<UserRow[]>('/system/user/formList'),
  getBranchList: getInst<Branch[]>('/system/branch/formList'),

  // Places
  getListDistrictTree: getInst<RegionNode[]>('/system/member/district/listDistrictTree'),
  getStreetListByDistrictcode: getInst<RegionNode[]>('/system/member/district/streetListByDistrictcode'),
  getAddress: getInst<MapAddress>('/system/member/common/getAddress'),
  getMapSearch: getInst('/system/member/common/placeText'),
  getMapSearchSingle: getInst('/system/member/common/geocodeGeo'),
  aroundLocation: postInst('/system/member/common/around'),
  getMapPlaceText: getInst('/system/member/common/placeText'),
}
