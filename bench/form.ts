/** Whether labels, groups and rules cost less than the controls of a form themselves. */
import type { Browser } from 'playwright-core'
import { phoneContext } from '../e2e/browser.ts'
import { median } from './page.ts'
import { serve } from './site.ts'

const TIMES = 15

export async function measureForm(browser: Browser): Promise<void> {
  const site = await serve('form')
  const page = await browser.newPage(phoneContext)
  await page.goto(site.url)
  await page.waitForFunction('window.measure')

  const times: Record<'whole' | 'bare', number[]> = { whole: [], bare: [] }
  for (let run = 0; run < TIMES; run++) {
    times.bare.push(await page.evaluate('measure(true)'))
    times.whole.push(await page.evaluate('measure(false)'))
  }
  const [whole, bare] = [median(times.whole), median(times.bare)]
  console.log(
    `form of 200 fields    ${whole.toFixed(1)} ms, its bare controls ${bare.toFixed(1)} ms: ${(whole / bare).toFixed(2)} times (at most 2)`,
  )
  await page.close()
  await site.close()
}
