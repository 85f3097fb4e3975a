import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defaultTimes, newPlan, planComplaint, planToSend, readPlan } from './schedulePlan'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 11, 22, 10, 30) }))
afterEach(() => vi.useRealTimers())

it.each([
  ['2026-05-04', '2026-05-04 09:00', '2026-05-04 18:00'],
  ['2026-05-04 17:59:59', '2026-05-04 09:00', '2026-05-04 18:00'],
  ['2026-05-04 19:30:00', '2026-05-04 09:00', '2026-05-04 20:00'],
  ['2026-12-31 23:40:00', '2026-12-31 09:00', '2027-01-01 00:00'],
  ['', '2026-12-22 09:00', '2026-12-22 18:00'],
])('proposes for "%s" from %s to %s', (date, startTime, endTime) => {
  expect(defaultTimes(date)).toEqual({ startTime, endTime })
})

const complete = {
  title: '送样',
  typeId: '1',
  playersList: ['7'],
  ccList: ['8'],
  startTime: '2026-05-04 10:00',
}

it.each([
  [{ title: '', typeId: '' }, '请输入计划标题'],
  [{ typeId: '' }, '请选择计划类型'],
  [{ playersList: [] }, '请选择参与人'],
  [{ ccList: [] }, '请选择抄送人'],
  [{ startTime: '' }, '请选择开始时间'],
  [{ endTime: '' }, '请选择结束时间'],
  [{ endTime: '2026-05-04 10:00' }, '结束时间不得早于开始时间'],
  [{ endTime: '2026-05-04 10:10' }, '最小时间段不可小于15分钟'],
  [{ endTime: '2026-05-04 10:15' }, ''],
])('a plan with %j is told "%s"', (members, message) => {
  const plan = { ...newPlan('2026-05-04'), ...complete, ...members }
  expect(planComplaint(plan)).toBe(message)
})

const stored = {
  id: '5',
  title: '到厂',
  content: null as never,
  startTime: '2026-12-23 09:00:00',
  endTime: '2026-12-23 18:00:00',
  reminderSetting: '300000',
  playersList: ['7', '8'],
  playersNameList: ['林晓彤', '方雨桐'],
  modularList: [{ modularType: 'customer', modularId: '31', name: '正川', score: 4 }],
  uploadFileList: [{ id: '90', fileName: '图.png', fileSize: 3 }],
  isOutWorker: 1,
  meeting: { title: '例会' },
  readList: [{ id: '7' }],
}

it('sends a stored plan back as it was, without what only the server adds', () => {
  const sent = planToSend(readPlan(stored))
  expect(sent).toMatchObject({
    id: '5',
    content: '',
    fillContent: false,
    reminderSetting: 300_000,
    playersNameList: [
      { id: '7', name: '林晓彤' },
      { id: '8', name: '方雨桐' },
    ],
    modularList: stored.modularList,
    fileIdList: ['90'],
    isOutWorker: 1,
    corpMeeting: true,
  })
  expect(sent).not.toHaveProperty('uploadFileList')
  expect(sent).not.toHaveProperty('readList')
  expect(sent.modularList[0]).not.toHaveProperty('id')
})

it('keeps no meeting for what has begun', () => {
  const begun = readPlan({ ...stored, startTime: '2026-12-22 10:30:00' })
  expect(planToSend(begun).corpMeeting).toBe(false)
})

it('links a picked record by its id, or what the host says in its place', () => {
  const plan = newPlan()
  plan.modularList = [{ id: '31', name: '正川', modularType: 'customer' }]
  expect(planToSend(plan).modularList).toEqual([{ modularType: 'customer', modularId: '31', name: '正川' }])
  const links = [{ modularType: 'follow', modularId: '4' }]
  expect(planToSend(plan, links).modularList).toEqual(links)
})
