/** The app on a phone of its own, with a world of data of its own on the sample server. */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Browser, BrowserContext, Locator, Page, Route } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, inject, onTestFinished } from 'vitest'
import { complaints, launchBrowser, phoneContext } from './browser'

export interface SeenRequest {
  method: string
  url: string
  headers: Record<string, string>
  body: string
}

/** An answer that the server keeps back. */
export interface HeldAnswer {
  /** Waits until the app has asked for it. */
  asked: () => Promise<void>
  /** Lets it go, and waits until the app has dealt with it. */
  release: () => Promise<void>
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
  /**
   * Keeps the next answer at a path back, so that what stands meanwhile can be looked at in peace. It may be
   * disturbed in other ways, too.
   */
  hold: (path: string, disturbance?: object) => Promise<HeldAnswer>
  /** Opens a screen by its address. */
  open: (address: string) => Promise<void>
  /** What stands on the screen on top. */
  top: (selector: string) => ReturnType<Page['locator']>
  /** Waits until the app tells the user so, in a notice that may have gone again by now. */
  says: (text: string) => Promise<void>
}

// the tests of a file share a browser, not a phone
let browser: Browser
beforeAll(async () => {
  browser = await launchBrowser()
})
afterAll(() => browser.close())

/** Milliseconds that nearly every test needs no more than, also on a busy machine. */
const LONG_TEST = 30_000

// the sample company has its plans for the day on which it was made: no test begins where that is about to end
beforeEach(async () => {
  const left = new Date().setHours(24, 0, 0, 0) - Date.now()
  if (left < LONG_TEST) await sleep(left)
})

/** A phone for this test alone. */
export async function newPhone(options = phoneContext): Promise<BrowserContext> {
  const context = await browser.newContext(options)
  onTestFinished(() => context.close())
  context.setDefaultTimeout(inject('patience'))
  return context
}

/** Waits until the page has worked with all that it has got, and shows it. */
const drawn = (page: Page) =>
  page.evaluate(() => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve))))

/** Collects the texts of the notices that the app shows for a moment. */
async function listen(page: Page): Promise<string[]> {
  const heard: string[] = []
  await page.exposeFunction('hear', (text: string) => heard.push(text))
  await page.addInitScript(() => {
    const { hear } = window as unknown as { hear: (text: string) => void }
    let last: Element | null = null
    new MutationObserver(() => {
      const notice = document.querySelector('.notice[role=alert]')
      if (notice && notice !== last) hear(notice.textContent ?? '')
      last = notice
    }).observe(document, { childList: true, subtree: true })
  })
  return heard
}

/** What it says. The browser leaves out the inner text of rows until the list that holds them has come in. */
export const textOf = async (place: Locator): Promise<string> => (await place.textContent())!.trim()

/** For a route of the page: the request arrives, and nobody hears of it. */
export async function loseAnswer(route: Route): Promise<void> {
  await route.fetch()
  await route.abort()
}

/** Forms ask where the user is: at the sample company. */
const atTheOffice = { latitude: 30.2105, longitude: 120.2075 }

/** Taps what asks for files, and chooses these: their names, with what they contain. */
export async function chooseFiles(opener: Locator, files: Record<string, Buffer>): Promise<void> {
  const [chooser] = await Promise.all([opener.page().waitForEvent('filechooser'), opener.tap()])
  const chosen = Object.entries(files).map(([name, buffer]) => {
    const mimeType = name.endsWith('.pdf') ? 'application/pdf' : 'image/png'
    return { name, mimeType, buffer }
  })
  await chooser.setFiles(chosen)
}

interface Visitor {
  /** With a number, somebody is signed in from the start. */
  phone?: string
  company?: string
  /** Of somebody else; a new one unless told. */
  world?: string
  /** Where the phone is: its days begin and end there. */
  timezoneId?: string
  /** Taps so fast that a second tap may be dropped; the others take their time. */
  isHasty?: boolean
}

/** Tests tap faster than anybody can look: the user seems to have scrolled between two taps. */
const takeTime = () => addEventListener('click', () => dispatchEvent(new WheelEvent('wheel')), true)

let worlds = 0

export async function visit({
  phone,
  company,
  world = `${process.pid}-${++worlds}`,
  timezoneId,
  isHasty,
}: Visitor = {}): Promise<Visit> {
  const url = inject('appUrl')
  const context = await newPhone({
    ...phoneContext,
    permissions: ['geolocation'],
    geolocation: atTheOffice,
    timezoneId,
  })
  await context.addCookies([{ name: 'world', value: world, url }])
  if (!isHasty) await context.addInitScript(takeTime)
  const page = await context.newPage()
  const problems = complaints(page)
  const heard = await listen(page)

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

  const requests: Visit['requests'] = async (path, method) =>
    (await server<SeenRequest[]>(`requests?path=${path}`)).filter(
      request => !method || request.method === method,
    )

  return {
    page,
    problems,
    world,
    server,
    requests,
    hold: async (path, disturbance) => {
      const before = (await requests(path)).length
      await server('disturb', { path, hold: true, ...disturbance })
      const asked = () => expect.poll(async () => (await requests(path)).length).toBeGreaterThan(before)
      return {
        asked,
        release: async () => {
          await asked()
          const start = `/api${path.replace('*', '')}`
          const answer = page.waitForResponse(reply => new URL(reply.url()).pathname.startsWith(start))
          await server('release', {})
          await (await answer).finished()
          await drawn(page)
        },
      }
    },
    open: async address => {
      await page.goto('about:blank')
      await page.goto(`${url}#${address}`)
    },
    top: selector => page.locator(`.screen:not([inert]) ${selector}`),
    says: async text => {
      await expect.poll(() => heard).toContainEqual(expect.stringContaining(text))
      heard.splice(0, heard.findIndex(notice => notice.includes(text)) + 1)
    },
  }
}
