/** What a person does on a form, and what the server got of it. */
import { inject } from 'vitest'
import type { Visit } from './app'

interface Visitor {
  phone: string
  company: string
}

export const MANAGER: Visitor = { phone: '13800000001', company: '青屿自动化' }

export function onForm(app: Visit, visitor = MANAGER) {
  const screen = app.top('.screen__scroller')

  /** Asks the server itself. */
  async function ask<Data>(method: 'get' | 'post' | 'put', path: string, data?: object): Promise<Data> {
    const reply = await app.page.request[method](`${inject('appUrl')}api${path}`, {
      headers: { Authorization: await app.server<string>('signIn', visitor) },
      data,
    })
    return (await reply.json()).data
  }

  return {
    screen,
    /** Fields are known by how their labels begin. */
    input: (name: string) => screen.getByRole('textbox', { name: new RegExp(`^${name}`) }),
    field: (name: string) => screen.getByRole('button', { name: new RegExp(`^${name}`) }),
    button: (name: string) => screen.getByRole('button', { name, exact: true }),
    option: (name: string) => screen.getByRole('radio', { name, exact: true }),
    sheet: () => app.page.getByRole('dialog'),
    ask,
    records: async <Row>(path: string): Promise<Row[]> =>
      (await ask<{ records: Row[] }>('post', `${path}?current=1&size=100`, {})).records,
    /** The bodies that were sent, oldest first. */
    sent: async <Body = Record<string, unknown>>(method: string, path: string): Promise<Body[]> =>
      (await app.requests(path, method)).map(({ body }) => JSON.parse(body)),
  }
}

export type OnForm = ReturnType<typeof onForm>
