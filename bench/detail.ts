/** What opening a customer costs, and what is left of screens that were closed. */
import type { Browser } from 'playwright-core'
import { launchBrowser } from '../e2e/browser.ts'
import type { Twin } from './bare/main.ts'
import { median, ms, plainPage, signedInPage, type MeasuredPage } from './page.ts'
import { serve } from './site.ts'

const TIMES = 10

async function openCustomer({ page }: MeasuredPage, row: number) {
  await page.locator('.record-card').nth(row).locator('h3').tap()
  await page.locator('[data-route$=customerDetail] [role=tab]').first().waitFor()
  await page.waitForLoadState('networkidle')
}

async function goBack({ page }: MeasuredPage) {
  await page.evaluate(() => history.back())
  await page.locator('[data-route$=customerDetail]').waitFor({ state: 'detached' })
}

/** The elements of the open screen, as data. */
const readScreen = ({ page }: MeasuredPage): Promise<Twin> =>
  page.evaluate(() => {
    const read = (element: Element): Twin => ({
      tag: element.localName,
      attributes: Object.fromEntries([...element.attributes].map(({ name, value }) => [name, value])),
      children: [...element.childNodes].flatMap(child =>
        child instanceof Element ? read(child) : child instanceof Text ? child.data : [],
      ),
    })
    return read(document.querySelector('[data-route$=customerDetail] .screen__scroller')!)
  })

/** The script time of a screen that draws the same elements, and has nothing behind them. */
async function measureBare(browser: Browser, twin: Twin): Promise<number> {
  const site = await serve('bare')
  const { page, metric, context } = await plainPage(browser)
  await page.goto(site.url)
  await page.evaluate(given => Object.assign(window, { twin: given }), twin)
  const times: number[] = []
  for (let run = 0; run <= TIMES; run++) {
    const before = await metric('ScriptDuration')
    await page.locator('#open').tap()
    await page.locator('[data-route=bare] [role=tab]').first().waitFor()
    await page.waitForLoadState('networkidle')
    if (run) times.push((await metric('ScriptDuration')) - before)
    await page.evaluate(() => history.back())
    await page.locator('[data-route=bare]').waitFor({ state: 'detached' })
  }
  await context.close()
  await site.close()
  return median(times)
}

async function openList(measured: MeasuredPage) {
  await measured.open('/crm/pages/crmList/customer?pageType=customer')
  await measured.page.locator('.record-card').first().waitFor()
}

export async function measureDetail(browser: Browser, url: string): Promise<void> {
  const measured = await signedInPage(browser, url)
  await openList(measured)
  const opened: number[] = []
  let requests: string[] = []
  let twin: Twin = ''
  measured.page.on('request', request => {
    if (request.url().includes('/api/')) requests.push(new URL(request.url()).pathname.replace('/api', ''))
  })
  for (let run = 0; run <= TIMES; run++) {
    requests = []
    const before = await measured.metric('ScriptDuration')
    await openCustomer(measured, run % 5)
    // the first run loads and compiles
    if (run) opened.push((await measured.metric('ScriptDuration')) - before)
    if (run === TIMES) twin = await readScreen(measured)
    await goBack(measured)
  }
  const bare = await measureBare(browser, twin)
  const ratio = median(opened) / bare
  console.log(
    `customer opened       ${ms(median(opened))} of script, a bare screen ${ms(bare)}: ${ratio.toFixed(2)} times (at most 3)`,
  )
  console.log(`  ${requests.length} requests: ${requests.sort().join(' ')}`)
  await measured.context.close()
}

const SCREENS = 50

export async function measureMemory(_browser: Browser, url: string): Promise<void> {
  // the engine's own machine code would grow for hours, and is none of the app's
  const browser = await launchBrowser('--js-flags=--no-opt --no-maglev --no-sparkplug')
  const measured = await signedInPage(browser, url)
  await openList(measured)

  async function round() {
    for (let screen = 0; screen < SCREENS; screen++) {
      await openCustomer(measured, screen % 5)
      await goBack(measured)
    }
    await measured.collectGarbage()
    const [heap, nodes, listeners] = await Promise.all(
      ['JSHeapUsedSize', 'Nodes', 'JSEventListeners'].map(measured.metric),
    )
    return { heap: heap!, nodes: nodes!, listeners: listeners! }
  }

  const before = await round()
  const after = await round()
  const growth = (100 * (after.heap - before.heap)) / before.heap
  console.log(
    `${SCREENS} screens closed     heap ${growth.toFixed(2)} % (within 2), elements ${before.nodes} → ${after.nodes}, listeners ${before.listeners} → ${after.listeners}`,
  )
  await browser.close()
}
