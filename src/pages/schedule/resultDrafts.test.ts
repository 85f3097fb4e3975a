import { beforeEach, expect, it } from 'vitest'
import { dropDraft, dropExpired, keepDraft, readDraft } from './resultDrafts'
import { notePerson } from '@/util/signIns'

const stored = () => localStorage.getItem('scheduleResult')
const draft = (content: string) => ({ content, uploadFileList: [] })

const signIn = (id: string, companyId = '9') => notePerson('staff', `${companyId}/${id}`)

beforeEach(() => {
  localStorage.clear()
  signIn('7')
})

it('keeps one draft for each plan until the next morning, and no key without any', () => {
  keepDraft('1', draft('一'), new Date('2026-12-31T23:50'))
  keepDraft('2', draft('二'), new Date('2027-01-01T08:00'))
  keepDraft('1', draft('一改'), new Date('2026-12-31T23:59'))
  expect(JSON.parse(stored()!)).toEqual({
    '1@9/7': { ...draft('一改'), expireTime: new Date('2027-01-01T09:00').getTime() },
    '2@9/7': { ...draft('二'), expireTime: new Date('2027-01-02T09:00').getTime() },
  })

  dropExpired(new Date('2027-01-01T09:00').getTime())
  expect([readDraft('1'), readDraft('2')?.content]).toEqual([undefined, '二'])
  dropDraft('2')
  expect(stored()).toBeNull()
})

it('keeps the drafts of colleagues apart, and those of one person in two companies', () => {
  keepDraft('1', draft('林悦的'))
  signIn('8')
  expect(readDraft('1')).toBeUndefined()
  keepDraft('1', draft('陈志远的'))
  signIn('7', '10')
  expect(readDraft('1')).toBeUndefined()

  signIn('8')
  dropDraft('1')
  signIn('7')
  expect(readDraft('1')?.content).toBe('林悦的')
})

it.each(['', '{', '[1]', '"text"', 'null'])('takes %j for no draft at all', text => {
  localStorage.setItem('scheduleResult', text)
  expect(readDraft('0')).toBeUndefined()
  dropExpired()
  expect(stored()).toBeNull()
})
