/** The fields that the sample companies keep of their records, as an administrator would set them up. */
import {
  amount,
  checkbox,
  date,
  dateRange,
  email,
  field,
  group,
  image,
  number,
  percent,
  phone,
  radio,
  richText,
  text,
  textarea,
  upload,
  user,
  type FieldSeed,
} from './fields.ts'

/** What a rule does to fields while a choice field holds one of the options. */
interface RuleSeed {
  /**
   * One effect for each rule; a field that needs two effects takes two rules.
   */
  effect: 'show' | 'required' | 'readonly'
  /**
   * The systemFields acted on. They may stand in another group than the choice field, or in none.
   */
  fields: string[]
  /**
   * The systemField of the choice that is watched.
   */
  when: string
  /**
   * Option labels as spelled in that field's options; the rule applies while any one of them is
   * chosen. A label changed there has to be changed here too.
   */
  holds: string[]
}

/**
 * Rules and dependencies refer to fields by systemField, so a field that is renamed must be
 * renamed in them as well.
 */
export interface FormSeed {
  fields: FieldSeed[]
  rules?: RuleSeed[]
  /** A choice field offers only the options that go with the parent's. */
  depends?: { field: string; parent: string; options: Record<string, string[]> }[]
}

/**
 * This and the next two are pieces of attributes, spread together where a field needs several, as
 * in a customer's type, which is both required and tiled.
 */
const must = { isMust: 1 }
/**
 * Replaces the drop-down that choice sets by default.
 */
const tiled = { mode: 'tiled' }
const masked = { isMasked: 1 }

/**
 * Written out because group would set the type to 'group', while this one has a type of its own.
 * Customers and clues share this one object, so a change made to it for one form shows in the
 * other.
 */
const address: FieldSeed = {
  formType: 'region_location',
  systemField: 'region_location',
  name: '公司地址',
  attributes: {},
  children: [
    field('country')('country', '国家'),
    field('province')('province', '省'),
    field('city')('city', '市'),
    field('district')('district', '区'),
    field('street')('street', '街道'),
    text('address', '详细地址'),
    field('location')('addressLocation', '地图位置'),
  ],
}

/**
 * Used three times in the customer form: the keys are the options of industry, the flattened lists
 * are those of subIndustry, and the whole is the dependency between them. A new industry added
 * here reaches all three places.
 */
const industries = {
  汽车零部件: ['动力总成', '车身结构', '新能源三电'],
  电子制造: ['消费电子', '半导体封测', '连接器'],
  食品饮料: ['乳制品', '休闲食品', '调味品'],
  医药包装: ['制剂', '医疗器械'],
  物流仓储: ['快递分拨', '冷链'],
}

/**
 * Works like industries, but 上午 and 下午 stand under two parents, so the flattened options are
 * passed through a Set to list each once. 不再联系 offers no times at all, and a rule in the contacts
 * form makes contactTime read-only for it.
 */
const contactTimes = {
  电话: ['上午', '下午'],
  微信: ['上午', '下午', '晚上'],
  邮件: ['随时'],
  不再联系: [],
}

/**
 * sourceRule depends on the label 其他, so it has to stay in this list.
 */
const sources = ['展会', '老客户介绍', '官网咨询', '电话开发', '其他']
/**
 * Labels for the needs of customers, clues and opportunities; they are options of a field, not
 * rows of the product form below.
 */
const products = ['视觉检测', '输送分拣', '自动包装', '机器人工作站', '产线软件']

/**
 * Shared by customers and clues, which both have a source and a sourceNote: the note appears once
 * 其他 is chosen.
 */
const sourceRule: RuleSeed = { effect: 'show', fields: ['sourceNote'], when: 'source', holds: ['其他'] }

/**
 * The systemFields are what seeds write by: valuesFrom drops an entry whose name has no field, so
 * a renamed field loses its sample data without an error. Formulas are plain quoted strings, not
 * template literals; they name fields as form_ plus the systemField and must stay unevaluated
 * here. In quotation_particular they build on each other: a selling_price of 2000 at a discount of
 * 90 gives a price of 1800, a quantity of 3 gives money of 5400, and taxMoney is 6102. In
 * opportunity, money of 100,000 at odds of 30 gives an expectedMoney of 30,000.
 */
export const formSeeds: Record<string, FormSeed> = {
  customer: {
    fields: [
      group('basic', '基本信息', [
        { ...text('name', '客户名称', { ...must, isUnique: 1 }), remark: '请输入公司全称' },
        text('secondName', '厂区'),
        radio('type', '客户类型', ['终端客户', '系统集成商', '经销商'], { ...must, ...tiled }),
        radio('grade', '客户等级', ['A级', 'B级', 'C级'], must),
        radio('industry', '所属行业', Object.keys(industries)),
        radio('subIndustry', '细分行业', Object.values(industries).flat()),
        checkbox('needs', '关注产品', products, tiled),
        radio('source', '客户来源', sources),
        text('sourceNote', '来源说明'),
        phone('phone', '公司电话'),
        text('website', '公司网站'),
      ]),
      address,
      group('business', '经营情况', [
        number('staffCount', '员工人数'),
        amount('revenue', '年产值'),
        date('foundedOn', '成立日期'),
        percent('share', '预计份额'),
        dateRange('frame', '框架协议期限'),
        user('presales', '售前顾问'),
        field('customer')('parentCompany', '母公司'),
      ]),
      textarea('remark', '备注', { limitWords: { isEnable: 1, minWordsNumber: 0, maxWordsNumber: 500 } }),
      image('photos', '厂区照片'),
      upload('files', '资料附件'),
    ],
    rules: [sourceRule, { effect: 'required', fields: ['phone'], when: 'grade', holds: ['A级'] }],
    depends: [{ field: 'subIndustry', parent: 'industry', options: industries }],
  },

  contacts: {
    fields: [
      text('name', '姓名', must),
      radio('role', '角色', ['决策人', '技术负责人', '采购', '使用人'], tiled),
      phone('mobile', '手机', { ...must, isUnique: 1 }),
      phone('phone', '办公电话'),
      phone('privatePhone', '私人电话', masked),
      email('email', '邮箱'),
      text('department', '部门'),
      text('position', '职务'),
      text('influence', '决策影响'),
      radio('contactBy', '首选联系方式', Object.keys(contactTimes)),
      radio('contactTime', '方便时间', [...new Set(Object.values(contactTimes).flat())], tiled),
      date('birthday', '生日'),
      checkbox('interests', '兴趣', ['钓鱼', '羽毛球', '徒步', '茶', '摄影']),
      field('region')('region', '籍贯'),
      image('card', '名片'),
      field('contacts')('introducer', '介绍人'),
      textarea('remark', '备注'),
    ],
    rules: [
      { effect: 'show', fields: ['influence'], when: 'role', holds: ['决策人', '技术负责人'] },
      { effect: 'required', fields: ['email'], when: 'role', holds: ['采购'] },
      { effect: 'readonly', fields: ['contactTime'], when: 'contactBy', holds: ['不再联系'] },
    ],
    depends: [{ field: 'contactTime', parent: 'contactBy', options: contactTimes }],
  },

  clue: {
    fields: [
      text('name', '线索名称', must),
      text('contactsName', '联系人'),
      phone('mobile', '手机', { ...must, ...masked }),
      phone('phone', '座机'),
      radio('source', '线索来源', sources),
      text('sourceNote', '来源说明'),
      checkbox('needs', '意向产品', products, tiled),
      amount('budget', '预算'),
      address,
      textarea('demand', '需求描述'),
    ],
    rules: [sourceRule],
  },

  opportunity: {
    fields: [
      text('name', '商机名称', must),
      amount('money', '预算金额', must),
      percent('odds', '赢单概率', { defaultValue: 30 }),
      amount('expectedMoney', '预期收入', { isFormula: 1, formula: '${form_money}*${form_odds}/100' }),
      date('dealDate', '预计成交日期'),
      checkbox('needs', '涉及产品', products, tiled),
      field('location')('site', '项目现场'),
      field('branch')('supportBranch', '支持部门'),
      richText('plan', '方案要点'),
    ],
  },

  quotation: {
    fields: [
      text('name', '报价主题', must),
      date('validUntil', '有效期至', must),
      radio('payment', '付款方式', ['预付三成', '货到付款', '月结 30 天', '月结 60 天']),
      amount('quote_amount', '报价总额'),
      field('relevance')('reference', '参考案例', { moduleType: 'customer' }),
      textarea('remark', '备注'),
    ],
  },

  quotation_particular: {
    fields: [
      amount('selling_price', '标准售价'),
      percent('discount', '折扣', { defaultValue: 100 }),
      amount('price', '单价', { isFormula: 1, formula: '${form_selling_price}*${form_discount}/100' }),
      number('quantity', '数量', { ...must, defaultValue: 1 }),
      amount('money', '金额', { isFormula: 1, formula: '${form_price}*${form_quantity}' }),
      field('formula')('taxMoney', '含税金额', {
        fieldFormType: 'amount',
        showAmount: { isEnable: 1, amountType: 'CNY' },
        formula: '${form_money}*1.13',
      }),
      text('remark', '备注'),
    ],
  },

  contract: {
    fields: [
      text('name', '订单名称', must),
      text('number', '客户合同号'),
      amount('money', '订单金额', must),
      date('signDate', '签订日期', must),
      dateRange('period', '交付周期'),
      radio('payment', '付款方式', ['预付三成', '货到付款', '月结 30 天', '月结 60 天'], must),
      field('opportunity')('nextOpportunity', '后续商机'),
      field('quotation')('referenceQuotation', '参考报价单'),
      field('contract')('frameContract', '框架合同'),
      field('signature')('signature', '客户签名'),
      upload('files', '合同附件'),
      richText('terms', '特别条款'),
    ],
  },

  product: {
    fields: [
      text('name', '产品名称', must),
      text('number', '产品编号', must),
      amount('price', '标准售价', must),
      text('unit', '单位'),
    ],
  },

  agent: {
    fields: [
      text('name', '代理商名称', { ...must, isUnique: 1 }),
      radio('grade', '代理级别', ['金牌', '银牌', '授权'], must),
      phone('phone', '联系电话'),
      field('region')('region', '代理区域'),
      percent('rebate', '返点'),
      textarea('remark', '备注'),
    ],
  },

  deputy: {
    fields: [
      text('name', '合伙人名称', must),
      radio('grade', '合伙人级别', ['城市合伙人', '行业合伙人'], must),
      field('mobile')('phone', '联系电话'),
      text('address', '常驻地址'),
    ],
  },
}
