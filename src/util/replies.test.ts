/*
 * Covers both directions: what a written reply is stored as, and how replies of tickets, approval
 * forms and plans become one shape. Each list is literal, and the cases compare only the fields
 * that the conversion works out.
 */
import { expect, it } from 'vitest'
import { delHtmlTag } from './richText'
import { followReplies, planReplies, replyMarkup, ticketReplies } from './replies'

const ann = { id: '7', name: '安娜' }
/**
 * Spelled out in full instead of built by the code, so that a change to the stored form shows up
 * here.
 */
const mark =
  '&zwj;<label class="atPart"><span ref="atName" class="atName col23" data-id="7" data-name="@安娜">' +
  '@安娜<span/></label>&zwj; '

it.each([
  { written: { text: 'ok' }, stored: 'ok' },
  { written: { text: '' }, stored: '' },
  { written: { text: 'ok', mentioned: [ann, ann] }, stored: `${mark}${mark}ok` },
  {
    written: { text: '', pictures: ['/a.png', '/b.png'] },
    stored: '<img src="/a.png"></img><img src="/b.png"></img>',
  },
  { written: { text: 'A<b>&', pictures: ['/a.png'] }, stored: 'A&lt;b&gt;&amp;<img src="/a.png"></img>' },
])('writes $stored', ({ written, stored }) => {
  expect(replyMarkup(written)).toBe(stored)
})

it('a typed sign stays one, and a name is no markup', () => {
  // Escaping and then stripping tags must give back exactly what was typed.
  expect(delHtmlTag(replyMarkup({ text: '<b>5 & 6</b>' }))).toBe('<b>5 & 6</b>')
  const odd = replyMarkup({ text: '', mentioned: [{ id: '"><img>', name: '<i>"x' }] })
  const holder = document.createElement('div')
  // Parsing the markup shows what a browser makes of it: the quote in the id must not end the
  // attribute, and the name must come back unescaped from the dataset.
  holder.innerHTML = odd
  expect([holder.querySelector('img, i'), holder.querySelector('span')!.dataset.name]).toEqual([
    null,
    '@<i>"x',
  ])
})

it('replies of a ticket find their quote and their files', () => {
  const file = { id: 'f', fileName: 'a.pdf', fileSize: 1 }
  const list = [
    { id: '1', content: '收到', creatorName: '李雷', creator: '9', ticketEventId: 'e1' },
    { id: '2', content: '好的', creatorUser: { name: '韩梅梅' }, quoteReplyId: '1', ticketEventId: 'e2' },
    { id: '3', quoteReplyId: 'gone', ticketEventId: 'e3' },
  ]
  // Files are matched by the reply's ticketEventId, not its id, so the one for e9 lands nowhere.
  const [first, second, third] = ticketReplies(list, [
    { ...file, objectId: 'e2' },
    { ...file, objectId: 'e9' },
  ])
  expect([first!.author.name, first!.files.length]).toEqual(['李雷', 0])
  expect([second!.quoted?.author.name, second!.quoted?.content, second!.files.length]).toEqual([
    '李雷',
    '收到',
    1,
  ])
  // A quote whose reply is not in the list is dropped without an error.
  expect(third!.quoted).toBeUndefined()
})

it('an approval form is answered by the ids of its follow-ups', () => {
  // The entries have no id of their own; quotes are looked up by the id inside followVo.
  const list = [
    { creatorName: '李雷', followVo: { id: 'f1', content: '同意' } },
    { creatorUser: { name: '韩梅梅' }, followVo: { id: 'f2', quoteFollowId: 'f1' } },
  ]
  expect(followReplies(list).map(({ id, author, quoted }) => [id, author.name, quoted?.content])).toEqual([
    ['f1', '李雷', undefined],
    ['f2', '韩梅梅', '同意'],
  ])
})

it('answers to the results of a plan stand below them', () => {
  // A replyId of 0 means a reply stands by itself. Entry 8 names a parent that is not in the list
  // and does not appear at all.
  const list = [{ id: '5' }, { id: '6', replyId: '5' }, { id: '7', replyId: 0 }, { id: '8', replyId: 'gone' }]
  expect(planReplies(list).map(({ id, answers }) => [id, answers?.map(answer => answer.id)])).toEqual([
    ['5', ['6']],
    ['7', undefined],
  ])
})
