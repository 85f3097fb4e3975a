import { build, preview } from 'vite'
import type { Browser } from 'playwright-core'
import { launchBrowser } from '../e2e/browser.ts'
import { fail } from '../scripts/setUp.mjs'
import { measureArchive } from './archive.ts'
import { measureForm } from './form.ts'
import { measureDetail, measureMemory } from './detail.ts'
import { measureList } from './list.ts'
import { measurePaste } from './paste.ts'
import { measureProducts } from './products.ts'
import { measureSizes } from './sizes.ts'

/** Each prints its own figures. */
const measurements: Record<string, (browser: Browser, url: string) => Promise<void>> = {
  size: measureSizes,
  list: measureList,
  archive: measureArchive,
  detail: measureDetail,
  memory: measureMemory,
  form: measureForm,
  paste: measurePaste,
  products: measureProducts,
}

export async function run(wanted: string[]): Promise<void> {
  const known = Object.keys(measurements)
  const unknown = wanted.filter(name => !known.includes(name))
  if (unknown.length) fail(`Nothing measures "${unknown.join(' ')}". There is: ${known.join(', ')}`)
  await build({ logLevel: 'error' })
  const app = await preview({ logLevel: 'error', preview: { port: 0 } })
  const browser = await launchBrowser()
  for (const [name, measure] of Object.entries(measurements)) {
    if (!wanted.length || wanted.includes(name)) await measure(browser, app.resolvedUrls!.local[0]!)
  }
  await browser.close()
  await app.close()
}
