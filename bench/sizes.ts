/** What a phone loads before the first screens can be used. */
import { gzipSync } from 'node:zlib'
import type { Browser, Page } from 'playwright-core'
import { phoneContext } from '../e2e/browser.ts'

const kB = (bytes: number) => `${(bytes / 1000).toFixed(1).padStart(6)} kB`

/** Adds up what a page asks for, each file as a server sends it compressed. */
function countLoads(page: Page) {
  const loads: Promise<[name: string, size: number]>[] = []
  page.on('request', request => {
    if (!request.url().startsWith('http')) return
    const { pathname } = new URL(request.url())
    const size = async () => gzipSync((await (await request.response())?.body()) ?? '').length
    // what still loads when the page closes was not needed for the screen
    loads.push(
      size().then(
        bytes => [pathname, bytes],
        () => [pathname, 0],
      ),
    )
  })
  return async () => {
    const files = await Promise.all(loads.slice())
    return { files, total: files.reduce((sum, [, size]) => sum + size, 0) }
  }
}

type Loads = Awaited<ReturnType<ReturnType<typeof countLoads>>>

function print(what: string, { files, total }: Loads, requests: number, size: number) {
  console.log(
    `${what.padEnd(21)} ${files.length} requests (at most ${requests}), ${kB(total).trim()} (at most ${size})`,
  )
  for (const [name, size] of files) console.log(`  ${kB(size)}  ${name}`)
}

export async function measureSizes(browser: Browser, url: string): Promise<void> {
  const context = await browser.newContext(phoneContext)
  const page = await context.newPage()
  const untilLogin = countLoads(page)
  await page.goto(url, { waitUntil: 'commit' })
  await page.locator('input').first().waitFor()
  print('login screen usable', await untilLogin(), 8, 100)

  const reply = await context.request.post(`${url}__test/signIn`, { data: {} })
  const token = (await reply.json()).data
  await page.evaluate(stored => localStorage.setItem('mobile_token', stored), token)
  const signedIn = await context.newPage()
  const untilFigure = countLoads(signedIn)
  await signedIn.goto(url, { waitUntil: 'commit' })
  await signedIn.locator('.sale-count dd').first().waitFor()
  print('first figure', await untilFigure(), 36, 140)
  await context.close()
}
