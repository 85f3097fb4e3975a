/** What tickets can be filed for: each template has fields, modules and a way through the company of its own. */
import type { FormSeed } from '../../crm/seeds/forms.ts'
import {
  amount,
  checkbox,
  date,
  field,
  image,
  number,
  phone,
  radio,
  text,
  textarea,
  upload,
  type FieldSeed,
} from '../../crm/seeds/fields.ts'
import type { FlowNode, NodeOperation } from '../../flow/engine.ts'

/** Who handles a node: the service department, a manager, or whom the starter or the node before names. */
export interface TicketNode extends FlowNode {
  by: 'service' | 'manager' | 'starter' | 'before'
}

export interface TicketTemplate {
  id: string
  name: string
  color: string
  templateTypeId: string
  typeName: string
  form: FormSeed
  /** Which of the fixed fields are offered; 1 when on. */
  component: Record<string, 0 | 1>
  /** Types of its modules. */
  modules: string[]
  nodes: TicketNode[]
}

const operation = (type: string, label: string): NodeOperation => ({ type, label })
const [refuse, rebut, transfer, suspend, giveBack, edit, signIn, signOut] = [
  operation('refuse', '拒绝'),
  operation('rebut', '驳回'),
  operation('transfer', '转办'),
  operation('up', '挂起'),
  operation('reject', '退回'),
  operation('edit', '填写'),
  operation('signIn', '签到'),
  operation('signOut', '签退'),
] as const

const work = (
  key: string,
  name: string,
  by: TicketNode['by'],
  selectValue: FlowNode['selectValue'],
  operations: NodeOperation[],
): TicketNode => ({ key, name, taskName: `${name}人`, by, selectValue, category: 2, operations })

const approval = (
  key: string,
  name: string,
  by: TicketNode['by'],
  operations: NodeOperation[],
): TicketNode => ({ ...work(key, name, by, 'ASSIGNEE', operations), category: 1 })

const repairWay: TicketNode[] = [
  work('accept', '受理派单', 'service', 'DEPT', [operation('assign', '派工'), transfer, suspend, refuse]),
  work('repair', '上门维修', 'before', 'ASSIGNEE', [
    signIn,
    signOut,
    edit,
    operation('agree', '维修完成'),
    giveBack,
    transfer,
    suspend,
  ]),
  approval('check', '质量确认', 'manager', [operation('agree', '同意'), refuse, giveBack]),
]

const partsWay: TicketNode[] = [
  approval('approve', '备件审批', 'starter', [operation('agree', '同意'), refuse, rebut, transfer]),
  work('send', '备件发货', 'starter', 'USERS', [operation('agree', '已发货'), giveBack, transfer]),
  work('deliver', '送达确认', 'starter', 'DEPT', [operation('agree', '已送达'), giveBack, suspend]),
]

const shortWay = (name: string): TicketNode[] => [
  work('handle', name, 'service', 'USERS', [
    signIn,
    signOut,
    edit,
    operation('agree', '已完成'),
    transfer,
    suspend,
    refuse,
  ]),
]

const must = { isMust: 1 }
const atStart = { isCreate: 1 }

/** Filled in when the ticket is filed. */
const first = (fields: FieldSeed[]): FieldSeed[] =>
  fields.map(one => ({ ...one, attributes: { ...one.attributes, ...atStart } }))

/** Every template has a title and a description, and a field for what came of it, which staff fill in later. */
const form = (...fields: FieldSeed[]): FormSeed => ({
  fields: [
    ...first([text('title', '标题', must), ...fields, textarea('content', '问题描述', must)]),
    textarea('result', '处理结果'),
  ],
})

const common = {
  isCooperate: 1,
  isCustomer: 1,
  isContract: 1,
  isOpportunity: 0,
  isAssociate: 1,
  isDeadlines: 1,
  isProcessor: 1,
} as const

type Draft = Pick<TicketTemplate, 'name' | 'form' | 'nodes'> & Partial<TicketTemplate>

const colours = ['#2c68ff', '#10c6b3', '#ffae00', '#8f63d1', '#f25847']

const templateType = (number: number, typeName: string, drafts: Draft[]) => {
  const id = `17000000000000011${number}0`
  return {
    id,
    name: typeName,
    templates: drafts.map((draft, index): TicketTemplate => ({
      id: `17000000000000011${number}${index + 1}`,
      templateTypeId: id,
      typeName,
      color: colours[(number + index) % colours.length]!,
      component: common,
      modules: [],
      ...draft,
    })),
  }
}

export const ticketTemplateTypes = [
  templateType(1, '售后服务', [
    {
      name: '设备报修',
      modules: ['obj_device'],
      nodes: repairWay,
      form: {
        ...form(
          radio('urgency', '影响程度', ['停机', '降速运行', '不影响生产'], must),
          date('stoppedOn', '停机日期'),
          phone('phone', '现场联系电话', must),
          field('location')('site', '设备位置'),
          image('photos', '现场照片'),
        ),
        rules: [{ effect: 'show', fields: ['stoppedOn'], when: 'urgency', holds: ['停机'] }],
      },
    },
    {
      name: '备件更换',
      modules: ['obj_part'],
      nodes: partsWay,
      component: { ...common, isProduct: 1 },
      form: form(text('machine', '设备型号', must), upload('files', '铭牌或图纸')),
    },
    {
      name: '定期保养',
      modules: ['obj_device'],
      nodes: shortWay('现场保养'),
      form: form(
        date('plannedOn', '希望日期'),
        checkbox('scope', '保养内容', ['润滑', '皮带', '光源', '气路']),
      ),
    },
  ]),
  templateType(2, '安装调试', [
    {
      name: '进场安装',
      nodes: shortWay('现场安装'),
      component: { ...common, isOpportunity: 1 },
      form: form(date('plannedOn', '进场日期', must), number('people', '配合人数')),
    },
    {
      name: '联机调试',
      nodes: shortWay('远程调试'),
      form: form(radio('line', '通讯方式', ['Modbus TCP', 'Profinet', 'EtherCAT'])),
    },
  ]),
  templateType(3, '培训咨询', [
    {
      name: '操作培训',
      nodes: shortWay('安排培训'),
      form: form(number('people', '参加人数', must), date('plannedOn', '希望日期')),
    },
    { name: '工艺咨询', nodes: shortWay('答复'), component: { isCustomer: 1 }, form: form() },
  ]),
]

export const ticketTemplates = ticketTemplateTypes.flatMap(({ templates }) => templates)

interface TicketModule {
  name: string
  form: FormSeed
  /** Its rows are decided on apart from their ticket. */
  needsConsent: boolean
}

/** The link from a row to its ticket is a field of its own for each template that has the module. */
const module = (type: string, name: string, fields: FieldSeed[], needsConsent = false): TicketModule => ({
  name,
  needsConsent,
  form: {
    fields: [
      ...fields,
      ...ticketTemplates
        .filter(({ modules }) => modules.includes(type))
        .map(({ id, name }) => ({ ...field('master')(`ticket_${id}`, `所属${name}`), masterTableId: id })),
    ],
  },
})

/** Repeatable parts of a ticket, by type. */
export const ticketModules: Record<string, TicketModule> = {
  obj_device: module('obj_device', '设备明细', [
    text('device', '设备名称', must),
    text('serial', '序列号', must),
    radio('fault', '故障现象', ['无法启动', '异响', '误检', '通讯中断', '其他']),
  ]),
  obj_part: module(
    'obj_part',
    '备件明细',
    [text('part', '备件名称', must), number('quantity', '数量', must), amount('money', '金额')],
    true,
  ),
}
