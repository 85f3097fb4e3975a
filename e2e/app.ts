/** The app on a phone of its own, with a world of data of its own on the sample server. */
import type { Browser, BrowserContext, Page } from 'playwright-core'
import { afterAll, beforeAll, inject, onTestFinished } from 'vitest'
import { complaints, launchBrowser, phoneContext } from './browser'

export interface SeenRequest {
  method: string
  url: string
  headers: Record<string, string>
  body: string
}

export interface Visit {
  page: Page
  /** What the page complained about. */
  problems: string[]
  /** Those who are in one see what the others do. */
  world: string
  /** Steers the sample server. */
  server: <T = unknown>(path: string, body?: object) => Promise<T>
  /** What the server was asked for at a path, oldest first. */
  requests: (path: string, method?: string) => Promise<SeenRequest[]>
  /** Opens a screen by its address. */
  open: (address: string) => Promise<void>
  /** What stands on the screen on top. */
  top: (selector: string) => ReturnType<Page['locator']>
  /** Waits until the app tells the user so. */
  says: (text: string) => Promise<void>
}

// the tests of a file share a browser, not a phone
let browser: Browser
beforeAll(async () => {
  browser = await launchBrowser()
})
afterAll(() => browser.close())

/** A phone for this test alone. */
export async function newPhone(options = phoneContext): Promise<BrowserContext> {
  const context = await browser.newContext(options)
  onTestFinished(() => context.close())
  // a failure names what it waited for, before the test itself runs out of time
  context.setDefaultTimeout(8000)
  return context
}

/** Forms ask where the user is: at the sample company. */
const atTheOffice = { latitude: 30.2105, longitude: 120.2075 }

interface Visitor {
  /** With a number, somebody is signed in from the start. */
  phone?: string
  company?: string
  /** Of somebody else; a new one unless told. */
  world?: string
}

let worlds = 0

export async function visit({
  phone,
  company,
  world = `${process.pid}-${++worlds}`,
}: Visitor = {}): Promise<Visit> {
  const url = inject('appUrl')
  const context = await newPhone({
    ...phoneContext,
    permissions: ['geolocation'],
    geolocation: atTheOffice,
  })
  await context.addCookies([{ name: 'world', value: world, url }])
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
    world,
    server,
    requests: async (path, method) =>
      (await server<SeenRequest[]>(`requests?path=${path}`)).filter(
        request => !method || request.method === method,
      ),
    open: async address => {
      await page.goto('about:blank')
      await page.goto(`${url}#${address}`)
    },
    top: selector => page.locator(`.screen:not([inert]) ${selector}`),
    says: text => page.locator('.notice', { hasText: text }).waitFor(),
  }
}
