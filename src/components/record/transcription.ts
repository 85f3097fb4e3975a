/** Turning the recording of a call into text: the server takes its time, and is asked how far it is. */
import { onScopeDispose, shallowRef } from 'vue'
import { crmApi } from '@/api/crm'
import { bodyOf, type Envelope, type Reply } from '@/common/reply'
import { vocabulary } from '@/config/vocabulary'
import { JSONparse } from '@/util/data'
import type { PhoneCallVo } from '@/util/journey/event'
import { latestOnly, orNothing, type LoadState } from '@/util/requests'

/** By the state of a call's `isTrans`; without one, or with 1, nobody has asked for the text yet. */
export const transitionState = vocabulary({
  0: '语音转文字',
  2: '转换中',
  3: '查看语音文字',
  4: '转换失败',
})
export const CONVERTING = 2
const DONE = 3
export const FAILED = 4
const ALREADY_DONE = 12105
const READ_EVERY = 3000

export interface Sentence {
  Text: string
  /** 0: the customer's side. */
  ChannelId: number
}

interface Result {
  /** JSON text. */
  content?: string
}

/** Recordings of the phones, and of the calls inside chats. */
const endpoints = {
  crm: {
    start: (id: string) => crmApi.getCallTrans({ id }),
    read: (id: string) => crmApi.getCallDetail<PhoneCallVo>({ id }, { quiet: true }),
    result: (id: string) => crmApi.getCallTransResult<Result>({ id }),
  },
  wx: {
    start: (id: string) => crmApi.wxMessageDetailVoice({ id }),
    read: (id: string) => crmApi.callId<PhoneCallVo>(id, { quiet: true }),
    result: (id: string) => crmApi.wxMessageDetailTransResult<Result>({ id }),
  },
}

export type CallSource = keyof typeof endpoints

const bodyFrom = <Data>(reply: Promise<Reply<Data>>): Promise<Envelope<Data> | undefined> =>
  orNothing(reply.then(bodyOf))

/** `changed` is told the state of the call, whenever the server has told it. */
export function useTranscription(source: () => CallSource, changed: (state: number) => void) {
  const sentences = shallowRef<Sentence[]>([])
  const phase = shallowRef<'converting' | LoadState>('ready')
  /** Replies belong to the call that was opened last, and to the latest question about it. */
  const newRequest = latestOnly()
  let isCurrent = newRequest()
  let timer: ReturnType<typeof setInterval> | undefined

  function stop(): () => boolean {
    clearInterval(timer)
    return (isCurrent = newRequest())
  }
  onScopeDispose(stop)

  async function loadResult(id: string, state: number): Promise<void> {
    const counts = stop()
    phase.value = 'loading'
    const body = await bodyFrom(endpoints[source()].result(id))
    if (!counts()) return
    // where there is no text, none is missing
    phase.value = body?.success === 0 || state === FAILED ? 'ready' : 'failed'
    if (body?.success !== 0) return
    sentences.value = JSONparse<{ Sentences?: Sentence[] } | null>(body.data?.content)?.Sentences ?? []
    changed(state)
  }

  async function readState(id: string): Promise<void> {
    const counts = isCurrent
    const body = await bodyFrom(endpoints[source()].read(id))
    if (!counts() || body?.success !== 0) return
    const state = body.data?.isTrans ?? 0
    changed(state)
    if (state === DONE || state === FAILED) await loadResult(id, state)
  }

  async function start({ id = '', isTrans }: PhoneCallVo): Promise<void> {
    sentences.value = []
    if (isTrans === DONE || isTrans === FAILED) return loadResult(id, isTrans)
    const counts = stop()
    phase.value = 'converting'
    if (isTrans !== CONVERTING) {
      const body = await bodyFrom(endpoints[source()].start(id))
      if (!counts()) return
      if (body?.code === ALREADY_DONE) return loadResult(id, DONE)
    }
    timer = setInterval(() => void (id && readState(id)), READ_EVERY)
  }

  return { sentences, phase, start, stop }
}
