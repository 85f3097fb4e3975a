/*
 * Checks which sections each list offers and what record comes of the choices made in them.
 * Choices first pass through `settled` with the list's own sections, then through `buildFilter`,
 * which lays them over its empty defaults. The company's own fields stay out of it: their
 * conditions are handed in as an empty list. The last table looks at `numberTyped` alone.
 */
import { beforeEach, expect, it } from 'vitest'
import { useRootStore } from '@/store/root'
import { numberTyped, settled, type Chosen } from '@/util/filters'
import { buildFilter } from './buildFilter'
import { sectionsOf, type ListType } from './filterSections'

const me = '1880000000000000001'
// "Mine" among the follows is sent as the id of the current user, so the store must hold one
// before a record is built.
beforeEach(() => void (useRootStore().userInfo.id = me))
const recordOf = (list: ListType, chosen: Chosen) => buildFilter(list, settled(sectionsOf(list), chosen), [])

// The titles are joined and compared as one text, so their order counts as well. Sections without
// a title drop out and are not noticed here.
it.each<[ListType, string]>([
  ['customer', '关注 创建时间 放弃时间 是否成交'],
  ['clue', '标签 关注 状态 创建时间 创建人 领取时间 是否成交 线索阶段 公海池'],
  ['cluePool', '标签 关注 状态 创建时间 创建人 放弃时间 是否成交 线索阶段'],
  ['opportunity', '关注 创建时间 放弃时间 商机阶段 阶段变更时间'],
  ['quotation', '创建时间 报价单编号'],
  ['collection', '创建时间 回款时间 公司收款账户 回款方式 开票金额'],
  ['plan', '创建时间 回款时间 是否回款 公司收款账户 回款方式 开票金额'],
  ['invoice', '创建时间 状态 开票项目 开票类型 发票类型 开票金额'],
  ['ticket', '创建时间 状态 处理人 工单类型 工单模板'],
  ['call', '通话日期 类型 语音转文字 是否接通 是否AI质检 通话时长 联系号码'],
  ['sms', '发送时间 类型'],
  ['follow', '创建时间'],
])('%s can be narrowed by %s', (list, titles) => {
  expect(
    sectionsOf(list)
      .flatMap(({ title }) => title ?? [])
      .join(' '),
  ).toBe(titles)
})

/**
 * The chosen days hold three texts, of which the records below take up the first two, as beginning
 * and end.
 */
const day = ['2026-12-01 00:00:00', '2026-12-02 23:59:59', '']

// Only the members named here are compared, but a list among them must match in full. Amounts go
// out in thousandths: 64.1 becomes 64100. When the ends are crossed, as with 500 and 200, the
// lower one is what was typed first, 500000, and the upper one stays empty.
it.each<[string, ListType, Chosen, object]>([
  [
    'nothing',
    'customer',
    {},
    { beginTime: '', isMake: [], isAttention: 0, attentionUserId: [], detailList: [] },
  ],
  [
    'days, by the list',
    'clue',
    { creationTime: day, clueTime: day },
    { beginTime: day[0], endTime: day[1], drawBeginTime: day[0], drawEndTime: day[1] },
  ],
  ['days of the pool', 'cluePool', { clueTime: day }, { abandonBeginTime: day[0], abandonEndTime: day[1] }],
  ['no days where a list asks for none', 'agent', {}, { abandonBeginTime: '', abandonEndTime: '' }],
  [
    'no days of stages for clues',
    'clue',
    {},
    { processSwitchTimeBeginTime: '', processSwitchTimeEndTime: '' },
  ],
  ['my follows', 'customer', { attention: ['mine'] }, { isAttention: 1, attentionUserId: [me] }],
  [
    'all follows',
    'customer',
    { attention: ['all'], followers: ['7'] },
    { isAttention: 1, attentionUserId: ['7'] },
  ],
  [
    'all follows and mine',
    'customer',
    { attention: ['mine', 'all'] },
    { isAttention: 1, attentionUserId: [] },
  ],
  [
    'all follows and mine, with names',
    'customer',
    { attention: ['mine', 'all'], followers: ['7'] },
    { attentionUserId: ['7', me] },
  ],
  ['names without the follows', 'customer', { followers: ['7'] }, { isAttention: 0, attentionUserId: [] }],
  ['the status that hidden chips start with', 'toClue', { status: ['1', '2'] }, { status: ['1', '2'] }],
  ['collected', 'plan', { isMake: ['1'] }, { isMake: ['1'], isArrival: '1' }],
  ['collected taken back', 'plan', { isMake: [] }, { isMake: [], isArrival: undefined }],
  ['an exact amount', 'invoice', { money: ['64.1'] }, { moneyMin: 64100, moneyMax: '' }],
  ['an unfinished amount', 'invoice', { money: ['0', '.'] }, { moneyMin: 0, moneyMax: '' }],
  ['crossed amounts', 'collection', { money: ['500', '200'] }, { moneyMin: 500_000, moneyMax: '' }],
  ['a template', 'ticket', { templateId: ['9'] }, { templateId: '9', ticketTemplateTypeId: [] }],
  ['a number', 'quotation', { q: ['BJ-7'] }, { q: 'BJ-7' }],
])('sends %s', (_, list, chosen, sent) => {
  expect(recordOf(list, chosen)).toMatchObject(sent)
})

// Only the first point survives, so 1.2.3 becomes 1.23. The result stays a text, which is why the
// leading zero of 057188 is kept.
it.each([
  ['abc', ''],
  ['1,200.50', '1200.50'],
  ['1.2.3', '1.23'],
  ['057188', '057188'],
])('takes %j for %j where a number is asked for', (text, number) => {
  expect(numberTyped(text)).toBe(number)
})
