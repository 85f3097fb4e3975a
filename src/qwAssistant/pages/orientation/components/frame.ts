/** The page of positions as the installed app shows it: in a frame, signed in by the app around it. */
import { staffToken } from '@/common/session'
import { appConfig } from '@/config/app'
import { storeSignIn } from '@/store/signIn'
import { isRecord } from '@/util/data'

const READY = JSON.stringify({ type: 'FROM_H5', payload: { action: 'ready' } })

/** The page listens for its token. */
export const isReady = (message: unknown): boolean => message === READY

export const tokenMessage = (token: string) => ({ type: 'TOKEN', payload: { token } })

const WAIT = 10_000

/** Asks the app for the user's token, and takes the first that comes from its address. */
export function signInByApp(): Promise<void> {
  return new Promise((resolve, reject) => {
    const end = () => {
      clearTimeout(timer)
      removeEventListener('message', take)
    }
    const timer = setTimeout(() => {
      end()
      reject(new Error('The app gave no token'))
    }, WAIT)

    function take({ source, origin, data }: MessageEvent): void {
      const payload: unknown = isRecord(data) && data.type === 'TOKEN' && data.payload
      // another site could sign the user in as somebody else
      if (source !== window.parent || origin !== appConfig.APP_ORIGIN || !isRecord(payload)) return
      end()
      const token = String(payload.token ?? '')
      if (token !== staffToken()) storeSignIn(token)
      resolve()
    }
    addEventListener('message', take)
    window.parent.postMessage(READY, '*')
  })
}
