/** The exams of a company. Their times are counted in days from today. */

interface QuestionSeed {
  type: 'radio' | 'checkbox' | 'determine' | 'shortAnswer' | 'inBlanks'
  /** Rich text, as the answer of a short one. */
  title: string
  fraction: number
  /** Letters of the right options, an answer in words, or what belongs into each blank. */
  answer: string | string[]
  options?: string[]
  analysis: string
}

export interface ExamSeed {
  name: string
  days: [from: number, to: number]
  examDuration: number
  passFraction: number
  questions: QuestionSeed[]
  /** So many colleagues have handed it in, and the papers of the last few of them wait for a marker. */
  taken: number
  unmarked: number
}

const yesOrNo = ['正确', '错误']

const machines: QuestionSeed[] = [
  {
    type: 'radio',
    title: '客户每分钟要装 <b>15 箱</b>，纸箱平整，换型不多。首选哪种装箱机？',
    fraction: 10,
    options: ['半自动装箱台', '龙门式装箱机', '并联机械手', '六轴机器人'],
    answer: 'B',
    analysis: '每分钟 8 到 20 箱用龙门式：便宜、结实。',
  },
  {
    type: 'radio',
    title: '码垛只需要平移和旋转时，选哪种机器人？',
    fraction: 10,
    options: ['四轴', '五轴', '六轴'],
    answer: 'A',
    analysis: '四轴足够，也更快；要翻转产品时才用六轴。',
  },
  {
    type: 'checkbox',
    title: '报价前要向客户确认哪些现场条件？',
    fraction: 15,
    options: ['纸箱质量', '气源压力', '成品输送', '办公室面积'],
    answer: ['A', 'B', 'C'],
    analysis: '纸箱、气源和输送最容易漏报。',
  },
  {
    type: 'checkbox',
    title: '哪些抓手适合纸箱？',
    fraction: 15,
    options: ['吸盘', '托举爪', '真空海绵', '电磁铁'],
    answer: ['A', 'C'],
    analysis: '托举爪用于袋子，电磁铁只吸铁件。',
  },
  {
    type: 'determine',
    title: '一条线有多快，取决于最慢的工位。',
    fraction: 10,
    options: yesOrNo,
    answer: 'A',
    analysis: '先改瓶颈，改别处没有用。',
  },
  {
    type: 'shortAnswer',
    title: '客户说“太贵了”。您怎么回答？请写出两步。',
    fraction: 20,
    answer: '<p>先问和什么比。</p><p>和人工比就算三年的账，和同行比就逐项对范围。</p>',
    analysis: '答出“先问比较对象”得 10 分，说出对应做法再得 10 分。',
  },
  {
    type: 'inBlanks',
    title: '合同节拍按实测的（1）折写，留给换料和（2）。',
    fraction: 20,
    answer: ['八五', '小停机'],
    analysis: '每空 10 分。',
  },
]

const secrecy: QuestionSeed[] = [
  {
    type: 'radio',
    title: '手机丢失后，多久内要告诉管理员？',
    fraction: 25,
    options: ['一小时', '一天', '下个工作日'],
    answer: 'A',
    analysis: '越早停用登录，丢的东西越少。',
  },
  {
    type: 'checkbox',
    title: '客户图纸可以怎样传给同事？',
    fraction: 25,
    options: ['系统附件', '私人微信', '公司网盘'],
    answer: ['A', 'C'],
    analysis: '图纸不离开公司的系统。',
  },
  {
    type: 'determine',
    title: '出差时可以把密码告诉同事，请他代为处理。',
    fraction: 25,
    options: yesOrNo,
    answer: 'B',
    analysis: '需要代办时，在系统里转交。',
  },
  {
    type: 'determine',
    title: '离职前要把手里的客户资料交接清楚。',
    fraction: 25,
    options: yesOrNo,
    answer: 'A',
    analysis: '交接单由双方和主管签字。',
  },
]

const safety: QuestionSeed[] = [
  {
    type: 'radio',
    title: '示教模式下，机器人的速度不超过每秒多少毫米？',
    fraction: 20,
    options: ['100', '250', '500'],
    answer: 'B',
    analysis: '使能开关不离手。',
  },
  {
    type: 'determine',
    title: '机器停下就等于断电。',
    fraction: 20,
    options: yesOrNo,
    answer: 'B',
    analysis: '没有挂牌，不伸手。',
  },
  {
    type: 'shortAnswer',
    title: '两米以上作业前要做什么？',
    fraction: 30,
    answer: '系安全带，并办理登高票。',
    analysis: '两项各 15 分。',
  },
  {
    type: 'inBlanks',
    title: '停电操作的顺序：断开、（1）、验电、（2）。',
    fraction: 30,
    answer: ['上锁', '放电'],
    analysis: '每空 15 分。',
  },
]

export const exams: ExamSeed[] = [
  {
    name: '装箱线选型认证',
    days: [-2, 12],
    examDuration: 30,
    passFraction: 60,
    questions: machines,
    taken: 4,
    unmarked: 3,
  },
  {
    name: '信息安全季度测验',
    days: [-5, 25],
    examDuration: 10,
    passFraction: 75,
    questions: secrecy,
    taken: 6,
    unmarked: 0,
  },
  {
    name: '新员工入职考试',
    days: [3, 4],
    examDuration: 45,
    passFraction: 60,
    questions: [...machines.slice(0, 2), ...secrecy],
    taken: 0,
    unmarked: 0,
  },
  {
    name: '安全生产年度考试',
    days: [-40, -33],
    examDuration: 20,
    passFraction: 80,
    questions: safety,
    taken: 12,
    unmarked: 2,
  },
]

/** What colleagues wrote, by question: a good answer and a poor one. */
export const writtenAnswers: Record<string, [good: string, poor: string]> = {
  [machines[5]!.title]: ['先问他和什么比；如果是和人工比，就一起算三年的账。', '给他打个折。'],
  [safety[2]!.title]: ['系好安全带，先办登高票。', '戴手套'],
}
