/** Starts what the browser tests look at: the built app with its sample server, and the shell's small app. */
import { rmSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { build, createServer, preview } from 'vite'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  export interface ProvidedContext {
    /** Milliseconds until a test stops waiting. */
    patience: number
    appUrl: string
    shellUrl: string
  }
}

const path = (name: string) => fileURLToPath(new URL(name, import.meta.url))

export default async function setup(project: TestProject) {
  const shell = await createServer({
    configFile: false,
    root: path('shell'),
    cacheDir: path('../node_modules/.vite-shell'),
    logLevel: 'error',
    plugins: [vue()],
    define: { __APP_VERSION__: '"test"' },
    resolve: { alias: { '@': path('../src') } },
    server: { port: 0, hmr: false, watch: null, fs: { allow: [path('..')] } },
  })
  await shell.listen()
  project.provide('shellUrl', shell.resolvedUrls!.local[0]!)

  if (process.env.SHELL_ONLY) return () => shell.close()
  // built in test mode, so that the framework's own warnings are heard
  const outDir = path(`../node_modules/.app-${process.pid}`)
  await build({ logLevel: 'error', build: { outDir } })
  const app = await preview({ logLevel: 'error', build: { outDir }, preview: { port: 0 } })
  project.provide('appUrl', app.resolvedUrls!.local[0]!)

  return async () => {
    await Promise.all([shell.close(), app.close()])
    rmSync(outDir, { recursive: true, force: true })
  }
}
