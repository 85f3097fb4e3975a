import { expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import { storage } from '@/shell/storage'
import { useRootStore } from './root'
import { goOn, patientPersonOf, storeSignIn } from './signIn'
import { useSocketStore } from './socket'
import { notePerson, signOut } from '@/util/signIns'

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
  signOut('staff')
  await expect(afterTheEnd).rejects.toThrow()
  expect(storage.get('userInfo')).toBeUndefined()
})

it('starts anew for who has signed out, and goes on for who was cut short', async () => {
  const user = { id: '1', companyId: '2' }
  // a server that has just come back may not know yet whose the token is
  const reply = vi.fn().mockReturnValueOnce({ code: 502 }).mockReturnValue({ code: 200, data: user })
  vi.stubGlobal('fetch', async () => Response.json(reply()))
  storeSignIn('A')
  notePerson('staff', '2/1')
  expect(goOn('B', await patientPersonOf('B'))).toBe(true)
  signOut('staff')
  expect(goOn('C', '2/1')).toBe(false)
})
