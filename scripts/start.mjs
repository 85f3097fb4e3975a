/** Runs the app with its sample server and sample data. */
import { readOptions } from './options.mjs'
import { ensurePackages, fail } from './setUp.mjs'

const options = readOptions(
  'npm start -- --port 8080 --host 127.0.0.1',
  new Map([
    ['--port', /^\d+$/],
    ['--host', /^/],
  ]),
)
await ensurePackages()
const { createServer } = await import('vite')
const canOpen = !process.env.CI && (process.platform !== 'linux' || Boolean(process.env.DISPLAY))
// reading the settings takes a while on a fresh machine: the bundler would tell at length, and takes no setting there
const { warn } = console
console.warn = (...said) => String(said[0]).includes('[PLUGIN_TIMINGS]') || warn(...said)
const server = await createServer({
  server: { open: canOpen, port: options.port && Number(options.port), host: options.host || undefined },
})
await server.listen().catch(error => fail(error.message))
server.printUrls()
console.log('  Sign in as 13800000001 with the password Pellarin2026\n')
