/** Whether labels, groups and rules cost less than the controls of a form themselves. */
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import type { Browser } from 'playwright-core'
import { build, preview } from 'vite'
import { phoneContext } from '../e2e/browser.ts'
import { median } from './page.ts'

const TIMES = 15
const path = (name: string) => fileURLToPath(new URL(name, import.meta.url))

export async function measureForm(browser: Browser): Promise<void> {
  const outDir = path('../node_modules/.bench-form')
  const root = path('form')
  await build({
    configFile: false,
    root,
    logLevel: 'error',
    plugins: [vue()],
    define: { __APP_VERSION__: '""' },
    resolve: { alias: { '@': path('../src') } },
    build: { outDir, emptyOutDir: true, target: 'es2022' },
  })
  const server = await preview({
    configFile: false,
    root,
    logLevel: 'error',
    build: { outDir },
    preview: { port: 0 },
  })
  const page = await browser.newPage(phoneContext)
  await page.goto(server.resolvedUrls!.local[0]!)
  await page.waitForFunction('window.measure')

  const times: Record<'whole' | 'bare', number[]> = { whole: [], bare: [] }
  for (let run = 0; run < TIMES; run++) {
    times.bare.push(await page.evaluate('measure(true)'))
    times.whole.push(await page.evaluate('measure(false)'))
  }
  const [whole, bare] = [median(times.whole), median(times.bare)]
  console.log(
    `Form of 200 fields    ${whole.toFixed(1)} ms, its bare controls ${bare.toFixed(1)} ms: ${(whole / bare).toFixed(2)} times (at most 2)`,
  )
  await page.close()
  await server.close()
}
