/*
 * Each table row describes one journey entry and the whole sentence expected for it. The three
 * builders supply subject, verb and object, and the test joins them with single spaces. A part
 * that comes out empty still leaves its space, so leading, trailing and doubled spaces in the
 * expected texts count.
 */
import { expect, it } from 'vitest'
import type { CrmEvent } from './event'
import { eventData, eventObj, eventType, type JourneyPlace } from './wording'

/**
 * `eventData` prefers `creatorUser` to `creatorName`, so a row that tests the bare name has to set
 * `creatorUser` to null.
 */
const by = { creatorUser: { id: '1', name: '林晓彤' } }

// `toString`, `constructor` and `valueOf` are names that plain objects inherit: `lookup` must find
// nothing for them, or an inherited function would pass for a wording.
it.each<[expected: string, event: Partial<CrmEvent>, place?: JourneyPlace]>([
  ['林晓彤 编辑了 客户信息', { type: 'modify', objectType: 'customer' }],
  ['林晓彤 转移了 客户', { type: 'transfer', objectType: 'customer' }],
  [
    '陈志远 创建了 订单信息',
    { type: 'create', objectType: 'contract', creatorUser: null, creatorName: '陈志远' },
  ],
  // the status speaks, not who changed it
  ['客户状态 变更为 已通过', { type: 'update_status', objectType: 'customer', updateStatus: 2 }],
  [' 变更为 已驳回', { type: 'update_status', objectType: 'opportunity', updateStatus: 3 }],
  ['线索 变更为 ', { type: 'update_status', objectType: 'clue', updateStatus: '' }],
  [
    '林晓彤 添加了联系记录 ',
    { type: 'follow', objectType: 'customer', followVo: { contactsName: '郑立新' } },
  ],
  ['林晓彤 联系了 郑立新', { type: 'follow', followVo: { contactsId: '7', contactsName: '郑立新' } }],
  ['林晓彤 修改了 线索阶段', { type: 'losed', objectType: 'clue' }],
  ['林晓彤 将商机阶段修改为 输单', { type: 'losed', objectType: 'opportunity' }],
  ['林晓彤 重启了 商机', { type: 'restart', objectType: 'opportunity' }],
  ['林晓彤 企微聊天 消息记录', { type: 'corp_message', objectType: 'contacts' }],
  ['林晓彤 修改了 优先级', { type: 'modify_priority', objectType: 'ticket' }],
  ['林晓彤 关闭了 工单', { type: 'close', objectType: 'ticket' }],
  ['林晓彤 取消挂起了 工单', { type: 'un_suspend', objectType: 'ticket' }],
  ['林晓彤 审核驳回了 工单', { type: 'review_reject', objectType: 'ticket' }],
  ['林晓彤 驳回了 工单', { type: 'review_reject', objectType: 'ticket' }, { isPortal: true }],
  // the finer action goes first, where it has a word of its own
  ['林晓彤 评论了 计划', { type: 'schedule', eventType: 'reply' }],
  ['林晓彤 取消了点赞 ', { type: 'schedule', eventType: 'un_like' }],
  ['林晓彤 编辑了 工单', { type: 'modify', eventType: 'toString', objectType: 'ticket' }],
  ['林晓彤  ', { type: 'constructor', objectType: 'valueOf' }],
  [
    '林晓彤 编辑了 服务报告',
    { type: 'modify', objectType: 'ticket' },
    { modifyObject: 'module', objectTypeName: '服务报告' },
  ],
])('%s', (expected, entry, place) => {
  // The row's entry is spread last so that it can override the default creator.
  const event = { id: '1', type: '', ...by, ...entry }
  // A row without a place passes undefined, which brings in the builders' default `{}`.
  expect([eventData(event), eventType(event, place), eventObj(event, place)].join(' ')).toBe(expected)
})
