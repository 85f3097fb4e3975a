/*
 * Runs `useFlowOperations` against a mocked server and checks what is sent, what is asked for
 * first and what survives a refusal. A test opens a flow, starts an operation, fills in
 * `flow.entry` as the dialogs would, and confirms. The mocks, `task` and the last toast are shared
 * by the whole file, so `beforeEach` puts them back.
 */
import { createApp } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { feedback } from '@/shell/feedback'
import { screenKey } from '@/shell/screen'
import type { Screen } from '@/shell/stack'
import { useFlowOperations, type FlowAction } from './flowOperations'

/**
 * Hoisted because the mock factory below needs it before the imports run. The table of operations
 * picks up these functions when its module loads, so a test must change their answers, not replace
 * the functions.
 */
const calls = vi.hoisted(() => ({
  completeTask: vi.fn(),
  rejectTask: vi.fn(),
  returnTask: vi.fn(),
  rebutTask: vi.fn(),
  assignTask: vi.fn(),
  upTask: vi.fn(),
}))
vi.mock('@/api/system', () => ({ systemApi: calls }))

const reload = vi.fn()
const done = vi.fn()
/**
 * Reassigned by a test to put another task in hand; the flow reads it through a getter at each
 * start.
 */
let task = { taskId: 't1', procInsId: 'p1', taskDefKey: 'k1' }

/**
 * `mount` runs `setup` synchronously, so `flow` is set by the time it is returned.
 */
function open() {
  let flow!: ReturnType<typeof useFlowOperations>
  createApp({
    setup: () => void (flow = useFlowOperations({ task: () => task, reload, done })),
    render: () => null,
  })
    .provide(screenKey, { route: '', query: {} } as Screen)
    .mount(document.createElement('div'))
  return flow
}

const operation = (type: string, more?: Partial<FlowAction>): FlowAction => ({
  id: `op-${type}`,
  type,
  ...more,
})
/**
 * `selectValue` decides whether a node wants one user (ASSIGNEE) or user groups (USERS).
 */
const node = (taskKey: string, selectValue: string) => ({ taskKey, name: taskKey, selectValue })

beforeEach(() => {
  vi.clearAllMocks()
  task = { taskId: 't1', procInsId: 'p1', taskDefKey: 'k1' }
  // `success: 0` means that it worked; a refusal also comes with code 200, but with `success: 1`.
  for (const call of Object.values(calls)) call.mockResolvedValue({ code: 200, success: 0 })
  feedback.toast = null
})

// `toEqual` passes over members that are `undefined`, such as `targetKey`, but a `taskDefKey` of
// "k1" in the request would fail the test.
it.each([
  ['agree', 'completeTask', {}],
  ['refuse', 'rejectTask', { comment: '缺少资质' }],
  ['rebut', 'rebutTask', { comment: '重填', comesBack: true }],
] as const)('%s goes to %s, without the node of the task', async (type, endpoint, typed) => {
  const flow = open()
  flow.start(operation(type))
  Object.assign(flow.entry!, typed)
  await flow.confirm()
  const { comesBack = false, comment = '' } = typed as { comesBack?: boolean; comment?: string }
  expect(calls[endpoint].mock.calls).toEqual([
    [
      {
        taskId: 't1',
        procInsId: 'p1',
        operationId: `op-${type}`,
        comment,
        rejectSubmitGoBackThisTask: comesBack,
      },
    ],
  ])
  // The one reload comes from the shared record actions: closing after a success adds none.
  expect([flow.step, reload.mock.calls.length, done.mock.calls[0]![0].type]).toEqual(['none', 1, type])
})

it('asks for what is missing, and sends nothing before', async () => {
  const flow = open()
  const told = async () => {
    await flow.confirm()
    return feedback.toast?.text
  }
  flow.start(operation('refuse'))
  expect(await told()).toBe('请填写意见')

  // The node is asked for before the comment, though both are missing.
  flow.start(operation('reject'))
  expect(await told()).toBe('请选择退回节点')
  flow.entry!.returnNode = { id: 'n1', name: '提交' }
  expect(await told()).toBe('请填写意见')

  // Nodes are checked from last to first, so 会签 is named before 初审.
  flow.start(operation('assign', { taskInList: [node('初审', 'ASSIGNEE'), node('会签', 'USERS')] }))
  expect(await told()).toBe('【会签】请选择处理用户组')
  flow.entry!.values['会签'] = { id: ['7'], name: '李雷' }
  expect(await told()).toBe('【初审】请选择处理用户')
  flow.entry!.values['初审'] = { id: '8', name: '韩梅梅' }
  expect(calls.completeTask).not.toHaveBeenCalled()
  await flow.confirm()
  // Each node's ids keep their shape: one id for a user, a list for groups.
  expect(calls.completeTask.mock.calls[0]![0]).toMatchObject({ values: { 初审: '8', 会签: ['7'] } })
})

it('keeps what was typed when the server refuses, and drops it when the dialog is closed', async () => {
  const flow = open()
  calls.rejectTask.mockResolvedValueOnce({ code: 200, success: 1, msg: '任务已被处理' })
  flow.start(operation('refuse'))
  flow.entry!.comment = '缺少资质'
  await flow.confirm()
  expect([flow.step, flow.entry!.comment, feedback.toast?.text]).toEqual(['form', '缺少资质', '任务已被处理'])
  expect(reload).not.toHaveBeenCalled()
  // The refusal left the task in doubt, so closing reloads it, which the refusal itself did not.
  flow.close()
  expect(flow.entry!.comment).toBe('')
  // somebody else may have handled the task
  expect(reload).toHaveBeenCalledOnce()
})

it('shows what has become of a task that can no longer be suspended', async () => {
  calls.upTask.mockResolvedValueOnce({ code: 200, success: 1, msg: '任务已被处理' })
  const flow = open()
  const answered = flow.toggleSuspension(false)
  // Must be answered before the await: `toggleSuspension` waits for this answer and would
  // otherwise never finish.
  flow.asking.answer(true)
  await answered
  expect([feedback.toast?.text, reload.mock.calls.length]).toEqual(['任务已被处理', 1])
})

it('what was entered counts for its own operation and its own task only', async () => {
  const flow = open()
  flow.start(operation('reject'))
  flow.entry!.returnNode = { id: 'n1', name: '提交' }
  flow.close()
  flow.start(operation('reject'))
  expect(flow.entry!.returnNode?.id).toBe('n1')
  // Another type and id make another entry, so the node chosen for the return is not sent along.
  flow.start(operation('agree'))
  await flow.confirm()
  expect(calls.completeTask.mock.calls[0]![0]).toMatchObject({ targetKey: undefined })

  // The confirmed operation emptied all entries, so the node has to be entered again before the
  // task changes.
  flow.start(operation('reject'))
  flow.entry!.returnNode = { id: 'n1', name: '提交' }
  task = { ...task, taskId: 't2' }
  flow.start(operation('reject'))
  expect(flow.entry!.returnNode).toBeUndefined()
})

it('hands a task over to the colleague who was chosen, or elsewhere when the operation says so', async () => {
  const flow = open()
  flow.start(operation('transfer'))
  expect(flow.step).toBe('colleague')
  flow.chooseColleague('7', '李雷')
  flow.entry!.comment = '出差'
  await flow.confirm()
  expect(calls.assignTask.mock.calls[0]![0]).toMatchObject({ delegateAssginee: '7', comment: '出差' })

  // An action's own `send` goes before that of its type, while the type still decides that a
  // colleague is asked for. `assignTask` stays at the one call from above.
  const send = vi.fn().mockResolvedValue({ success: 0 })
  flow.start({ id: '', type: 'transfer', send })
  flow.chooseColleague('8', '韩梅梅')
  flow.entry!.comment = '换人'
  await flow.confirm()
  expect([send.mock.calls.length, calls.assignTask.mock.calls.length]).toEqual([1, 1])
})

it('opens nothing for an operation that nobody knows', () => {
  const flow = open()
  // With neither a known type nor a `send` of its own, `start` returns before it touches the step.
  flow.start(operation('levitate'))
  expect(flow.step).toBe('none')
})
