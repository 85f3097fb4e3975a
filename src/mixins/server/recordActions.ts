/** What can be done to a record in one request. The user is asked first, and told how it went. */
import { shallowReactive } from 'vue'
import { hasWorked, type Envelope } from '@/common/reply'
import { backToFun, type ScreenCall } from '@/mixins/screens/backToFun'
import { useScreen } from '@/shell/screen'
import { READING_TIME, showRefusal, showToast } from '@/util/toasts'
import type { Reply } from './loaded'
import { useChangeOfRecord } from './recordChanges'
import { useWrite } from './write'

/** `Subject`: what the operation needs beside the record, such as the colleague who takes it over. */
export interface RecordOperation<Subject = void> {
  /** The question before it; without one the screen has asked already. */
  ask?: string | ((subject: Subject) => string)
  send: (subject: Subject) => Promise<Reply>
  /** How the endpoint tells that it worked; where it has a way of its own. */
  succeeded?: (body: Envelope) => boolean
  /** Told when it has worked; without it the server's own words are. */
  done?: string
  /** A refusal leaves everything as it was, without a word. */
  isSilent?: boolean
  /** Kinds of records that it changes, beside the one that the screen is for. */
  changes?: readonly string[]
  /** What is loaded anew; without it the whole record. */
  reload?: () => unknown
  /** Something is gone for good afterwards: the question says so. */
  deletes?: boolean
  /** The record is gone: its screen closes, after these calls to the screen below. */
  leave?: ScreenCall[]
}

export function useRecordActions(reload: () => unknown) {
  const { isOnTop, leave } = useScreen()
  const tellChange = useChangeOfRecord()
  const write = useWrite()
  /** From the first tap until the screen shows the outcome. */
  let isBusy = false

  const asking = shallowReactive({
    question: '',
    deletes: false,
    answer: (_isConfirmed: boolean): void => undefined,
  })

  const confirm = (question: string, deletes = false): Promise<boolean> =>
    new Promise(resolve => {
      asking.answer(false)
      Object.assign(asking, { question, deletes })
      asking.answer = isConfirmed => {
        asking.question = ''
        resolve(isConfirmed)
      }
    })

  async function run<Subject>(operation: RecordOperation<Subject>, subject: Subject): Promise<boolean> {
    if (isBusy) return false
    isBusy = true
    const reply = await write(() => operation.send(subject))
    const { succeeded = hasWorked } = operation
    const isDone = reply !== null && succeeded(reply)
    isBusy = isDone && Boolean(operation.leave)
    if (!isDone) {
      if (reply !== null && !operation.isSilent) showRefusal(reply)
      return false
    }
    tellChange(operation.changes)
    showToast(operation.done || reply.msg || '操作成功')
    if (operation.leave) {
      if (isOnTop()) backToFun(operation.leave)
      setTimeout(leave, READING_TIME)
    } else void (operation.reload ?? reload)()
    return true
  }

  /** True when it has worked. */
  function start(operation: RecordOperation): Promise<boolean>
  function start<Subject>(operation: RecordOperation<Subject>, subject: Subject): Promise<boolean>
  async function start<Subject>(
    operation: RecordOperation<Subject | undefined>,
    subject?: Subject,
  ): Promise<boolean> {
    const question = typeof operation.ask === 'function' ? operation.ask(subject) : operation.ask
    if (question && !(await confirm(question, operation.deletes))) return false
    return run(operation, subject)
  }

  return { asking, start }
}

export type RecordActions = ReturnType<typeof useRecordActions>
