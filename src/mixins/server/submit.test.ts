import { createApp, h } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { Refused, type Envelope } from '@/common/reply'
import { Unanswered } from '@/common/transport'
import { feedback } from '@/shell/feedback'
import { screenKey } from '@/shell/screen'
import * as stack from '@/shell/stack'
import type { Screen } from '@/shell/stack'
import { useSubmit, type Submission } from './submit'
import { useSaveCheck, useSavesNeed, useSavesWaitFor } from './unfinished'
import { signIn } from '@/util/signIns'

vi.mock('@/shell/stack', async original => {
  const topScreen = { value: undefined as unknown }
  return {
    ...(await original<typeof stack>()),
    topScreen,
    closeScreen: vi.fn(),
    navigateBack: vi.fn(),
    screenBelow: () => below,
  }
})

const below = { getDataList: vi.fn() }
const show = new Set<() => void>()
const screen = { route: '', query: {}, hooks: { show } } as unknown as Screen

let form: ReturnType<typeof useSubmit>
let savesWaitFor: ReturnType<typeof useSavesWaitFor>
let savesNeed: ReturnType<typeof useSavesNeed>
let answer: (reply: Envelope | null) => void
const send = vi.fn(
  () =>
    new Promise<Envelope>((resolve, reject) => {
      answer = reply => (reply === null ? reject(new Error('offline')) : resolve(reply))
    }),
)
const settled = () => vi.advanceTimersByTimeAsync(0)

/** A form of its own, as a panel beside this one has. */
let otherWaits: typeof savesWaitFor
let missing = ''
/** Two rows say it once. */
let said = ['', '']
const field = {
  setup() {
    useSaveCheck(() => missing)
    for (const row of said.keys())
      useSaveCheck(
        () => said[row]!,
        () => (said[row] = ''),
      )
    savesWaitFor = useSavesWaitFor()
    savesNeed = useSavesNeed('产品')
  },
  render: () => null,
}
const panel = {
  setup() {
    useSubmit()
    otherWaits = useSavesWaitFor()
    useSaveCheck(() => '附件上传中，请稍候')
  },
  render: () => null,
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  show.clear()
  feedback.toast = null
  signIn('staff', 'own', { person: 'me' })
  Object.assign(stack.topScreen, { value: screen })
  missing = ''
  said = ['', '']
  createApp({ setup: () => void (form = useSubmit()), render: () => [h(field), h(panel)] })
    .provide(screenKey, screen)
    .mount(document.createElement('div'))
  return () => vi.useRealTimers()
})

const submission: Submission<unknown> = { send, refresh: [{ key: 'getDataList' }] }
const comeBack = () => show.forEach(hook => hook())

it('sends once, refreshes what lies below, and leaves when the user has read that it worked', async () => {
  void form.submit(submission)
  void form.submit(submission)
  expect([send.mock.calls.length, feedback.masks.length]).toEqual([1, 1])
  answer({ code: 200 })
  await settled()
  expect(below.getDataList).toHaveBeenCalledTimes(1)
  expect([feedback.masks.length, feedback.toast?.text]).toEqual([0, '提交成功'])
  void form.submit(submission)
  expect(stack.closeScreen).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(stack.closeScreen).toHaveBeenCalledWith(screen)
  expect(send).toHaveBeenCalledTimes(1)
})

it.each([
  [{ code: 500, msg: '手机已存在' }, '手机已存在'],
  // the client has told
  [null, undefined],
  [{ code: 401 }, undefined],
])('can be sent again after %j', async (reply, told) => {
  void form.submit(submission)
  answer(reply)
  await settled()
  expect(form.isBusy.value).toBe(false)
  expect(feedback.toast?.text).toBe(told)
  comeBack()
  await vi.advanceTimersByTimeAsync(2000)
  expect([below.getDataList, stack.closeScreen].map(call => vi.mocked(call).mock.calls.length)).toEqual([
    0, 0,
  ])
})

it.each([
  ['no answer', () => Promise.reject(new Unanswered())],
  ['the words of a proxy', () => Promise.resolve('<h1>504 Gateway Time-out</h1>' as Envelope)],
])('says that a form may have been stored after %s', async (_case, lose) => {
  send.mockImplementationOnce(lose)
  void form.submit(submission)
  await settled()
  expect(feedback.modals.pop()?.content).toContain('可能已经提交')
  expect(form.isBusy.value).toBe(false)
})

it('sends nothing once somebody else has signed in here', async () => {
  const submitAs = (token: string, person?: string) => {
    signIn('staff', token, { person })
    void form.submit(submission)
    return settled()
  }
  await submitAs('of another company', 'another')
  expect([send.mock.calls.length, feedback.toast?.text]).toEqual([0, '登录账号已切换，内容未提交'])
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')))
  await submitAs('of whoever it may be')
  expect(send).not.toHaveBeenCalled()
  await submitAs('of the same one', 'me')
  expect(send).toHaveBeenCalledTimes(1)
})

it('waits for the figures that are still on their way into the form, and for no others', async () => {
  let arrive = () => {}
  void otherWaits(new Promise<void>(() => {}))
  void savesWaitFor(new Promise<void>(resolve => (arrive = resolve)))
  savesWaitFor(Promise.reject(new Error('offline'))).catch(() => {})
  void form.submit(submission)
  await settled()
  expect(send).not.toHaveBeenCalled()
  arrive()
  await settled()
  expect(send).toHaveBeenCalledTimes(1)
})

it('leaves the field that was typed in last, which some phones do not, and waits for its figures', async () => {
  let arrive = () => {}
  const figures = new Promise<void>(resolve => (arrive = resolve))
  const input = document.body.appendChild(document.createElement('input'))
  input.addEventListener('blur', () => void savesWaitFor(figures))
  input.focus()
  void form.submit(submission)
  await settled()
  expect(send).not.toHaveBeenCalled()
  arrive()
  await settled()
  expect(send).toHaveBeenCalledTimes(1)
  input.remove()
})

it('says what is missing, also when that shows only while it waits', async () => {
  missing = '产品加载失败'
  void form.submit(submission)
  expect(feedback.toast?.text).toBe(missing)
  missing = ''
  void savesWaitFor(Promise.resolve().then(() => (missing = '仍未加载')))
  void form.submit(submission)
  await settled()
  expect([feedback.toast?.text, form.isBusy.value, send.mock.calls.length]).toEqual(['仍未加载', false, 0])
})

it('stops where a part has failed, and loads that again with the next tap', async () => {
  const load = vi.fn(async () => {})
  const taps = async () => {
    void form.submit(submission)
    await settled()
    return [feedback.toast?.text, load.mock.calls.length, send.mock.calls.length]
  }
  load.mockRejectedValueOnce(new Error('offline'))
  savesNeed(load)
  await settled()
  expect(await taps()).toEqual(['产品加载失败，请重试', 1, 0])
  load.mockRejectedValueOnce(new Refused('商机已删除'))
  expect(await taps()).toEqual(['产品加载失败：商机已删除', 2, 0])
  expect(await taps()).toEqual(['产品加载失败：商机已删除', 3, 1])
})

it('stops once for what each row of a form says once, when nothing else is in the way', async () => {
  said = ['[单价]未能计算', '[单价]未能计算']
  for (missing of ['附件上传中', '']) {
    void form.submit(submission)
    expect([feedback.toast?.text, send.mock.calls.length]).toEqual([missing || '[单价]未能计算', 0])
  }
  void form.submit(submission)
  await settled()
  expect(send).toHaveBeenCalledTimes(1)
})

it('leaves at once when it is shown again below the screen that followed', async () => {
  const next = vi.fn()
  void form.submit({ send, next })
  answer({ code: 200, data: 'new' })
  await vi.advanceTimersByTimeAsync(1000)
  expect(next).toHaveBeenCalledWith({ code: 200, data: 'new' })
  comeBack()
  expect(stack.closeScreen).toHaveBeenCalledWith(screen)
})
