import { beforeEach, expect, it, vi } from 'vitest'
import { ENTRY_ROUTE } from '@/config/screens'
import { feedback, hideToast } from '@/shell/feedback'
import { currentRoute, switchTab, topScreen } from '@/shell/stack'
import { useRootStore } from '@/store/root'
import { useSetupStore } from '@/store/setup'
import { useSocketStore } from '@/store/socket'
import { askForLost, getInit, onAppShow } from './startUp'
import { signIn } from '@/util/signIns'

vi.mock('@/shell/stack', async () => ({
  currentRoute: vi.fn(),
  switchTab: vi.fn(),
  hasHeldScreens: () => false,
  topScreen: (await import('vue')).shallowRef(),
}))

beforeEach(() => {
  vi.mocked(switchTab).mockClear()
  const root = useRootStore()
  vi.spyOn(root, 'getAuth').mockImplementation(async () => root.setAuth(['ticket']))
  // nothing beyond the rights arrives
  vi.spyOn(root, 'getPersonal').mockRejectedValue(new Error('offline'))
  vi.spyOn(useSetupStore(), 'getMyConfig').mockRejectedValue(new Error('offline'))
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')))
  vi.spyOn(console, 'warn').mockReturnValue()
})

it.each([
  ['from the entry screen, once', 'T', ENTRY_ROUTE, ['/tallwick/pages/tabbar/ticket/ticket']],
  ['never out of a form', 'T', 'crm/pages/newContact/newContact', []],
  ['nobody who is not signed in', '', ENTRY_ROUTE, []],
])('takes the user to the first tab: %s', async (_case, token, route, opened) => {
  signIn('staff', token)
  vi.mocked(currentRoute).mockReturnValue(route)
  await onAppShow()
  await onAppShow()
  expect(vi.mocked(switchTab).mock.calls.flat()).toEqual(opened)
})

it('connects to the server without waiting for what else a user needs', async () => {
  const root = useRootStore()
  const never = () => new Promise<never>(() => undefined)
  for (const name of ['getMyDataPermission', 'getAllUserList', 'createPing'] as const)
    vi.spyOn(root, name).mockImplementation(never)
  vi.spyOn(root, 'getPersonal').mockResolvedValue()
  vi.spyOn(useSetupStore(), 'getMyConfig').mockResolvedValue()
  const connect = vi.spyOn(useSocketStore(), 'SERVER_ON').mockResolvedValue()
  signIn('staff', 'T')
  await getInit(never())
  expect(connect).toHaveBeenCalled()
})

it('asks again for what got lost until the server has answered, without a word and for nothing twice', async () => {
  vi.restoreAllMocks()
  vi.useFakeTimers()
  const answers: Record<string, object | undefined> = {
    '/auth/getAuth': { data: ['crm'] },
    '/system/user/getMyInfo': { data: { id: '5', name: '林悦' } },
    '/crm/config/findConfig': { code: 500, success: 1, msg: '系统繁忙' },
    // on its way for longer than the test takes
    '/system/user/formList': undefined,
  }
  const asked: string[] = []
  vi.stubGlobal('fetch', async (url: string) => {
    const path = new URL(url).pathname.replace('/api', '')
    const isFirst = !asked.includes(path)
    asked.push(path)
    if (path in answers && !answers[path]) return new Promise(() => undefined)
    if (isFirst) throw new TypeError('Failed to fetch')
    if (path === '/auth/getAuth' && times()[0] === 2)
      return new Response(JSON.stringify({ code: 502, msg: 'Bad gateway' }))
    return new Response(JSON.stringify({ code: 200, success: 0, ...answers[path] }))
  })
  const times = () => Object.keys(answers).map(path => asked.filter(other => other === path).length)
  signIn('staff', 'T')
  vi.mocked(currentRoute).mockReturnValue(ENTRY_ROUTE)

  askForLost()
  await onAppShow()
  expect(times()).toEqual([1, 1, 0, 1])
  hideToast()

  Object.assign(topScreen, { value: { route: ENTRY_ROUTE, query: {} } })
  await vi.advanceTimersByTimeAsync(0)
  expect(times()).toEqual([2, 2, 0, 1])
  expect(useRootStore().userInfo.name).toBe('林悦')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(times()).toEqual([3, 2, 2, 1])
  expect(feedback.toast).toBeNull()
  vi.useRealTimers()
})
