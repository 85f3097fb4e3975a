/** Prints what the app costs. `npm run bench -- size` runs the measurements of that name alone. */
import { ensureBrowser, ensurePackages } from './setUp.mjs'

await ensurePackages()
ensureBrowser()
// what is measured is what users get
process.env.NODE_ENV = 'production'
const { runnerImport } = await import('vite')
const { module } = await runnerImport('./bench/main.ts')
await module.run(process.argv.slice(2))
process.exit(0)
