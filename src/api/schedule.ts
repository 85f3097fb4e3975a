/** Schedules and work tasks. */
import { scheduleCore } from './core'
import { getInst, instId, postInst } from './factories'

export const scheduleApi = {
  ...scheduleCore,

  // Schedules
  getMyScheduleList: postInst('/system/schedule/myList'),
  getScheduleList: postInst('/system/schedule/list'),
  getMyCCList: postInst('/system/schedule/myCCList'),
  getMyAttentionList: postInst('/system/schedule/myAttentionList'),
  getMyCCPage: postInst('/system/schedule/myCCPage'),
  getMyAttentionPage: postInst('/system/schedule/myAttentionPage'),
  getMyDay: postInst('/system/schedule/myDay'),
  getListDay: postInst('/system/schedule/listDay'),
  getMyCCDay: postInst('/system/schedule/myCCDay'),
  findScheduleList: postInst('/system/schedule/findModular'),
  getScheduleId: instId('/system/schedule'),
  saveSchedule: postInst('/system/schedule'),
  upSchedule: postInst('/system/schedule', 'put'),
  delSchedule: instId('/system/schedule', 'delete'),
  getScheduleLastCcUser: getInst('/system/schedule/lastCcUser'),
  scheduleComplete: postInst('/system/schedule/complete'),
  scheduleIncomplete: postInst('/system/schedule/incomplete'),
  saveScheduleSummary: postInst('/system/schedule/saveSummary'),
  updateSummary: postInst('/system/schedule/updateSummary', 'put'),
  delSummary: instId('/system/schedule/updateSummary', 'delete'),
  getscheduleListResult: postInst('/system/schedule/listResult'),
  scheduleReplyList: getInst('/system/schedule/replyList'),
  scheduleUpdateReply: postInst('/system/schedule/reply'),
  scheduleLink: instId('/system/schedule/like', 'post'),
  scheduleUnlike: instId('/system/schedule/unlike', 'post'),
  scheduleCollect: instId('/system/schedule/collect', 'post'),
  scheduleUncollect: instId('/system/schedule/uncollect', 'post'),
  getCommonList: getInst('/system/common/modular'),
  getCommonModular: postInst('/system/common/modular/dataList'),

  // Work tasks
  getWorkTasksMyPage: postInst('/system/workTasks/myPage'),
  getWorkTasksPage: postInst('/system/workTasks/page'),
  getWorkTasksAttentionPage: postInst('/system/workTasks/attentionPage'),
  getWorkTasksCreatePage: postInst('/system/workTasks/createPage'),
  getWorkTasksMyAllocationPage: postInst('/system/workTasks/myAllocationPage'),
  getWorkTasks: instId('/system/workTasks'),
  addWorkTasks: postInst('/system/workTasks'),
  upWorkTasks: postInst('/system/workTasks', 'put'),
  workTasksComplete: instId('/system/workTasks/complete'),
  workTasksCancelComplete: instId('/system/workTasks/cancelComplete'),
}
