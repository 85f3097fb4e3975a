/** The kinds of plan and task that an administrator keeps. */
export const scheduleTypes = ['拜访客户', '电话沟通', '内部会议', '现场调试'].map((name, index) => ({
  id: `17000000000000010500${index}`.slice(0, 19),
  name,
}))
export const workTaskTypes = ['日常任务', '项目任务', '临时任务'].map((remark, index) => ({
  type: index + 1,
  remark,
}))
