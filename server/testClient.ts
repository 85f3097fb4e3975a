/** Talks with a sample server of its own, as the app would. */
import { createApp } from './app.ts'
import type { Envelope } from './reply.ts'

interface Reply<T> extends Envelope {
  data: T
}

export function openClient() {
  const app = createApp()
  let token = ''

  async function call<T = unknown>(method: string, path: string, body?: unknown): Promise<Reply<T>> {
    const response = await app.request(path.startsWith('/__test') ? path : `/api${path}`, {
      method,
      headers: {
        'Content-Type': 'application/json;charset:utf-8',
        Authorization: token,
        MemberAuthorization: token,
      },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    return (await response.json()) as Reply<T>
  }

  return {
    app,
    call,
    /** The token that goes with all further calls. */
    carry: (held: string) => void (token = held),
    /** Goes on as one of the sample people, without any check. */
    async become(phone?: string, company?: string) {
      token = (await call<string>('POST', '/__test/signIn', { phone, company })).data
    },
  }
}
