/** What colleagues ask each other's consent for, by templates with fields of their own. */
import { amount, checkbox, dateRange, percent, radio, text } from './fields.ts'
import type { FormSeed } from './forms.ts'

/**
 * Ids are strings because numbers of 19 digits are beyond what a JavaScript number holds exactly;
 * as numbers they would lose their last digits.
 */
interface ApprovalTemplate {
  id: string
  name: string
  color: string
  templateTypeId: string
  form: FormSeed
}

/**
 * Passed as the attributes of a field, which the helpers spread into a new object, so sharing it
 * is harmless.
 */
const must = { isMust: 1 }

/**
 * Stamps the id of the type on each of its templates. The seeds therefore leave templateTypeId
 * out, and a template moved to another type gets the right one by itself.
 */
const templateType = (id: string, name: string, templates: Omit<ApprovalTemplate, 'templateTypeId'>[]) => ({
  id,
  name,
  approvalTemplateVoList: templates.map(template => ({ ...template, templateTypeId: id })),
})

export const approvalTemplateTypes = [
  templateType('1700000000000001210', '销售类', [
    {
      id: '1700000000000001211',
      name: '折扣申请',
      color: '#2c68ff',
      form: {
        fields: [
          percent('discount', '申请折扣', must),
          amount('money', '折后金额', must),
          radio('reason', '申请原因', ['竞争对手报价更低', '长期合作客户', '首单开拓', '批量采购'], must),
        ],
      },
    },
    {
      id: '1700000000000001212',
      name: '样机借用',
      color: '#10c6b3',
      form: {
        fields: [
          text('machine', '样机型号', must),
          dateRange('period', '借用时间', must),
          checkbox('extras', '随机配件', ['电源线', '治具', '说明书', '备用皮带'], { mode: 'tiled' }),
        ],
      },
    },
  ]),
  templateType('1700000000000001220', '行政类', [
    {
      id: '1700000000000001221',
      name: '出差申请',
      color: '#ffae00',
      form: {
        fields: [
          text('place', '目的地', must),
          dateRange('period', '出差时间', must),
          amount('money', '预计费用', must),
        ],
      },
    },
  ]),
]

/**
 * Flattens the types in their order and adds the type's name to each template. The requests below
 * stand in the same order: discount, sample machine, business trip. Their entries name the
 * systemFields of these forms and the labels of their options, so a renamed field or option has to
 * be changed in both places.
 */
export const approvalTemplates = approvalTemplateTypes.flatMap(type =>
  type.approvalTemplateVoList.map(template => ({ ...template, typeName: type.name })),
)

/** What is asked for by each of the templates. */
export const approvalRequests: { content: string; entries: Record<string, string | number | string[]> }[] = [
  {
    content: '客户同时在比两家，对方整线低 5 个点。客户答应本周内签约，申请一次性让利。',
    entries: { discount: 92, money: 486_000, reason: '竞争对手报价更低' },
  },
  {
    content: '客户要用自己的来料跑一周，通过后走立项。',
    entries: { machine: 'VS-100 单工位外观检测机', extras: ['治具', '说明书'] },
  },
  {
    content: '到客户工厂确认产线布局，顺路回访两家老客户。',
    entries: { place: '宁波、慈溪', money: 2_800 },
  },
]
