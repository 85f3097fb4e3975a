import { beforeEach, expect, it, vi } from 'vitest'
import { ENTRY_ROUTE } from '@/config/screens'
import { currentRoute, switchTab } from '@/shell/stack'
import { storage } from '@/shell/storage'
import { useRootStore } from '@/store/root'
import { useSetupStore } from '@/store/setup'
import { useSocketStore } from '@/store/socket'
import { getInit, onAppShow } from './startUp'

vi.mock('@/shell/stack', () => ({ currentRoute: vi.fn(), switchTab: vi.fn() }))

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
  storage.set('mobile_token', token)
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
  storage.set('mobile_token', 'T')
  await getInit(never())
  expect(connect).toHaveBeenCalled()
})
