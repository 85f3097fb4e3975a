/** What a phone loads before the first screens can be used. */
import { gzipSync } from 'node:zlib'
import type { Browser, Page } from 'playwright-core'
import { phoneContext } from '../e2e/browser.ts'

const kB = (bytes: number) => `${(bytes / 1000).toFixed(1).padStart(6)} kB`

/** Adds up the scripts and styles that a page loads, each as a server sends it compressed. */
function countLoads(page: Page) {
  const loads: Promise<[name: string, size: number]>[] = []
  page.on('response', response => {
    if (!['script', 'stylesheet'].includes(response.request().resourceType())) return
    const name = new URL(response.url()).pathname
    // what still loads when the page closes was not needed for the screen
    loads.push(
      response.body().then(
        body => [name, gzipSync(body).length],
        () => [name, 0],
      ),
    )
  })
  return async () => {
    const files = await Promise.all(loads.slice())
    return { files, total: files.reduce((sum, [, size]) => sum + size, 0) }
  }
}

export async function measureSizes(browser: Browser, url: string): Promise<void> {
  const context = await browser.newContext(phoneContext)
  const page = await context.newPage()
  const loaded = countLoads(page)

  await page.goto(url)
  await page.locator('input').first().waitFor()
  const login = await loaded()
  console.log(`login screen usable   ${kB(login.total)}   (at most 120)`)

  const reply = await context.request.post(`${url}__test/signIn`, { data: {} })
  const token = (await reply.json()).data
  await page.evaluate(stored => localStorage.setItem('mobile_token', stored), token)
  const signedIn = await context.newPage()
  const loadedThen = countLoads(signedIn)
  await signedIn.goto(url)
  await signedIn.locator('nav button').first().waitFor()
  const tab = await loadedThen()
  const names = new Set(login.files.map(([name]) => name))
  const more = tab.files.filter(([name]) => !names.has(name)).reduce((sum, [, size]) => sum + size, 0)
  console.log(`first tab usable      ${kB(login.total + more)}   (at most 170, login screen included)`)
  for (const [name, size] of [...login.files, ...tab.files.filter(([name]) => !names.has(name))]) {
    console.log(`  ${kB(size)}  ${name}`)
  }
  await context.close()
}
