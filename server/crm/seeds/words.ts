/** What names and notes are made of. */

export const surnames = [
  ...'王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕',
]
/**
 * Split at single spaces, so two spaces in a row would add an empty name.
 */
export const givenNames =
  '伟民 建华 志强 海燕 晓峰 丽萍 国平 文静 俊杰 雪梅 立新 春燕 浩然 玉兰 振宇 美玲 宏亮 佳琪 永刚 慧敏 明辉 秀英 子涵 卫东 思远 红霞 鹏飞 婷婷 少华 静怡'.split(
    ' ',
  )

/**
 * Must hold exactly 16 different characters, because brand indexes it by number % 16 and the "!"
 * there hides a missing one, which would end up in the name as the word "undefined".
 */
const firstSyllables = [...'泓瑞恒嘉盛博正汇鼎凯宏益诚朗沐维']
/**
 * Also exactly 16 different characters. In brand the index comes to (5 × low + 3 × high) % 16,
 * with low and high the two hex digits of the number. For one first syllable low is fixed, and as
 * 3 is odd, 16 values of high give 16 different second syllables: 1 gives 瑞澜, 17 gives 瑞骏. From
 * 256 on the names repeat: 256 gives 泓川, as 0 does.
 */
const secondSyllables = [...'川岳霖翰昱澜沃砚骏澄禾拓铭宸锐穗']

/** No two numbers below 256 give the same. */
export const brand = (number: number): string =>
  firstSyllables[number % 16]! + secondSyllables[(number * 5 + (number >> 4) * 3) % 16]!

/**
 * Industry → pairs whose trade and detail belong together. The lists differ in length, three pairs
 * or two, so an index has to be kept within the list of its own industry.
 */
export const trades: Record<string, { trade: string; detail: string }[]> = {
  汽车零部件: [
    { trade: '汽车部件', detail: '动力总成' },
    { trade: '精密机械', detail: '车身结构' },
    { trade: '新能源科技', detail: '新能源三电' },
  ],
  电子制造: [
    { trade: '电子科技', detail: '消费电子' },
    { trade: '半导体', detail: '半导体封测' },
    { trade: '精密电子', detail: '连接器' },
  ],
  食品饮料: [
    { trade: '乳业', detail: '乳制品' },
    { trade: '食品', detail: '休闲食品' },
    { trade: '调味食品', detail: '调味品' },
  ],
  医药包装: [
    { trade: '制药', detail: '制剂' },
    { trade: '医疗器械', detail: '医疗器械' },
  ],
  物流仓储: [
    { trade: '供应链', detail: '快递分拨' },
    { trade: '冷链物流', detail: '冷链' },
  ],
}

/** City, district and a street of its industrial quarter. */
export const locations = [
  { city: '杭州', codes: ['330000', '330100', '330109'], road: '桥南路' },
  { city: '杭州', codes: ['330000', '330100', '330114'], road: '银海街' },
  { city: '宁波', codes: ['330000', '330200', '330212'], road: '启明路' },
  { city: '宁波', codes: ['330000', '330200', '330206'], road: '凤洋一路' },
  { city: '嘉兴', codes: ['330000', '330400', '330411'], road: '正原路' },
  { city: '绍兴', codes: ['330000', '330600', '330603'], road: '柯西大道' },
  { city: '苏州', codes: ['320000', '320500', '320583'], road: '晨淞路' },
  { city: '苏州', codes: ['320000', '320500', '320507'], road: '春申湖路' },
  { city: '无锡', codes: ['320000', '320200', '320214'], road: '锡梅路' },
  { city: '上海', codes: ['310000', '310100', '310114'], road: '园汽路' },
  { city: '上海', codes: ['310000', '310100', '310117'], road: '申港路' },
  { city: '广州', codes: ['440000', '440100', '440112'], road: '开源大道' },
  { city: '深圳', codes: ['440000', '440300', '440306'], road: '福园一路' },
]

export const projects = [
  '视觉检测线',
  '自动装箱线',
  '输送分拣改造',
  '机器人上下料',
  '码垛工作站',
  '产线数据采集',
]

export const followNotes = [
  '电话沟通了产线节拍，目前每分钟 18 件，希望提到 30 件，约好下周去现场看布局。',
  '发了同行业案例和报价说明，对方对检测精度比较关心，想先寄两箱样件做测试。',
  '现场勘查了三号车间，空间够用，但地面有坡度，输送段要做调平。客户希望国庆前完成安装。',
  '采购反馈价格比同行高 8% 左右，解释了备件和两年质保的差别，答应本周内部讨论。',
  '样件测试结果已发：误检率 0.3%，客户认可，准备走立项流程。',
  '拜访了设备部，确认电气接口按他们的标准来做，图纸周五前给到。',
  '客户这边年底预算冻结，项目推到明年一季度，先保持联系。',
  '合同条款基本谈妥，付款比例改为 3:6:1，等对方法务盖章。',
  '设备已到货，售后同事明天进场调试，和车间主任对了停线时间。',
  '回访使用情况，运行稳定，操作工反映换型还是有点慢，已转给工程师优化。',
]

export const demands = [
  '两条包装线想换成自动装箱，目前每班 12 个人工。',
  '外观检测漏检率偏高，客户投诉较多，想了解视觉方案。',
  '新厂房明年三月投产，需要整线输送规划。',
  '想把码垛改成机器人，现场层高 4.2 米。',
  '看了展会上的样机，请发一份资料和大概价格。',
]

/**
 * Longer than the roles below and not in step with them: the two cannot be paired by index.
 */
export const titles = ['总经理', '设备部经理', '采购主管', '生产总监', '工艺工程师', '项目经理', '车间主任']
export const roles = ['决策人', '技术负责人', '采购', '使用人']
