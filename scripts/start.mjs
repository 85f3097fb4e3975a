/** Runs the app with its sample server and sample data. */
import { parseArgs } from 'node:util'
import { ensurePackages } from './setUp.mjs'

const { port } = parseArgs({ options: { port: { type: 'string' } } }).values
ensurePackages()
const { createServer } = await import('vite')
const canOpen = !process.env.CI && (process.platform !== 'linux' || Boolean(process.env.DISPLAY))
const server = await createServer({ server: { open: canOpen, port: port && Number(port) } })
await server.listen()
server.printUrls()
console.log('  Sign in as 13800000001 with the password Pellarin2026\n')
