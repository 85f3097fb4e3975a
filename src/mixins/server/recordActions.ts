/** What can be done to a record in one request. The user is asked first, and told how it went. */
import { shallowReactive } from 'vue'
import type { Reply } from '@/common/reply'
import { backToFun, type ScreenCall } from '@/mixins/screens/backToFun'
import { useScreen } from '@/shell/screen'
import { READING_TIME, showToast } from '@/util/toasts'
import { noteRemoval } from './moments'
import { useWrite, wordsOf, type Outcome, type Writing } from './write'

/** `Subject`: what the operation needs beside the record, such as the colleague who takes it over. */
export interface RecordOperation<Subject = void> extends Omit<Writing, 'send'> {
  /** The question before it, which stays until the answer has come; without one the screen has asked already. */
  ask?: string | ((subject: Subject) => string)
  /** Heads the question, where it has a title. */
  title?: string
  /** A refusal leaves the question open for another try. */
  asksAgain?: boolean
  send: (subject: Subject) => Promise<Reply>
  /** What is loaded anew beside the record. */
  reload?: () => unknown
  /** Something is gone for good afterwards: the question says so. */
  deletes?: boolean
  /** The record is gone: its screen closes, after these calls to the screen below. */
  leave?: ScreenCall[]
}

/** `refused`: on a screen of the record itself a refusal tells that it is out of date, and it is read anew, too. */
export function useRecordActions(reload: () => unknown, refused: () => unknown = () => undefined) {
  const { isOnTop, leave } = useScreen()
  const { write, isBusy } = useWrite()

  const asking = shallowReactive({
    question: '',
    title: '',
    deletes: false,
    answer: (_isConfirmed: boolean): unknown => undefined,
  })

  async function run<Subject>(
    operation: RecordOperation<Subject>,
    subject: Subject,
  ): Promise<Outcome['state']> {
    const outcome = await write({ ...operation, send: () => operation.send(subject) })
    const { state } = outcome
    const leaving = state === 'done' || state === 'lost' ? operation.leave : undefined
    if (leaving) noteRemoval()
    if (state === 'done') showToast(wordsOf(operation, outcome.reply) || outcome.reply.msg || '操作成功')
    if (leaving && state === 'done') {
      isBusy.value = true
      setTimeout(leave, READING_TIME)
    } else if (state === 'done' || state === 'lost') void reload()
    else if (state === 'refused') void refused()
    if (state !== 'unsent') void operation.reload?.()
    if (leaving && isOnTop()) backToFun(leaving)
    return state
  }

  /** Answers once the question has closed, whatever closed it. */
  const askAndRun = <Subject>(
    question: string,
    operation: RecordOperation<Subject>,
    subject: Subject,
  ): Promise<boolean> =>
    new Promise(resolve => {
      asking.answer(false)
      let isAnswered = false
      const close = (isDone: boolean) => {
        isAnswered = true
        asking.question = ''
        resolve(isDone)
      }
      async function answer(isConfirmed: boolean) {
        if (isAnswered) return
        if (!isConfirmed) return close(false)
        isAnswered = true
        const state = await run(operation, subject)
        if (operation.asksAgain && (state === 'refused' || state === 'unsent')) isAnswered = false
        else close(state === 'done')
      }
      const { title = '', deletes = false } = operation
      Object.assign(asking, { question, title, deletes, answer })
    })

  /** True when it has worked. */
  function start(operation: RecordOperation): Promise<boolean>
  function start<Subject>(operation: RecordOperation<Subject>, subject: Subject): Promise<boolean>
  async function start<Subject>(
    operation: RecordOperation<Subject | undefined>,
    subject?: Subject,
  ): Promise<boolean> {
    const question = typeof operation.ask === 'function' ? operation.ask(subject) : operation.ask
    if (question) return askAndRun(question, operation, subject)
    return (await run(operation, subject)) === 'done'
  }

  return { asking, start, isBusy }
}

export type RecordActions = ReturnType<typeof useRecordActions>
