/** What customers of a machine builder ask for. */
import type { Entry } from '../../crm/seeds/books.ts'
import { sampleFiles } from '../../files/seeds.ts'

export interface Request {
  /** Name of the template. */
  template: string
  title: string
  content: string
  priority?: 1 | 2 | 3 | 4
  /** The template's own fields. */
  entries?: Record<string, Entry>
  /** Days until somebody is to come. */
  plannedIn?: number
  /** Rows of its module. */
  rows?: Record<string, Entry>[]
  files?: typeof sampleFiles
  /** How it ended. */
  done: string
}

export const requests: Request[] = [
  {
    template: '设备报修',
    title: '视觉检测工位频繁误报',
    content: '换了新批次瓶盖后，每分钟约有十几个良品被剔除，重新标定后仍未改善。',
    priority: 2,
    entries: { urgency: '降速运行' },
    rows: [{ device: '外观检测机 QY-V300', serial: 'V300-2207-018', fault: '误检' }],
    done: '更换光源并重新训练模板，误检率降到千分之二',
  },
  {
    template: '备件更换',
    title: '输送线减速电机更换',
    content: '三号线减速电机漏油，希望本周内收到同型号备件。',
    priority: 3,
    entries: { machine: 'QY-C120 输送线' },
    rows: [
      { part: '减速电机 0.75kW', quantity: 1, money: 1860 },
      { part: '骨架油封 35×52×7', quantity: 2, money: 36 },
    ],
    done: '备件已发出，预计次日送达',
  },
  {
    template: '定期保养',
    title: '年度保养预约',
    content: '请在月底停产检修期间安排两台装箱机的保养。',
    entries: { scope: ['润滑', '皮带', '气路'] },
    rows: [{ device: '装箱机 QY-P80', serial: 'P80-2105-004', fault: '其他' }],
    done: '保养完成，已提交保养记录',
  },
  {
    template: '设备报修',
    title: '机器人工作站无法回原点',
    content: '早班开机后提示第三轴编码器异常，断电重启无效，产线停机中。',
    priority: 2,
    entries: { urgency: '停机' },
    files: sampleFiles.slice(0, 1),
    rows: [{ device: '码垛工作站 QY-R20', serial: 'R20-2301-007', fault: '无法启动' }],
    done: '更换编码器电池并重新校零，恢复生产',
  },
  {
    template: '操作培训',
    title: '新员工操作培训',
    content: '本月新入职六名操作工，需要学习换型和日常点检。',
    entries: { people: 6 },
    done: '培训已完成，全部通过考核',
  },
  {
    template: '联机调试',
    title: '与上位系统联机',
    content: '需要把检测结果实时传到车间看板，请协助确认点表。',
    entries: { line: 'Modbus TCP' },
    files: sampleFiles.slice(2, 4),
    done: '点表已确认，数据上传正常',
  },
  {
    template: '工艺咨询',
    title: '透明薄膜能否检测褶皱',
    content: '想了解现有设备加装偏振光源后，能否识别透明薄膜上的褶皱。',
    priority: 4,
    done: '已回复测试报告和加装方案',
  },
  {
    template: '进场安装',
    title: '自动包装线进场安装',
    content: '设备预计下周到货，现场已完成通电通气，请安排工程师进场。',
    entries: { people: 3 },
    plannedIn: 7,
    done: '安装完成，客户已签字验收',
  },
]
