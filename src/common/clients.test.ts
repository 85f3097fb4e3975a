import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { coreApi } from '@/api/core'
import { feedback, hideToast, openMask } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { memberRequest, minRequest } from './clients'
import { request } from './request'
import { toLogin } from './session'
import { noteExpired, signIn, signOut } from '@/util/signIns'

const shell = vi.hoisted(() => ({
  route: '',
  opened: [] as string[],
  owner: '',
  open(address: string, owner = '') {
    shell.opened.push(address)
    shell.route = address.slice(1)
    shell.owner = owner
  },
}))
vi.mock('@/shell/stack', () => ({
  topScreen: {
    get value() {
      return { route: shell.route, query: {} }
    },
  },
  currentRoute: () => shell.route,
  isInSight: (route: string) => route === shell.route,
  hasHeldScreens: () => false,
  holdScreens: shell.open,
  reLaunch: shell.open,
}))

const LOGIN = '/pages/login/login'
const LOCK = '/pages/error/530'

/** The server answers every request with this body. */
function answer(body: unknown, status = 200) {
  const text = typeof body === 'string' ? body : JSON.stringify(body)
  const fetch = vi.fn(async (_url: string, _init: RequestInit) => new Response(text, { status }))
  vi.stubGlobal('fetch', fetch)
  return fetch
}

const signedIn = () => Boolean(storage.get('mobile_token') ?? storage.get('userInfo'))

beforeAll(() => void vi.useFakeTimers())
afterAll(() => void vi.useRealTimers())

beforeEach(() => {
  vi.runAllTimers()
  vi.advanceTimersByTime(2000)
  hideToast()
  shell.route = 'crm/pages/crmPage/crmPage'
  shell.opened = []
  signIn('staff', 'token', { person: '1/1' })
  storage.set('userInfo', { name: '林悦' })
  signIn('member', 'member-token')
})

it.each([
  // reply, what the staff is told, what a customer is told
  [{ code: 200, success: 0 }, undefined, undefined],
  [{ code: 200, success: 1, msg: '名称重复' }, '名称重复', '名称重复'],
  [{ code: 200, success: 1, msg: '' }, '请稍后再试!', '请稍后再试!'],
  [{ code: 403, success: 1 }, '无权限访问', '无权限访问'],
  [{ code: 500, success: 1 }, '服务器错误', '服务器错误'],
  [{ code: 500, status: 404, success: 1 }, '网络异常', '网络异常'],
  [{ code: 404, status: 200, success: 1, msg: '客户不存在' }, '客户不存在', '客户不存在'],
  [{ code: 530, success: 1, msg: '不在工作时间' }, undefined, '不在工作时间'],
  [{ code: 432, success: 1, msg: '请选择公司' }, undefined, '请选择公司'],
  [{ code: 401, success: 1, msg: '未登录' }, '登录过期，请重新登录', undefined],
  ['<h1>Bad gateway</h1>', '请稍后再试!', '请稍后再试!'],
  ['', undefined, undefined],
])('%j is told to the staff as %s, to a customer as %s', async (body, toStaff, toMember) => {
  answer(body)
  await memberRequest.get('/any')
  expect(feedback.toast?.text).toBe(toMember)
  expect(signedIn()).toBe(true)
  expect(shell.opened).toEqual([])

  hideToast()
  await minRequest.get('/any')
  expect(feedback.toast?.text).toBe(toStaff)
})

it('shows one toast for requests that fail together', async () => {
  for (const msg of ['first', 'second']) {
    answer({ code: 500, success: 1, msg })
    await minRequest.get('/any')
  }
  expect(feedback.toast?.text).toBe('first')
})

it('resolves with the body through a client, with the whole reply through `request`', async () => {
  answer('{"code":200,"success":0,"data":{"id":1234567890123456789}}')
  const body = { code: 200, success: 0, data: { id: '1234567890123456789' } }
  expect(await minRequest.get('/any')).toEqual(body)
  expect(await request({ method: 'GET', url: '/any' })).toMatchObject({ statusCode: 200, data: body })
})

it('reads `null` as nothing, but for the settings that are sent back as a whole', async () => {
  answer({ code: 200, success: 0, data: { clueQueryMap: { '7': null } } })
  const read = async (call: ReturnType<typeof request>) => JSON.stringify((await call).data.data)
  expect(await read(request({ method: 'GET', url: '/any' }))).toBe('{"clueQueryMap":{}}')
  expect(await read(coreApi.getMyConfig())).toBe('{"clueQueryMap":{"7":null}}')
})

it('an expired sign-in is forgotten at once, and the login screen follows the toast', async () => {
  answer({ msg: 'Unauthorized' }, 401)
  openMask('加载中...')
  const body = await minRequest.get('/any')
  expect(body).not.toHaveProperty('code')
  expect(body).not.toHaveProperty('data')
  expect(signedIn()).toBe(false)
  vi.advanceTimersByTime(1199)
  expect(shell.opened).toEqual([])
  vi.advanceTimersByTime(1)
  expect(shell.opened).toEqual([LOGIN])
  expect(feedback.masks).toEqual([])
})

it('requests that expire together open the login screen once', async () => {
  answer({ code: 401 })
  await Promise.all([minRequest.get('/a'), minRequest.get('/b'), request({ method: 'GET', url: '/c' })])
  vi.runAllTimers()
  expect(shell.opened).toEqual([LOGIN])
})

it.each([
  ['a client', () => minRequest.get('/any')],
  ['`request`', () => request({ method: 'GET', url: '/any' })],
])('a late refusal of the old token leaves the new sign-in alone: %s', async (_, call) => {
  answer({ code: 401, message: '未登录' })
  const reply = call()
  signIn('staff', 'new token')
  await reply
  vi.runAllTimers()
  expect(storage.get('mobile_token')).toBe('new token')
  expect(feedback.toast).toBeNull()
  expect(shell.opened).toEqual([])
})

it('nobody is thrown out who has signed in before the login screen was due', () => {
  signOut('staff')
  toLogin(1000)
  signIn('staff', 'new token')
  vi.runAllTimers()
  expect(shell.opened).toEqual([])
})

it.each([
  ['signed in somebody else, whom the server no longer knows', 'other'],
  ['signed out', undefined],
])('the screens are held for whom they were opened when the next tab has %s', async (_, token) => {
  storage.set('mobile_token', token)
  answer({ code: 401 })
  await minRequest.get('/any')
  vi.runAllTimers()
  expect([shell.opened, shell.owner]).toEqual([[LOGIN], '1/1'])
})

it.each([
  ['goes on with the newer sign-in of the same person', '1', [['token', 'newer of 1'], 'newer of 1', []]],
  ['leads to a new one, and leaves the other company’s alone', '2', [['token'], 'newer of 2', [LOGIN]]],
  [
    'sends nothing in vain where it is known',
    '1',
    [['newer of 1'], 'newer of 1', []],
    () => noteExpired('staff'),
  ],
])(
  'once its own has ended while the next tab has signed in, %s',
  async (_, companyId, expected, hear = () => {}) => {
    const newer = `newer of ${companyId}`
    hear()
    storage.set('mobile_token', newer)
    const sent: string[] = []
    vi.stubGlobal('fetch', async (url: string, { headers }: { headers: Record<string, string> }) => {
      if (url.endsWith('/any')) sent.push(headers.Authorization!)
      const isOld = headers.Authorization === 'token'
      return Response.json(isOld ? { code: 401 } : { code: 200, success: 0, data: { id: '1', companyId } })
    })
    await minRequest.get('/any')
    vi.runAllTimers()
    expect([sent, storage.get('mobile_token'), shell.opened]).toEqual(expected)
  },
)

it('the login screen is not opened anew by its own requests', async () => {
  shell.route = LOGIN.slice(1)
  for (const code of [401, 401, 432]) {
    answer({ code, success: 1 })
    await minRequest.get('/system/admin/setting/get')
  }
  vi.runAllTimers()
  expect(shell.opened).toEqual([])
})

it('a user who must choose a company goes to the login screen, still signed in', async () => {
  answer({ code: 432, success: 1 })
  await minRequest.get('/any')
  expect(shell.opened).toEqual([LOGIN])
  expect(signedIn()).toBe(true)
})

it('requests refused outside working time open the lock screen once', async () => {
  answer({ code: 530, success: 1 })
  for (let n = 0; n < 3; n++) {
    await minRequest.get('/any')
    vi.advanceTimersByTime(199)
  }
  expect(shell.opened).toEqual([])
  vi.runAllTimers()
  await minRequest.get('/any')
  vi.runAllTimers()
  expect(shell.opened).toEqual([LOCK])
})

it.each([432, 530])('a late %i closes nothing for whoever has signed in meanwhile', async code => {
  answer({ code, success: 1, msg: '请稍后再试' })
  const late = minRequest.get('/any')
  signIn('staff', 'next')
  await late
  vi.runAllTimers()
  expect([shell.opened, feedback.toast]).toEqual([[], null])
})

it('`request` sends nothing for nobody', async () => {
  const fetch = answer({ code: 200 })
  signOut('staff')
  await expect(request({ method: 'GET', url: '/any' })).rejects.toThrow()
  expect(fetch).not.toHaveBeenCalled()
  expect(shell.opened).toEqual([LOGIN])
})

it('`request` tells the reason of a refused sign-in, once', async () => {
  const ask = () => request({ method: 'GET', url: '/any' })
  const refuse = answer({ code: 401, message: '账号已停用' })
  refuse.mockImplementationOnce(async (...asked) => {
    await new Promise(resolve => setTimeout(resolve, 500))
    return refuse(...asked)
  })
  const late = ask()
  expect((await ask()).data.code).toBe(401)
  expect(feedback.toast?.text).toBe('账号已停用')
  hideToast()
  vi.advanceTimersByTime(500)
  await late
  expect(feedback.toast).toBeNull()
  expect(signedIn()).toBe(false)
  vi.advanceTimersByTime(1500)
  expect(shell.opened).toEqual([LOGIN])
})

it.each([
  ['the staff client', () => minRequest.post('/any', {})],
  ['the member client', () => memberRequest.post('/any', {})],
  ['`request`', () => request({ method: 'GET', url: '/any' })],
])('%s gives up after a minute, and never as a success', async (_, call) => {
  vi.stubGlobal('fetch', (_url: string, { signal }: RequestInit) => {
    return new Promise((_resolve, reject) => {
      signal!.addEventListener('abort', () => reject(signal!.reason))
    })
  })
  const ended = vi.fn()
  const reply = call().then(ended, () => ended('failed'))
  await vi.advanceTimersByTimeAsync(59_999)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  await reply
  expect(ended).toHaveBeenCalledExactlyOnceWith('failed')
  expect(feedback.toast?.text).toBe('接口请求失败')
})

it('sends each sign-in in its own header, as it is stored at that moment', async () => {
  const fetch = answer({ code: 200, success: 0 })
  signIn('staff', 'newer')
  storage.set('language', 'en-us')
  await minRequest.get('/any')
  await memberRequest.get('/any')
  await request({ method: 'GET', url: '/any' })
  expect(fetch.mock.calls.map(([, init]) => init.headers)).toEqual([
    {
      Authorization: 'newer',
      'Accept-Language': 'en-us',
      loginType: 'app',
      'Content-Type': 'application/json;charset:utf-8',
    },
    expect.objectContaining({ MemberAuthorization: 'member-token' }),
    {
      Authorization: 'newer',
      'Accept-Language': 'en-us',
      'Login-Client': 'App',
      'Content-Type': 'application/json',
    },
  ])
  expect(fetch.mock.calls[1]![1].headers).not.toHaveProperty('Authorization')
})
