/** What stands in the to-do tab from the start. People are told by their place in the company's staff. */

/** The kinds of plan and task that an administrator keeps. */
export const scheduleTypes = ['拜访客户', '电话沟通', '内部会议', '现场调试'].map((name, index) => ({
  id: `170000000000001050${index}`,
  name,
}))
/**
 * Numbered from 1, and the type of a TaskSeed refers to these numbers, so reordering the names
 * gives the seeded tasks other types.
 */
export const workTaskTypes = ['日常任务', '项目任务', '临时任务'].map((remark, index) => ({
  type: index + 1,
  remark,
}))

/**
 * Must match the names in scheduleTypes exactly: writePlans finds the id of a type by its name and
 * throws if there is none.
 */
type PlanType = '拜访客户' | '电话沟通' | '内部会议' | '现场调试'

/**
 * Days count from today and people are positions in the staff list, so the same seeds suit any
 * company and any date. Without a level a plan is written as normal.
 */
interface PlanSeed {
  title: string
  /**
   * Plain text; writePlans wraps it in a paragraph as it stands.
   */
  content: string
  type: PlanType
  level?: 'general' | 'important' | 'emergency'
  /**
   * The author, who also takes part and signs the visit and the result.
   */
  by: number
  /** Who takes part beside the author. */
  with?: number[]
  /**
   * The first one here writes the comment, so a seed with a comment needs at least one.
   */
  copied: number[]
  /** From today. */
  day: number
  /**
   * Hours and minutes with two digits each, as the seconds are appended and the whole is compared
   * as text: 09:00, not 9:00.
   */
  from: string
  to: string
  /** It ends so many days after it has begun. */
  days?: number
  /** So many customers are linked to it. */
  customers?: number
  /** How far its visit is. */
  visit?: 'planned' | 'begun' | 'over'
  /**
   * Independent of the visit: one that is over does not complete its plan by itself.
   */
  isDone?: boolean
  /**
   * Adds an online meeting that lasts as long as the plan, so 18:00 to 19:00 gives 3600 seconds.
   */
  meetingCode?: string
  /**
   * Written as a result of type 1, dated at the end of the plan or now, whichever comes first.
   */
  result?: string
  comment?: string
}

/**
 * The position of a seed decides which customers it is linked to. As listed, the seeds at 1, 2, 4,
 * 5 and 7 take customers 1, 2 and 3, 4, 5 and 7, so none is shared; a seed put in between shifts
 * those after it and may make them overlap.
 */
export const planSeeds: PlanSeed[] = [
  {
    title: '晨会：过一遍本周重点客户',
    content: '每人准备两个在谈项目，讲清楚卡在哪里。',
    type: '内部会议',
    by: 0,
    with: [1, 9],
    copied: [8],
    day: 0,
    from: '08:30',
    to: '09:00',
    isDone: true,
    result: '在谈项目 14 个，三个需要技术支持，已排期。',
  },
  {
    title: '回访验收进度',
    content: '问清验收单还差哪些签字，约好补签的时间。',
    type: '电话沟通',
    level: 'important',
    by: 0,
    copied: [9],
    day: 0,
    from: '10:30',
    to: '11:00',
    customers: 1,
  },
  {
    title: '到现场看产线布局',
    content: '带上三号车间的图纸，量一下输送段的标高。',
    type: '拜访客户',
    level: 'emergency',
    by: 0,
    with: [1],
    copied: [9],
    day: 0,
    from: '14:00',
    to: '17:00',
    customers: 2,
    visit: 'planned',
  },
  {
    title: '季度复盘',
    content: '看各区域的回款和在手订单。',
    type: '内部会议',
    level: 'general',
    by: 9,
    with: [0, 1, 10, 11],
    copied: [8],
    day: 0,
    from: '18:00',
    to: '19:00',
    meetingCode: '482 016 735',
  },
  {
    title: '送样件并确认外观标准',
    content: '样件三套，和品质部一起定判定标准。',
    type: '拜访客户',
    by: 1,
    copied: [0],
    day: 0,
    from: '13:30',
    to: '16:00',
    customers: 1,
    visit: 'begun',
  },
  {
    title: '陪同客户验收装箱线',
    content: '连续运行两小时，记录停机次数。',
    type: '现场调试',
    level: 'important',
    by: 0,
    with: [1],
    copied: [9],
    day: -1,
    from: '09:00',
    to: '12:00',
    customers: 1,
    visit: 'over',
    isDone: true,
    result: '运行 2 小时 10 分，停机一次，客户认可，验收单已签。',
    comment: '辛苦了，把停机原因写进交付报告。',
  },
  {
    title: '整理年度框架协议的报价',
    content: '按去年的用量给三档价格。',
    type: '内部会议',
    by: 0,
    copied: [8],
    day: -1,
    from: '15:00',
    to: '17:30',
  },
  {
    title: '拜访新线索，了解产能',
    content: '先听对方讲痛点，不急着报价。',
    type: '拜访客户',
    by: 1,
    copied: [0],
    day: 1,
    from: '09:30',
    to: '11:30',
    customers: 1,
    visit: 'planned',
  },
  {
    title: '备件库存盘点',
    content: '重点看易损件，低于两套的列清单。',
    type: '内部会议',
    by: 2,
    copied: [0],
    day: 2,
    from: '14:00',
    to: '16:00',
  },
  {
    title: '准备下季度的客户拜访计划',
    content: '先按区域分组，再和各组约好时间。',
    type: '内部会议',
    by: 0,
    copied: [8],
    day: 0,
    from: '09:00',
    to: '18:00',
    days: 3,
  },
]

/** Written every day by one of the staff, and copied to the manager. */
export const dailyPlan: Omit<PlanSeed, 'day' | 'title'> = {
  content: '按待办清单逐个联系，记下对方的反馈。',
  type: '电话沟通',
  by: 1,
  copied: [0],
  from: '16:30',
  to: '17:30',
}
/**
 * Days on either side of today, both ends included: 28 + 1 + 4 makes 33 daily plans.
 */
export const DAILY_PLANS = { before: 28, after: 4 }

/**
 * One seed becomes three tasks, a week apart, of which only the one of the current week is still
 * open.
 */
interface TaskSeed {
  title: string
  content: string
  /** One of `workTaskTypes`. */
  type: number
  /** From 1, normal, to 4, urgent. */
  priority: number
  /**
   * The author and the handler may be the same person; such a task counts as created, but not as
   * allocated to others.
   */
  by: number
  to: number
  followers?: number[]
  /** Done on site. */
  isOut?: boolean
  /** Belongs to a customer. */
  about?: boolean
}

/**
 * The position spreads the tasks over days and customers: the last seed, at 7, is dated 7 % 5 = 2
 * days back, and again 9 and 16 days back.
 */
export const taskSeeds: TaskSeed[] = [
  {
    title: '补齐本月合同的盖章扫描件',
    content: '缺的几份在共享盘的清单里。',
    type: 1,
    priority: 2,
    by: 8,
    to: 0,
    followers: [9],
  },
  {
    title: '审核视觉检测方案的成本表',
    content: '相机和光源按新供应商的价格算。',
    type: 2,
    priority: 3,
    by: 9,
    to: 0,
    followers: [1, 8, 10, 11],
    about: true,
  },
  {
    title: '更新重点客户的联系人',
    content: '有两家换了采购负责人。',
    type: 1,
    priority: 1,
    by: 0,
    to: 0,
    about: true,
  },
  {
    title: '准备行业展会的样机',
    content: '展位 B3，提前一天进场调试。',
    type: 2,
    priority: 4,
    by: 9,
    to: 0,
    followers: [2],
    isOut: true,
  },
  {
    title: '催收逾期的进度款',
    content: '先对账，再约对方财务确认付款日期。',
    type: 3,
    priority: 4,
    by: 0,
    to: 1,
    followers: [0, 9],
    about: true,
  },
  {
    title: '给客户寄送备件',
    content: '密封圈两套，走顺丰。',
    type: 1,
    priority: 1,
    by: 0,
    to: 2,
    about: true,
  },
  {
    title: '汇总华东区的竞品报价',
    content: '只要最近半年的。',
    type: 2,
    priority: 2,
    by: 0,
    to: 10,
    followers: [0],
  },
  {
    title: '整理售后常见问题',
    content: '按机型分类，发给销售做参考。',
    type: 1,
    priority: 1,
    by: 1,
    to: 2,
    followers: [0],
  },
]
