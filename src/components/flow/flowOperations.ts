/** Acting on a task of a flow. `FlowDialogs` asks for what an operation needs before it is sent. */
import { computed, reactive, shallowRef } from 'vue'
import { systemApi } from '@/api/system'
import { bySuccess, type Envelope } from '@/common/reply'
import { findOperateData, type OperationId } from '@/config/flow'
import { lookup } from '@/config/vocabulary'
import { useRecordActions, type RecordOperation } from '@/mixins/server/recordActions'
import { showModal } from '@/shell/feedback'
import { nodeComplaint, nodeIds, type NodeValues } from '@/util/assignNodes'
import type { FlowOperation, FlowTask, FlowTaskRef } from '@/util/flow'
import { navigateTo } from '@/util/navigate'
import { showMessage } from '@/util/toasts'
import { noteHandled } from './handledTasks'

/** What is sent. A `null` or missing member is not. */
export interface FlowForm {
  taskId: string
  procInsId: string
  operationId: string
  comment: string
  /** The node that the task goes back to. */
  targetKey?: string
  /** Who takes the task over. */
  delegateAssginee?: string
  /** The handlers of the next nodes, by their `taskKey`. */
  values?: ReturnType<typeof nodeIds>
  /** Sent in again, the record comes straight back to this node. */
  rejectSubmitGoBackThisTask: boolean
}

type Send = (form: FlowForm) => Promise<Envelope>

interface OperationKind {
  send: Send
  /**
   * Beside the comment: who takes the task over, the node that it goes back to, the handlers of the next nodes, or
   * whether the record comes straight back once it was mended.
   */
  asks: 'nothing' | 'colleague' | 'node' | 'handlers' | 'wayBack'
  needsComment: boolean
}

/** How each is sent. Those without a kind go a way of their own, and what only the server knows leads nowhere. */
const kinds: Record<OperationId | 'cancelUp', OperationKind | undefined> = {
  agree: { send: systemApi.completeTask, asks: 'nothing', needsComment: false },
  assign: { send: systemApi.completeTask, asks: 'handlers', needsComment: false },
  refuse: { send: systemApi.rejectTask, asks: 'nothing', needsComment: true },
  reject: { send: systemApi.returnTask, asks: 'node', needsComment: true },
  rebut: { send: systemApi.rebutTask, asks: 'wayBack', needsComment: true },
  transfer: { send: systemApi.assignTask, asks: 'colleague', needsComment: true },
  cancelUp: { send: systemApi.cancelUpTask, asks: 'nothing', needsComment: false },
  // a button of its own: `toggleSuspension`
  up: undefined,
  // opens the form of the record: `flowEdit.ts`
  edit: undefined,
  // open the screen that signs: `sign`
  signIn: undefined,
  signOut: undefined,
}

const kindOf = ({ type }: FlowOperation): OperationKind | undefined => lookup(kinds, type)

/** An operation that may go elsewhere than its type does. */
export interface FlowAction extends FlowOperation {
  send?: Send
}

export interface FlowNodeRef {
  id: string
  name: string
}

/** What the user has entered for an operation. All but the comment stands when its dialog opens again. */
interface FlowEntry {
  comment: string
  returnNode?: FlowNodeRef
  colleague?: { id: string; name: string; branchId?: string }
  values: NodeValues
  comesBack: boolean
}

type TaskInHand = FlowTaskRef & Pick<FlowTask, 'operationList'>

interface FlowConfig {
  /** The task that the next tap on an operation is about. */
  task: () => TaskInHand
  /** Shows what has become of the task. */
  reload: () => unknown
  /** Follows an operation that has worked. */
  done?: (operation: FlowAction) => void
  /** The screen shows this task alone: it closes when somebody else takes over. */
  isOwnScreen?: boolean
}

/** Requests name the task without its node. */
const idsOf = ({ taskId, procInsId }: FlowTaskRef) => ({ taskId, procInsId })

export function useFlowOperations({ task, reload, done, isOwnScreen }: FlowConfig) {
  const { start: send, asking } = useRecordActions(reload)
  const operate = (
    { taskId }: TaskInHand,
    operation: Pick<RecordOperation, 'ask' | 'leave'> & { send: () => Promise<Envelope> },
  ): Promise<boolean> =>
    send({
      ...operation,
      send: () => noteHandled(taskId, operation.send()),
      succeeded: bySuccess,
      done: '操作成功',
    })

  const entries = new Map<string, FlowEntry>()
  /** What is being asked for: first a colleague, where one is needed, then the rest. */
  const step = shallowRef<'none' | 'colleague' | 'form'>('none')
  const current = shallowRef<{ action: FlowAction; task: TaskInHand; entry: FlowEntry }>()

  const asks = computed(() => current.value && kindOf(current.value.action)?.asks)

  /** The task may no longer be what the screen shows. */
  let isDoubtful = false

  const title = computed(() => {
    const { label, type } = current.value?.action ?? { type: '' }
    return label || findOperateData(type).name || (type === 'cancelUp' ? '取消挂起' : '')
  })

  /** What was entered belongs to one operation on one task. */
  function entryOf(action: FlowAction, { taskId }: FlowTaskRef): FlowEntry {
    const key = `${taskId} ${action.type} ${action.id}`
    const entry = entries.get(key) ?? reactive({ comment: '', values: {}, comesBack: false })
    entries.set(key, entry)
    return entry
  }

  async function sign({ type }: FlowOperation): Promise<void> {
    const { procInsId, taskDefKey, taskId, operationList } = task()
    const isAgain = type === 'signIn' && operationList?.some(other => other.type === 'signOut')
    if (isAgain && !(await showModal({ content: '您已签到，请确认是否再次签到' }))) return
    navigateTo('/pages/visiting/visiting', {
      type: 'review',
      isSignOut: type === 'signOut',
      procInsId,
      taskDefKey,
      taskId,
    })
  }

  /** A tap on an operation. What is filled in is the screen's own affair, and so is what nobody knows. */
  function start(action: FlowAction): void {
    if (action.type === 'signIn' || action.type === 'signOut') return void sign(action)
    if (!kindOf(action) && !action.send) return
    const about = task()
    current.value = { action, task: about, entry: entryOf(action, about) }
    step.value = asks.value === 'colleague' ? 'colleague' : 'form'
  }

  function chooseColleague(id: string, name: string, branchId?: string): void {
    current.value!.entry.colleague = { id, name, branchId }
    step.value = 'form'
  }

  /** The one who takes over was chosen by mistake. */
  const chooseAgain = (): void => void (step.value = 'colleague')

  function close(): void {
    step.value = 'none'
    if (current.value) current.value.entry.comment = ''
    if (isDoubtful) void reload()
    isDoubtful = false
  }

  function complaint(action: FlowAction, { returnNode, comment, values }: FlowEntry): string {
    if (asks.value === 'node' && !returnNode) return '请选择退回节点'
    if (kindOf(action)?.needsComment && !comment.trim()) return '请填写意见'
    // of several nodes without a handler, the last one is named
    return asks.value === 'handlers' ? nodeComplaint([...(action.taskInList ?? [])].reverse(), values) : ''
  }

  async function confirm(): Promise<void> {
    const { action, task: about, entry } = current.value!
    const missing = complaint(action, entry)
    if (missing) return showMessage(missing)
    const form: FlowForm = {
      ...idsOf(about),
      operationId: action.id,
      comment: entry.comment,
      targetKey: entry.returnNode?.id,
      delegateAssginee: entry.colleague?.id,
      values: asks.value === 'handlers' ? nodeIds(action.taskInList ?? [], entry.values) : undefined,
      rejectSubmitGoBackThisTask: entry.comesBack,
    }
    const isDone = await operate(about, {
      send: () => (action.send ?? kindOf(action)!.send)(form),
      leave: asks.value === 'colleague' && isOwnScreen ? [] : undefined,
    })
    isDoubtful = !isDone
    if (!isDone) return
    close()
    entries.clear()
    done?.(action)
  }

  /** Suspends the flow of the task, or lets it go on. */
  async function toggleSuspension(isSuspended: boolean): Promise<void> {
    const ask = isSuspended ? '是否取消挂起此审核流程？' : '是否挂起此审核流程？'
    const send = isSuspended ? systemApi.cancelUpTask : systemApi.upTask
    const about = task()
    let isSent = false
    const isDone = await operate(about, {
      ask,
      send() {
        isSent = true
        return send(idsOf(about))
      },
    })
    // somebody else may have handled the task
    if (isSent && !isDone) void reload()
  }

  return {
    asking,
    get step() {
      return step.value
    },
    get action() {
      return current.value?.action
    },
    /** What it asks for beside the comment. */
    get asks() {
      return asks.value
    },
    get entry() {
      return current.value?.entry
    },
    get title() {
      return title.value
    },
    /** Where the task can go back to. */
    returnNodes: () => systemApi.returnTaskNodeList<FlowNodeRef[]>(idsOf(current.value!.task)),
    start,
    chooseColleague,
    chooseAgain,
    close,
    confirm,
    toggleSuspension,
  }
}

export type FlowOperations = ReturnType<typeof useFlowOperations>
