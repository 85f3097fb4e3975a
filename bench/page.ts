/** A signed-in phone whose work can be measured. */
import type { Browser, BrowserContext, CDPSession, Page } from 'playwright-core'
import { phoneContext } from '../e2e/browser.ts'

export interface MeasuredPage {
  context: BrowserContext
  page: Page
  /** A figure of the browser's own metrics, such as `ScriptDuration`. */
  metric: (name: string) => Promise<number>
  collectGarbage: () => Promise<void>
  open: (address: string) => Promise<void>
}

export async function signedInPage(browser: Browser, url: string): Promise<MeasuredPage> {
  const context = await browser.newContext(phoneContext)
  const reply = await context.request.post(`${url}__test/signIn`, { data: {} })
  const token = String((await reply.json()).data)
  await context.addInitScript(stored => localStorage.setItem('mobile_token', stored), token)
  const page = await context.newPage()
  const session: CDPSession = await context.newCDPSession(page)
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
    async open(address) {
      await page.goto('about:blank')
      await page.goto(`${url}#${address}`)
    },
  }
}

export const median = (values: number[]): number =>
  [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0

export const ms = (seconds: number): string => `${(seconds * 1000).toFixed(1)} ms`
