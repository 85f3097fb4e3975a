/** Builds and serves one of the small pages that measurements compare the app with. */
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { build, preview } from 'vite'

const path = (name: string) => fileURLToPath(new URL(name, import.meta.url))

export async function serve(name: string): Promise<{ url: string; close: () => Promise<void> }> {
  const root = path(name)
  const outDir = path(`../node_modules/.bench-${name}`)
  const settings = { configFile: false, root, logLevel: 'error' } as const
  await build({
    ...settings,
    plugins: [vue()],
    define: { __APP_VERSION__: '""' },
    resolve: { alias: { '@': path('../src') } },
    build: { outDir, emptyOutDir: true, target: 'es2022' },
  })
  const server = await preview({ ...settings, build: { outDir }, preview: { port: 0 } })
  return { url: server.resolvedUrls!.local[0]!, close: () => server.close() }
}
