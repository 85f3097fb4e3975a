import { beforeEach, describe, expect, it, vi } from 'vitest'
import { appConfig } from '@/config/app'
import { feedback } from '@/shell/feedback'
import { phone, simulator } from '@/shell/phone'
import { storage } from '@/shell/storage'
import { useRootStore } from './root'
import { useSocketStore } from './socket'
import { signIn, signOut } from '@/util/signIns'

/** A connection that goes where the test tells it to. */
class FakeSocket {
  static opened: FakeSocket[] = []
  listeners: Record<string, (payload?: unknown) => void> = {}
  isClosed = false
  constructor(
    readonly address: string,
    readonly options: { query: object },
  ) {
    FakeSocket.opened.push(this)
  }
  on(event: string, listener: () => void) {
    this.listeners[event] = listener
  }
  off() {
    this.listeners = {}
    return this
  }
  close() {
    this.isClosed = true
  }
  receive(event: string, payload?: unknown) {
    this.listeners[event]?.(payload)
  }
}

vi.mock('socket.io-client', () => ({
  io: (address: string, options: { query: object }) => new FakeSocket(address, options),
}))

const lastSocket = () => FakeSocket.opened.at(-1)!

beforeEach(() => {
  FakeSocket.opened = []
  simulator.log.length = 0
  signIn('staff', 'T')
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

describe('the connection', () => {
  it('is opened with the sign-in, and once only', async () => {
    const store = useSocketStore()
    await store.SERVER_ON()
    expect(lastSocket()).toMatchObject({
      address: `${appConfig.BASE_DOMAIN_SOCKET}/user`,
      options: { query: { Authorization: 'T', loginType: 'app' } },
    })
    lastSocket().receive('connect')
    await store.SERVER_ON()
    expect(FakeSocket.opened).toHaveLength(1)
  })

  it.each([
    ['the user has other systems only', () => storage.set('enableSystem', 'crm,ticket')],
    ['nobody is signed in', () => signOut('staff')],
  ])('stays closed when %s', async (_case, prepare) => {
    prepare()
    expect(await useSocketStore().SERVER_ON()).toBe(false)
    expect(FakeSocket.opened).toEqual([])
  })

  it('is opened anew three seconds after it broke, with the sign-in of then', async () => {
    const store = useSocketStore()
    await store.SERVER_ON()
    lastSocket().receive('connect')
    lastSocket().receive('disconnect')
    expect(store.socketState).toBe(false)
    expect(lastSocket().isClosed).toBe(true)

    signIn('staff', 'T2')
    await vi.advanceTimersByTimeAsync(2999)
    expect(FakeSocket.opened).toHaveLength(1)
    await vi.advanceTimersByTimeAsync(60_000)
    expect(FakeSocket.opened).toHaveLength(2)
    expect(lastSocket().options.query).toMatchObject({ Authorization: 'T2' })
  })

  it.each([
    ['a long absence', 20_000, 2],
    ['a glance at another app', 19_999, 1],
  ])('is opened anew after %s', async (_case, absence, count) => {
    const store = useSocketStore()
    store.renewLine(absence)
    await store.SERVER_ON()
    const first = lastSocket()
    first.receive('connect')
    store.renewLine(absence)
    await vi.advanceTimersByTimeAsync(0)
    expect(FakeSocket.opened).toHaveLength(count)
    expect(first.isClosed).toBe(count > 1)
  })

  it('leaves one connection, whatever comes together', async () => {
    const store = useSocketStore()
    await Promise.all([store.SERVER_ON(), store.SERVER_ON()])
    await store.SERVER_ON()
    expect(FakeSocket.opened.filter(socket => !socket.isClosed)).toHaveLength(1)

    const opening = store.SERVER_ON()
    store.SERVER_OFF()
    await opening
    expect(FakeSocket.opened.every(socket => socket.isClosed)).toBe(true)
  })
})

describe('what the server asks for', () => {
  async function receive(event: string, payload: unknown) {
    await useSocketStore().SERVER_ON()
    lastSocket().receive(event, payload)
    await vi.runAllTimersAsync()
  }

  it.each([
    ['call', { data: '13800138000' }, [{ name: 'call', detail: '13800138000' }]],
    ['callPhone', { data: '' }, []],
    ['call', { data: '**21*13800138000#' }, []],
    ['call', null, []],
    ['addWxFriends', 'no JSON', []],
  ])('%s %j', async (event, payload, log) => {
    vi.spyOn(console, 'warn').mockReturnValue()
    await receive(event, payload)
    expect(simulator.log).toEqual(log)
  })

  it('hands a friend request to the companion app', async () => {
    useRootStore().setUserInfo({ id: '5', name: '林晓' })
    Object.assign(phone, { maker: 'XiaoMi' })
    await receive('addWorkWxFriends', '{"wxid":"w1","userId":"other"}')
    Object.assign(phone, { maker: '' })
    expect(simulator.log).toEqual([
      {
        name: 'broadcast',
        detail: {
          action: 'com.quelmar.action.addWorkWxFriends',
          packageName: 'com.tarvo.xiaomi.connectservice',
          extras: { wxid: 'w1', userId: '5' },
        },
      },
    ])
  })

  it('shows how a friend request ended', async () => {
    await useSocketStore().SERVER_ON()
    lastSocket().receive('addFriendsResult', { msg: '' })
    expect(feedback.toast?.text).toBe('请稍后再试!')
  })
})

describe('makePhoneCall', () => {
  it('tells the first state that the phone reports', async () => {
    const store = useSocketStore()
    const call = store.makePhoneCall('+86 (10) 8888-6666')
    simulator.callState('ringing')
    simulator.callState('idle')
    expect(await call).toBe('ringing')
    expect(store.callStatus).toBe('ringing')
  })

  it('gives up after six seconds, and on what the phone refuses', async () => {
    const store = useSocketStore()
    const silent = expect(store.makePhoneCall('10086')).rejects.toThrow('timed out')
    await vi.advanceTimersByTimeAsync(6000)
    await silent
    simulator.callState('offhook')
    expect(store.callStatus).toBeNull()

    vi.spyOn(phone, 'call').mockImplementation(() => {
      throw new Error('no permission')
    })
    await expect(store.makePhoneCall('10086')).rejects.toThrow('failed')
    expect(store.callStatus).toBe('failed')
    await expect(store.makePhoneCall('')).rejects.toThrow('手机号错误')
  })
})
