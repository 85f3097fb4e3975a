/** What the AI found in a call, by the kind of finding. */
const item = (action: number, itemName: string, report: object, more: object = {}) => ({
  action,
  itemName,
  content: JSON.stringify({ analysis_report: report, ...more }),
})

/**
 * `content` is JSON in a text. The tags sit beside the report, not in it, and may be objects or
 * plain texts; `itemContent` stays outside that text.
 */
export const aiFindings = {
  1: [
    item(5, '更新客户等级', { content: 'A级' }),
    item(6, '客户标签', {}, { tagList: [{ id: '1', name: '重点客户' }, '对价格敏感'] }),
    item(2, '安排计划', {
      schedules: [{ content: '周四上午到厂确认换型流程' }, { content: '周五前发送方案' }],
    }),
  ],
  2: [
    {
      ...item(4, '采购意向', { reason: '客户认可检测速度，主动要求提供书面方案，意向明确。' }),
      itemContent: '客户是否表达了购买或试用的意愿',
    },
  ],
  3: [
    item(1, '沟通摘要', {
      summary: '样件已收到，检测速度满足节拍；换型参数需要做成配方，客户要求邮件发送方案。',
    }),
    item(3, '跟进记录', { reason: '客户要求提供配方换型方案，已答应本周内发送。' }),
  ],
}
