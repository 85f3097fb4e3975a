/** A signed-in phone whose work can be measured. */
import type { Browser, BrowserContext, Page } from 'playwright-core'
import { phoneContext } from '../e2e/browser.ts'

export interface PlainPage {
  context: BrowserContext
  page: Page
  /** A figure of the browser's own metrics, such as `ScriptDuration`. */
  metric: (name: string) => Promise<number>
  collectGarbage: () => Promise<void>
}

export async function plainPage(browser: Browser): Promise<PlainPage> {
  const context = await browser.newContext(phoneContext)
  const page = await context.newPage()
  const session = await context.newCDPSession(page)
  await session.send('Performance.enable')
  return {
    context,
    page,
    async metric(name) {
      const { metrics } = await session.send('Performance.getMetrics')
      return metrics.find(metric => metric.name === name)!.value
    },
    async collectGarbage() {
      for (let times = 0; times < 3; times++) await session.send('HeapProfiler.collectGarbage')
    },
  }
}

export interface MeasuredPage extends PlainPage {
  open: (address: string) => Promise<void>
}

export async function signedInPage(browser: Browser, url: string): Promise<MeasuredPage> {
  const plain = await plainPage(browser)
  const reply = await plain.context.request.post(`${url}__test/signIn`, { data: {} })
  const token = String((await reply.json()).data)
  await plain.context.addInitScript(stored => localStorage.setItem('mobile_token', stored), token)
  return {
    ...plain,
    async open(address) {
      await plain.page.goto('about:blank')
      await plain.page.goto(`${url}#${address}`)
    },
  }
}

export const median = (values: number[]): number =>
  [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0

export const ms = (seconds: number): string => `${(seconds * 1000).toFixed(1)} ms`
