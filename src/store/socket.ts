/** The line on which the server asks the phone to call somebody or to add a friend. */
import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import type { Socket } from 'socket.io-client'
import { isSignedIn, staffToken } from '@/common/session'
import { appConfig } from '@/config/app'
import { toast } from '@/shell/feedback'
import { phone, type CallState } from '@/shell/phone'
import { storage } from '@/shell/storage'
import { isRecord, JSONparse } from '@/util/data'
import { isCallable } from '@/util/dialling'
import { useRootStore } from './root'

export type CallStatus = 'connected' | 'ringing' | 'disconnected' | 'failed'

export interface RadioBroadcastMessage {
  type: 'user' | 'addFriends' | 'addWorkWxFriends' | (string & {})
  data?: Record<string, unknown>
}

const REOPEN_TIME = 3000
/** Of a phone that slept for as long the line may be dead: neither side has told the other. */
const SLEEP_TIME = 20_000
const CALL_STATE_TIME = 6000

const statusOf: Record<CallState, CallStatus> = {
  offhook: 'connected',
  ringing: 'ringing',
  idle: 'disconnected',
}

/** What the companion app on the same phone listens to. */
const broadcastActions = new Map([
  ['user', 'com.quelmar.action.bindUser'],
  ['addFriends', 'com.quelmar.action.addFriends'],
  ['addWorkWxFriends', 'com.quelmar.action.addWorkWxFriends'],
])

const companionApp = () =>
  phone.maker.toLowerCase() === 'xiaomi' ? 'com.tarvo.xiaomi.connectservice' : 'com.tarvo.connectservice'

export const useSocketStore = defineStore('socket', () => {
  /** The connection that is open, or opening. */
  const socketService = shallowRef<Socket | null>(null)
  const socketState = ref(false)
  const callStatus = ref<CallStatus | null>(null)
  let opening = 0

  function SET_CALL_STATUS(status: CallStatus): void {
    callStatus.value = status
  }

  const isEnabled = () => {
    const systems = storage.text('enableSystem')
    return !systems || systems.includes('socket')
  }

  /** False when the user has no use for a connection. */
  async function SERVER_ON(): Promise<false | void> {
    const token = staffToken()
    // an unsigned connection would stand in the way of the next sign-in's
    if (!isEnabled() || !isSignedIn()) return false
    if (socketState.value) return
    SERVER_OFF()
    const attempt = opening
    const { io } = await import('socket.io-client')
    if (attempt !== opening) return
    const socket = io(`${appConfig.BASE_DOMAIN_SOCKET}/user`, {
      transports: ['websocket'],
      query: { Authorization: token, loginType: 'app' },
      // a shared connection would keep the token of the one before
      forceNew: true,
    })
    for (const [event, handle] of Object.entries(handlers)) socket.on(event, handle)
    socketService.value = socket
  }

  function SERVER_OFF(): void {
    opening++
    socketService.value?.off().close()
    socketService.value = null
    socketState.value = false
  }

  /** The user is back after so many milliseconds. */
  function renewLine(absence: number): void {
    if (!socketState.value || absence < SLEEP_TIME) return
    SERVER_OFF()
    void SERVER_ON()
  }

  const handlers: Record<string, (payload: unknown) => void> = {
    connect: () => (socketState.value = true),
    disconnect() {
      SERVER_OFF()
      setTimeout(SERVER_ON, REOPEN_TIME)
    },
    call: dial,
    callPhone: dial,
    addWxFriends: payload => addFriends('addFriends', payload),
    addWorkWxFriends: payload => addFriends('addWorkWxFriends', payload),
    addFriendsResult(payload) {
      const { msg } = Object(JSONparse(payload)) as { msg?: string }
      toast(msg || '请稍后再试!', { duration: 3000 })
    },
  }

  function dial(payload: unknown): void {
    const { data } = Object(JSONparse(payload)) as { data?: unknown }
    const number = String(data ?? '')
    if (!number) return
    if (phone.system === 'ios') phone.dial(number)
    else callInBackground(number)
  }

  function addFriends(type: string, payload: unknown): void {
    const data = JSONparse(payload)
    if (isRecord(data)) radioBroadcast({ type, data })
  }

  /** Calls at once, without asking, and resolves with the first state that the phone reports. */
  async function makePhoneCall(number: string): Promise<CallStatus> {
    if (!isCallable(number)) throw new Error('手机号错误')
    return new Promise((resolve, reject) => {
      const end = () => {
        stopListening()
        clearTimeout(timer)
      }
      const timer = setTimeout(() => {
        end()
        reject(new Error('timed out'))
      }, CALL_STATE_TIME)
      const stopListening = phone.onCallState(state => {
        end()
        SET_CALL_STATUS(statusOf[state])
        resolve(statusOf[state])
      })
      try {
        phone.call(number)
      } catch {
        end()
        SET_CALL_STATUS('failed')
        reject(new Error('failed'))
      }
    })
  }

  /** For callers that do not wait for the call to begin. */
  function callInBackground(number: string): void {
    makePhoneCall(number).catch((error: Error) => console.warn('Phone call:', error.message))
  }

  /** Tells the companion app who is signed in, or whom to add as a friend. */
  function radioBroadcast({ type, data }: RadioBroadcastMessage): void {
    if (phone.system === 'ios') return
    phone.broadcast({
      action: broadcastActions.get(type) ?? type,
      packageName: companionApp(),
      extras: { ...data, userId: useRootStore().knownUser.id ?? '' },
    })
  }

  return {
    socketService,
    socketState,
    callStatus,
    SET_CALL_STATUS,
    SERVER_ON,
    SERVER_OFF,
    renewLine,
    makePhoneCall,
    callInBackground,
    radioBroadcast,
  }
})
