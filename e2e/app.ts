/** The app in a browser of its own, with a world of data of its own on the sample server. */
import type { Browser, Page } from 'playwright-core'
import { inject } from 'vitest'
import { complaints, phoneContext } from './browser'

export interface Visit {
  page: Page
  /** What the page complained about. */
  problems: string[]
  /** Steers the sample server. */
  server: <T = unknown>(path: string, body?: object) => Promise<T>
  /** Opens a screen by its address. */
  open: (address: string) => Promise<void>
  /** What stands on the screen on top. */
  top: (selector: string) => ReturnType<Page['locator']>
  close: () => Promise<void>
}

/** Forms ask where the user is: at the sample company. */
const atTheOffice = { latitude: 30.2105, longitude: 120.2075 }

let worlds = 0

/** With a phone number, somebody is signed in from the start. */
export async function visit(
  browser: Browser,
  { phone, company }: { phone?: string; company?: string } = {},
): Promise<Visit> {
  const url = inject('appUrl')
  const context = await browser.newContext({
    ...phoneContext,
    permissions: ['geolocation'],
    geolocation: atTheOffice,
  })
  // a failure names what it waited for, before the test itself runs out of time
  context.setDefaultTimeout(8000)
  await context.addCookies([{ name: 'world', value: `${process.pid}-${++worlds}`, url }])
  const page = await context.newPage()
  const problems = complaints(page)

  const server: Visit['server'] = async (path, body) => {
    const reply = await context.request.fetch(`${url}__test/${path}`, {
      method: body ? 'POST' : 'GET',
      data: body,
    })
    return (await reply.json()).data
  }
  if (phone) {
    const token = await server('signIn', { phone, company })
    await context.addInitScript(stored => {
      // an empty page has no storage
      if (location.protocol === 'about:') return
      if (sessionStorage.getItem('started')) return
      sessionStorage.setItem('started', '1')
      localStorage.setItem('mobile_token', stored)
    }, String(token))
  }

  return {
    page,
    problems,
    server,
    open: async address => {
      await page.goto('about:blank')
      await page.goto(`${url}#${address}`)
    },
    top: selector => page.locator(`.screen:not([inert]) ${selector}`),
    close: () => context.close(),
  }
}
