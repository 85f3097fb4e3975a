/** What a phone loads before the first screens can be used. */
import { gzipSync } from 'node:zlib'
import type { Browser, Page, Request } from 'playwright-core'
import { phoneContext } from '../e2e/browser.ts'

const kB = (bytes: number) => `${(bytes / 1000).toFixed(1).padStart(6)} kB`

type Load = [path: string, size: number]

/** All that a page asks for before an element has come, each file as a server sends it compressed. */
async function loadsUntil(page: Page, url: string, element: string): Promise<Load[]> {
  const requests: Request[] = []
  page.on('request', request => request.url().startsWith('http') && requests.push(request))
  await page.addInitScript(selector => {
    const observer = new MutationObserver(() => {
      if (!document.querySelector(selector)) return
      performance.mark('usable')
      observer.disconnect()
    })
    observer.observe(document, { childList: true, subtree: true })
  }, element)
  await page.goto(url)
  await page.locator(element).first().waitFor()
  const usable = await page.evaluate(
    () => performance.timeOrigin + performance.getEntriesByName('usable')[0]!.startTime,
  )
  return Promise.all(
    requests
      .filter(request => request.timing().startTime < usable)
      .map(async (request): Promise<Load> => {
        const body = await (await request.response())?.body()
        return [new URL(request.url()).pathname, gzipSync(body ?? '').length]
      }),
  )
}

function print(what: string, loads: Load[], mostRequests: number, mostSize: number) {
  const total = loads.reduce((sum, [, size]) => sum + size, 0)
  console.log(
    `${what.padEnd(21)} ${loads.length} requests (at most ${mostRequests}), ${kB(total).trim()} (at most ${mostSize})`,
  )
  for (const [path, size] of loads) console.log(`  ${kB(size)}  ${path}`)
}

export async function measureSizes(browser: Browser, url: string): Promise<void> {
  const context = await browser.newContext(phoneContext)
  const page = await context.newPage()
  print('login screen usable', await loadsUntil(page, url, 'input'), 8, 100)

  const reply = await context.request.post(`${url}__test/signIn`, { data: {} })
  const token = (await reply.json()).data
  await page.evaluate(stored => localStorage.setItem('mobile_token', stored), token)
  print('first figure', await loadsUntil(await context.newPage(), url, '.sale-count dd'), 36, 140)
  await context.close()
}
