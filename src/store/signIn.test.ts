import { expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import { storage } from '@/shell/storage'
import { useRootStore } from './root'
import { storeSignIn } from './signIn'
import { useSocketStore } from './socket'

it('leaves nothing of the sign-in before, not even what is still on its way', async () => {
  const root = useRootStore()
  const close = vi.fn()
  vi.spyOn(coreApi, 'getpersonal').mockResolvedValue({ code: 200, data: { id: '1', name: '林悦' } } as never)
  storeSignIn('A')
  useSocketStore().socketService = { off: () => ({ close }) } as never
  await root.getPersonal()
  const late = root.getPersonal()
  const takeUnread = root.awaitUnread()

  storeSignIn('B')
  takeUnread(7)
  expect(close).toHaveBeenCalled()
  await expect(late).rejects.toThrow()
  expect([root.userInfo, storage.get('userInfo'), root.unreadNum]).toEqual([{}, undefined, undefined])

  const afterTheEnd = root.getPersonal()
  storage.remove('mobile_token')
  await expect(afterTheEnd).rejects.toThrow()
  expect(storage.get('userInfo')).toBeUndefined()
})
