/** Starts what the browser tests look at: the built app with its sample server, and the shell's small pages. */
import { readdirSync, rmSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { build, mergeConfig, preview, type UserConfig } from 'vite'
import type { TestProject } from 'vitest/node'
import { sampleServer } from '../server/plugin'
import appConfig from '../vite.config'

declare module 'vitest' {
  export interface ProvidedContext {
    /** Milliseconds until a test stops waiting. */
    patience: number
    appUrl: string
    shellUrl: string
  }
}

// of a terminal that closes nobody else tells the process
process.once('SIGHUP', () => process.exit(1))

const path = (name: string) => fileURLToPath(new URL(name, import.meta.url))

const pages = readdirSync(path('shell')).filter(name => name.endsWith('.html'))

const shellConfig: UserConfig = {
  root: path('shell'),
  plugins: [vue(), sampleServer()],
  define: { __APP_VERSION__: '"test"' },
  resolve: { alias: { '@': path('../src') } },
  build: { target: 'es2022', rolldownOptions: { input: pages.map(name => path(`shell/${name}`)) } },
}

/** Built in test mode, so that the framework's own warnings are heard. */
async function serve(name: string, config: UserConfig) {
  const outDir = path(`../node_modules/.${name}-${process.pid}`)
  process.once('exit', () => rmSync(outDir, { recursive: true, force: true }))
  const site = mergeConfig(config, {
    configFile: false,
    logLevel: 'error',
    build: { outDir },
    preview: { port: 0 },
  })
  await build(site)
  const server = await preview(site)
  return { url: server.resolvedUrls!.local[0]!, close: () => server.close() }
}

export default async function setup(project: TestProject) {
  // one after the other: the compiler of components names their scopes by what it has read last, whoever asked
  const shell = await serve('shell', shellConfig)
  const app = process.env.SHELL_ONLY ? undefined : await serve('app', appConfig)
  project.provide('shellUrl', shell.url)
  if (app) project.provide('appUrl', app.url)
  return () => Promise.all([shell.close(), app?.close()])
}
