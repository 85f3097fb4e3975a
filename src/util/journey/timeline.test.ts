/*
 * Checks how a journey is laid out: day headings, ages, badges, the other side of a call, and the
 * links to records and chats. Entries are built by `event`, which fills in the required members so
 * that a case names only what matters to it. The clock stands still during each test, since '今天'
 * and the ages depend on the current time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { CrmEvent } from './event'
import { recordOf, toHref } from './links'
import { badgesOf, contactOf, timelineRows, timeOfDay, timeSince } from './timeline'

beforeEach(() => {
  // Months count from 0, so this is noon on 22 December 2026, local time.
  vi.useFakeTimers({ now: new Date(2026, 11, 22, 12) })
})
afterEach(() => vi.useRealTimers())

const event = (more: Partial<CrmEvent>): CrmEvent => ({ id: '1', type: 'create', ...more })

it('heads each day once, and joins neighbours of one day', () => {
  // 07:00 returns to a day that already has its heading and gets no second one. The empty time
  // gets neither heading nor time of day.
  const times = [
    '2026-12-22 09:00:00',
    '2026-12-22 08:00:00',
    '2026-12-03 10:00:00',
    '2026-12-22 07:00:00',
    '',
  ]
  const rows = timelineRows(times.map(createTime => event({ createTime })))
  expect(rows.map(({ day, isJoined }) => [day, isJoined])).toEqual([
    ['今天', true],
    [undefined, false],
    ['2026年 12月03日', false],
    [undefined, false],
    [undefined, false],
  ])
  expect(rows.map(row => timeOfDay(row.event))).toEqual(['09:00', '08:00', '10:00', '07:00', ''])
})

const SECOND = 1000
const HOUR = 3600 * SECOND

// Units are cut off, not rounded: 36 hours are one day, 65 days two months. Less than nothing, as
// with a time still to come, gives an empty text.
it.each([
  [0, ''],
  [-HOUR, ''],
  [90 * SECOND, '1分钟以前'],
  [59 * 60 * SECOND, '59分钟以前'],
  [36 * HOUR, '1天以前'],
  [65 * 24 * HOUR, '2个月以前'],
])('what happened %d ms ago was "%s"', (age, text) => {
  expect(timeSince(Date.now() - age)).toBe(text)
  expect(timeSince('unknown')).toBe('')
})

// The review status counts as a number only: 1 gives a badge, '1' none. A `callRecordApiVo` of 5
// seconds makes a "call_center_follow" answered, but not a "phone_follow".
it.each<[Partial<CrmEvent>, string[]]>([
  [{ status: 1 }, ['待审核']],
  [{ status: '1' }, []],
  [{ status: 4 }, []],
  [{ status: 1, isReview: 0 }, []],
  [{ status: 1, isReview: false }, []],
  [{ status: 2, type: 'update_status' }, []],
  [{ type: 'phone_follow', status: 2 }, ['已通过', '未接通']],
  [{ type: 'phone_follow', callRecordApiVo: { duration: 5 } }, ['未接通']],
  [{ type: 'call_center_follow', callRecordApiVo: { duration: 5 } }, ['已接通']],
])('%j has the badges %j', (more, titles) => {
  expect(badgesOf(event(more)).map(({ title }) => title)).toEqual(titles)
})

it('names the other side of a call', () => {
  const customer = { objectType: 'customer', objectName: '朗翰电子' }
  expect(contactOf({ crmEventVoList: [customer, { objectType: 'contacts', objectName: '郑立新' }] })).toBe(
    '郑立新',
  )
  // The clue has no name, so the customer after it is taken.
  expect(contactOf({ crmEventVoList: [{ objectType: 'clue' }, customer] })).toBe('朗翰电子')
  expect(contactOf({})).toBe('')
})

const contact = { objectType: 'contacts', objectId: '7', objectName: '郑立新' }
const friend = { associateId: '9', associateName: '小郑' }

// With a related record, name and id change together, 7 to 9, while `objectType` still picks the
// address. A clue keeps its name without a link; a customer yields nothing.
it('links the record that an entry is about, but no friend in its place', () => {
  const link = { address: '/crm/pages/contactsDetail/contactsDetail', query: { id: '7' } }
  expect(recordOf(event(contact))).toEqual({ kind: '联系人', name: '郑立新', link })
  expect(recordOf(event({ ...contact, ...friend }))).toMatchObject({
    name: '小郑',
    link: { query: { id: '9' } },
  })
  expect(recordOf(event({ ...contact, ...friend, type: 'wx_message' }))).toMatchObject({
    name: '郑立新',
    link,
  })
  expect(recordOf(event({ objectType: 'clue', objectId: '7', objectName: '张' }))).toMatchObject({
    link: undefined,
  })
  expect(recordOf(event({ ...contact, objectType: 'customer' }))).toBeUndefined()
})

// `userId` is `wxId` in one kind of chat and `creator` in the other, which alone passes the time
// on.
it('opens the chats that entries tell of', () => {
  const chat = { ...friend, creator: '3', wxId: '5', createTime: '2026-12-20 10:00:00' }
  expect(toHref(event({ ...chat, type: 'wx_message' }))?.query).toEqual({
    userId: '5',
    friends: '9',
    id: '9',
    typeId: 'wx',
  })
  expect(toHref(event({ ...chat, type: 'corp_message' }))?.query).toEqual({
    userId: '3',
    friends: '9',
    id: '9',
    time: '2026-12-20 10:00:00',
    typeId: 'customerFriend',
  })
  expect(toHref(event(chat))).toBeUndefined()
})
