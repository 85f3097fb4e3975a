/** The sample companies: what they are called, and who works for them. */
import { sampleMembers, samplePeople } from '../../people.ts'
import { rights } from './rights.ts'

interface RoleSeed {
  name: string
  rights: string[]
  /** Whose records the role sees: "all", "branchandsub", "branch" or "self". */
  scope: string
}

export interface CompanySeed {
  name: string
  shortName: string
  colour: string
  domain: string
  /** 1: in force, 2: expired. */
  status: 1 | 2
  roles: Record<string, RoleSeed>
  /** How many it has; its other books grow with them. */
  customers: number
  /** Department → the one it belongs to. The first is the top. */
  branches: Record<string, string>
  /** The mailbox is the name in Latin letters; only those who can be asked for by number have a phone here. */
  staff: [name: string, mailbox: string, branch: string, role: string, phone?: string][]
  /** Contacts of its customers who sign in to its portal. */
  members?: [name: string, phone: string][]
}

const roles = {
  manager: { name: '销售经理', rights: rights.everything, scope: 'all' },
  sales: { name: '销售代表', rights: rights.selling, scope: 'self' },
  service: { name: '客服专员', rights: rights.service, scope: 'branch' },
  clerk: { name: '行政专员', rights: rights.learning, scope: 'self' },
  newcomer: { name: '实习生', rights: rights.nothing, scope: 'self' },
  adviser: { name: '销售顾问', rights: rights.advising, scope: 'branchandsub' },
} satisfies Record<string, RoleSeed>

export const companySeeds: CompanySeed[] = [
  {
    name: '杭州青屿自动化设备有限公司',
    shortName: '青屿自动化',
    colour: '#2c68ff',
    domain: 'qingyu.test',
    status: 1,
    customers: 66,
    roles,
    branches: {
      总经办: '',
      销售中心: '总经办',
      华东销售部: '销售中心',
      华南销售部: '销售中心',
      渠道部: '销售中心',
      客户服务部: '总经办',
      市场部: '总经办',
      综合管理部: '总经办',
    },
    staff: [
      ['林晓彤', 'linxiaotong', '华东销售部', 'manager', samplePeople.manager],
      ['陈志远', 'chenzhiyuan', '华东销售部', 'sales', samplePeople.salesperson],
      ['许嘉宁', 'xujianing', '客户服务部', 'service', samplePeople.service],
      ['沈一帆', 'shenyifan', '综合管理部', 'clerk', samplePeople.clerk],
      ['邓佳怡', 'dengjiayi', '市场部', 'newcomer', samplePeople.newcomer],
      ['贺子昂', 'heziang', '华南销售部', 'sales', samplePeople.strangeDevice],
      ['苏婉清', 'suwanqing', '渠道部', 'adviser', samplePeople.consultant],
      ['顾北辰', 'gubeichen', '华南销售部', 'sales', samplePeople.nightOwl],
      ['周明远', 'zhoumingyuan', '总经办', 'manager'],
      ['方雨桐', 'fangyutong', '销售中心', 'manager'],
      ['梁俊杰', 'liangjunjie', '华东销售部', 'sales'],
      ['宋佩琪', 'songpeiqi', '华东销售部', 'sales'],
      ['黄国栋', 'huangguodong', '华南销售部', 'sales'],
      ['欧阳雪', 'ouyangxue', '渠道部', 'sales'],
      ['罗文斌', 'luowenbin', '客户服务部', 'service'],
      ['韩梅', 'hanmei', '客户服务部', 'service'],
      ['谢宇轩', 'xieyuxuan', '市场部', 'clerk'],
    ],
    members: [
      ['秦海峰', sampleMembers.equipmentManager],
      ['叶晓岚', sampleMembers.purchaser],
    ],
  },
  {
    name: '苏州禾舟包装机械有限公司',
    shortName: '禾舟包装',
    colour: '#10a37f',
    domain: 'hezhou.test',
    status: 1,
    customers: 25,
    roles,
    branches: { 总经理室: '', 营销部: '总经理室', 售后服务部: '总经理室' },
    staff: [
      ['林晓彤', 'linxiaotong', '营销部', 'adviser', samplePeople.manager],
      ['苏婉清', 'suwanqing', '营销部', 'adviser', samplePeople.consultant],
      ['陆振华', 'luzhenhua', '总经理室', 'manager'],
      ['钱思源', 'qiansiyuan', '营销部', 'sales'],
      ['吴倩', 'wuqian', '营销部', 'sales'],
      ['曹建平', 'caojianping', '售后服务部', 'service'],
    ],
  },
  {
    name: '宁波远汐贸易有限公司',
    shortName: '远汐贸易',
    colour: '#f2873a',
    domain: 'yuanxi.test',
    status: 2,
    customers: 0,
    roles,
    branches: { 总部: '', 业务部: '总部' },
    staff: [
      ['苏婉清', 'suwanqing', '业务部', 'adviser', samplePeople.consultant],
      ['戴立群', 'dailiqun', '总部', 'manager'],
    ],
  },
]

/** A company that somebody registers from the login screen. */
export const foundedCompany = (name: string, founder: string, phone: string): CompanySeed => ({
  name,
  shortName: name,
  colour: '#7a5af8',
  domain: 'mail.test',
  status: 1,
  customers: 0,
  roles,
  branches: { 总部: '' },
  staff: [[founder, 'admin', '总部', 'manager', phone]],
})
