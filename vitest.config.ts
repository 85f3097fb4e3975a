import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'

/** Milliseconds. Nothing takes longer, even where the machine is busy with other things, too. */
const patience = 20_000

const alias = { '@': fileURLToPath(new URL('src', import.meta.url)) }

export default defineConfig({
  test: {
    projects: [
      {
        plugins: [vue()],
        resolve: { alias },
        define: { __APP_VERSION__: '"3.3.8"' },
        test: {
          name: 'unit',
          include: ['{src,server}/**/*.test.ts'],
          environment: 'happy-dom',
          // a process for each file would take most of the time to start; and a thread may refuse to end
          pool: 'vmForks',
          setupFiles: ['src/testSetup.ts'],
          testTimeout: patience,
          restoreMocks: true,
          unstubGlobals: true,
        },
      },
      {
        resolve: { alias },
        test: {
          name: 'browser',
          include: ['e2e/**/*.spec.ts'],
          environment: 'node',
          globalSetup: ['e2e/setup.ts'],
          // a failure names what it waited for, before the test itself runs out of time
          testTimeout: 6 * patience,
          hookTimeout: 6 * patience,
          expect: { poll: { timeout: patience } },
          provide: { patience },
          // each test has a browser to feed
          maxWorkers: 4,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
})
