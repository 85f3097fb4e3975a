import { beforeEach, describe, expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import { useRootStore } from './root'
import { signIn, signOut } from '@/util/signIns'

it.each<[unknown, string[]]>([
  [
    ['crm', 'review', 'review/pending'],
    ['CRM', '待办', '消息'],
  ],
  // what waits for an approver does not open the tab by itself
  [
    ['crm', 'review/pending'],
    ['CRM', '消息'],
  ],
  [
    ['phone', 'ticket'],
    ['工单', '消息', '应用'],
  ],
  [['hr'], ['消息']],
  [[], []],
  ['crm', []],
])('the rights %j open the tabs %j', (rights, tabs) => {
  const root = useRootStore()
  root.setAuth(rights)
  expect(root.tabBarList.map(({ text }) => text)).toEqual(tabs)
})

describe('the badges', () => {
  const badge = (id: string) => useRootStore().tabBarList.find(tab => tab.id === id)?.count
  const reply = (data: unknown, code = 200) =>
    ({ statusCode: 200, header: {}, data: { code, data } }) as never

  beforeEach(() => {
    signIn('staff', 'T')
    vi.useFakeTimers()
    return () => vi.useRealTimers()
  })

  it('add up what waits for the user, and keep a number that can not be had anew', async () => {
    const root = useRootStore()
    root.setAuth(['review', 'review/pending', 'review/task'])
    const ask = vi.spyOn(coreApi, 'getReviewHomeCount').mockResolvedValue(reply(3))
    await root.getPendingNum()
    expect(badge('toDeal')).toBe(6)

    ask.mockClear().mockResolvedValueOnce(reply(5))
    await root.getPendingNum('handleNum')
    expect(ask.mock.calls).toEqual([[{ taskCategory: 2 }]])
    expect(badge('toDeal')).toBe(8)

    ask.mockResolvedValueOnce(reply({ code: 401 }, 401)).mockRejectedValueOnce(new Error('offline'))
    await vi.advanceTimersByTimeAsync(600_000)
    expect(badge('toDeal')).toBe(8)

    signOut('staff')
    ask.mockClear()
    await vi.advanceTimersByTimeAsync(900_000)
    expect(ask).not.toHaveBeenCalled()
  })

  it('keep what another refresh has counted meanwhile', async () => {
    const root = useRootStore()
    root.setAuth(['review', 'review/pending', 'review/task'])
    vi.spyOn(coreApi, 'getReviewHomeCount').mockImplementation(async query =>
      reply((query as { taskCategory: number }).taskCategory),
    )
    await Promise.all([root.getPendingNum('pendingNum'), root.getPendingNum('handleNum')])
    expect(root.pendingData).toMatchObject({ pendingNum: 1, handleNum: 2 })
  })

  it('never go back to an earlier number, and are not asked for again by those who only look', async () => {
    const root = useRootStore()
    root.setAuth(['review', 'review/pending'])
    const answers: ((count: number) => void)[] = []
    const ask = () => new Promise<never>(resolve => answers.push(count => resolve(reply(count))))
    const asked = vi.spyOn(coreApi, 'getReviewHomeCount').mockImplementation(ask)
    const counted = [root.getPendingNum(), root.getPendingNum()]
    await root.lookAtPending()
    expect(asked).toHaveBeenCalledTimes(2)
    answers[1]!(53)
    await counted[1]
    answers[0]!(54)
    await counted[0]
    expect(badge('toDeal')).toBe(53)

    const late = root.getPendingNum()
    root.notePending('pendingNum', 51)
    answers[2]!(52)
    await late
    expect(badge('toDeal')).toBe(51)
    asked.mockClear()

    const takeOld = root.awaitUnread()
    vi.spyOn(coreApi, 'getUnReadCount').mockResolvedValueOnce({ code: 200, data: 8 })
    await root.countUnread()
    takeOld(9)
    expect(badge('news')).toBe(8)

    await vi.advanceTimersByTimeAsync(6000)
    void root.lookAtPending()
    expect(asked).toHaveBeenCalledTimes(1)
  })

  it('show no number to somebody who reviews nothing', () => {
    const root = useRootStore()
    root.setAuth(['review', 'review/task'])
    root.setPendingNum({ pendingNum: 0, handleNum: 4, workTasksNum: 0 })
    expect(badge('toDeal')).toBe(4)
    root.setAuth(['schedule'])
    expect(badge('toDeal')).toBe(0)
  })
})
