/** Makes the app for a web server or a packaged shell. */
import { readOptions } from './options.mjs'
import { ensurePackages } from './setUp.mjs'

const { base, mode, outDir } = readOptions(
  'npm run build -- --base /mobile/',
  new Map([
    ['--base', /./],
    ['--mode', /./],
    ['--outDir', /./],
  ]),
)
await ensurePackages()
const { build } = await import('vite')
await build({ base, mode, build: { outDir } })
