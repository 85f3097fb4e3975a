import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import manifest from './package.json' with { type: 'json' }
import { quickStart, startGroups } from './scripts/quickStart.ts'
import { sampleServer } from './server/plugin.ts'

/** The control kit asks for its icon font with nearly every control; our few glyphs take its place. */
function ownIcons(): Plugin {
  const icons = fileURLToPath(new URL('src/icons.css', import.meta.url))
  return {
    name: 'own-icons',
    enforce: 'pre',
    resolveId: source => (source.endsWith('icon/index.css') ? icons : undefined),
  }
}

export default defineConfig({
  plugins: [ownIcons(), vue(), quickStart(), sampleServer()],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  define: { __APP_VERSION__: JSON.stringify(manifest.version) },
  // all packages are found at the start: one found later would reload the page under the user
  optimizeDeps: { entries: ['index.html', 'src/**/*.{ts,vue}', '!src/**/*.test.ts'] },
  server: { port: 5173, host: true },
  preview: { port: 4173 },
  build: {
    // the oldest browsers that the app starts in; the page itself tells older ones so (`index.html`)
    target: ['safari15.4', 'chrome95'],
    // what the app contains of others asks for its terms to go with it
    license: { fileName: 'licenses.txt' },
    rolldownOptions: { output: { codeSplitting: { groups: startGroups } } },
  },
})
