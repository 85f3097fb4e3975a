/*
 * Runs two tables of cases through `crmLinks` and `tellEvent`, with neither server nor screen.
 * What they return is folded into short strings first, so that a row can state its outcome in
 * words: the links with their marks, or the one line that an event is told by. Two more cases
 * stand alone: a company that does not link customers, and a kind of event that has no teller.
 */
import { expect, it } from 'vitest'
import { crmLinks, type FriendLinks } from './crmLinks'
import { tellEvent, type FriendEvent } from './friendEvents'

/**
 * It names a customer as well, yet the row for a clue expects no customer: that link is hidden
 * while `objectType` is 'clue'.
 */
const clue = { id: '1', name: '展会线索', customerId: '3', customerName: '汇岳制药' }
const contact = { id: '2', name: '于少华', customerId: '3', customerName: '汇岳制药' }

/** `+` can be added, `-` can be untied. */
it.each<[string, FriendLinks, string[]]>([
  ['nothing', {}, ['clue +', 'contacts +', 'customer +']],
  ['a clue', { objectId: '1', objectType: 'clue', crmClue: clue }, ['clue 展会线索 -']],
  [
    'a contact',
    { objectId: '2', objectType: 'contacts', crmContacts: contact },
    ['contacts 于少华 -', 'customer 汇岳制药'],
  ],
  [
    'a customer',
    { objectId: '3', objectType: 'customer', crmContacts: { customerId: '3', customerName: '汇岳制药' } },
    ['customer 汇岳制药 -'],
  ],
])('offers what can be done with a friend who is linked to %s', (_name, friend, shown) => {
  // Parts that are missing or false drop out: an unnamed link that can be added reads 'clue +',
  // and a customer who comes with a contact has no mark at all.
  const links = crmLinks(friend, true).map(({ kind, name, canAdd, canUntie }) =>
    [kind, name, canAdd && '+', canUntie && '-'].filter(Boolean).join(' '),
  )
  expect(links).toEqual(shown)
})

// With nothing linked, the setting alone decides. The link is still listed, only without the right
// to add.
it('offers no customer where the company does not link them', () =>
  expect(crmLinks({}, false).find(({ kind }) => kind === 'customer')).toMatchObject({ canAdd: false }))

const context = { userName: '陈志远', tagName: (id = '') => `标签${id}`, fieldNames: '决策角色' }

// The row with `tagIds` 1 and 2 beside `tagId` 3 holds the rule that the list wins over the single
// id.
it.each<[Partial<FriendEvent>, string]>([
  [
    { type: 'create', content: { addWay: 1, smartCodeName: '展会码' } },
    '好友通过扫描智能码【展会码】添加【陈志远】成为好友',
  ],
  [
    { type: 'create', content: { addWay: 1 }, userName: '林晓彤', friends: { name: '于少华' } },
    '企业成员【林晓彤】 和【于少华】通过【 扫描二维码】成为好友',
  ],
  [{ type: 'create', content: { addWay: 0 } }, '企业成员【】 和【】通过【 未知来源】成为好友'],
  [{ type: 'create', content: { addWay: 16 } }, '企业成员【】 和【】通过【 通过获客链接添加】成为好友'],
  [{ type: 'modify_user' }, '决策角色等被修改'],
  [{ type: 'relation_crm', associateType: 'customer', associateName: '汇岳制药' }, '关联了客户 汇岳制药'],
  [{ type: 'remove_relation_crm_clue', content: { crmClue: { name: '展会线索' } } }, '解绑了线索 展会线索'],
  [{ type: 'add_tag', content: { tagIds: ['1', '2'], tagId: '3' } }, '标签1,标签2'],
  [{ type: 'remove_tag', content: { tagId: '3' } }, '标签3'],
])('tells of %j', (event, words) => {
  // The row comes last in the spread, so its `type` replaces the empty one. Just the first of
  // detail, tags and text is compared.
  const told = tellEvent({ id: '1', type: '', createTime: '', ...event }, context)
  expect(told?.detail ?? told?.tags?.join() ?? told?.text).toBe(words)
})

it('leaves out what it does not know', () =>
  expect(tellEvent({ id: '1', type: 'unheard_of', createTime: '' }, context)).toBeUndefined())
