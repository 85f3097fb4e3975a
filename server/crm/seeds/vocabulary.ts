/** The short lists that an administrator keeps. Each entry becomes a record of the table named. */
const named = (names: string, common: object = {}) =>
  names.split(' ').map((name, index) => ({ name, sort: index + 1, isEnable: 1, ...common }))

/** How likely a deal is in its stage, in per cent. */
const odds: Partial<Record<string, number>> = { 初步接洽: 10, 需求确认: 30, 方案报价: 60, 商务谈判: 80 }

export const vocabulary: Record<string, Record<string, unknown>[]> = {
  pool: named('华东公海 展会线索池 官网线索池'),
  // the won stage and then the lost one stand last
  process: [
    ...named('初步接洽 需求确认 方案报价 商务谈判 赢单 输单', { type: 'opportunity' }),
    ...named('新线索 已联系 有意向 转为客户 无效', { type: 'clue' }),
  ].map(stage => ({
    ...stage,
    isTrade: ['赢单', '转为客户'].includes(stage.name) ? 1 : 0,
    isLose: ['输单', '无效'].includes(stage.name) ? 1 : 0,
    odds: odds[stage.name],
  })),
  processBoost: [
    ...named('标准销售流程 大客户流程', { objectType: 'opportunity' }),
    ...named('线索培育流程', { objectType: 'clue' }),
  ],
  followType: [
    ...named('电话 上门拜访 微信 邮件 视频会议', { type: 'follow' }),
    ...named('价格过高 选择同行 项目取消 预算不足', { type: 'cause' }),
    ...named('号码无效 没有需求 重复线索', { type: 'valid_cause' }),
  ],
}

export interface StageTask {
  name: string
  /** Is done by filling these in; without any by writing a follow-up. */
  fields?: string[]
}

/** What is to be done in a stage. */
export const stageTasks: Partial<Record<string, StageTask[]>> = {
  新线索: [{ name: '首次电话联系' }, { name: '补全需求信息', fields: ['needs', 'budget', 'demand'] }],
  已联系: [{ name: '确认意向产品', fields: ['needs'] }],
  有意向: [{ name: '发送产品资料' }],
  初步接洽: [{ name: '拜访客户' }, { name: '登记预算', fields: ['money', 'dealDate'] }],
  需求确认: [{ name: '确认涉及产品', fields: ['needs', 'plan'] }, { name: '现场勘察' }],
  方案报价: [{ name: '讲解方案与报价' }],
  商务谈判: [{ name: '更新预计成交日期', fields: ['dealDate'] }],
}

/** Category, below the one that stands before it → its products with number and price in yuan. */
export const catalogue: Record<string, [name: string, number: string, price: number, unit: string][]> = {
  视觉检测: [
    ['单工位外观检测机', 'VS-100', 168_000, '台'],
    ['六面检测机', 'VS-600', 356_000, '台'],
  ],
  '视觉检测/相机与光源': [['线扫相机模组', 'VS-L8K', 42_500, '套']],
  输送分拣: [
    ['模块化滚筒输送段', 'CV-20', 9_800, '米'],
    ['摆轮分拣机', 'CV-W12', 128_000, '套'],
  ],
  自动包装: [
    ['自动装箱机', 'PK-30', 286_000, '台'],
    ['缠绕打包机', 'PK-R2', 76_000, '台'],
  ],
  机器人工作站: [
    ['码垛工作站', 'RB-P50', 420_000, '套'],
    ['上下料工作站', 'RB-L10', 335_000, '套'],
  ],
}

/** Where customers pay to. */
export const companyAccounts = [
  {
    id: '1700000000000000101',
    invoiceRise: '杭州青屿自动化设备有限公司',
    openingBank: '中国银行滨江支行 3561 5830 2210',
  },
  {
    id: '1700000000000000118',
    invoiceRise: '杭州青屿自动化设备有限公司',
    openingBank: '杭州银行江南支行 3301 0401 6000',
  },
]
