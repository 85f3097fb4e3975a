import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, vi } from 'vitest'

// the environment has none: a mistake that the app reports fails the test
globalThis.reportError ??= error => void Promise.reject(error)

// a line that finds no server tries again for ever, and would keep the tests from ending
vi.mock('socket.io-client', () => {
  const line = { on: () => line, off: () => line, close: () => line }
  return { io: () => line }
})

beforeEach(() => {
  if (typeof localStorage !== 'undefined') localStorage.clear()
  setActivePinia(createPinia())
})
