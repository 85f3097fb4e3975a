import { createPinia, setActivePinia } from 'pinia'
import { beforeEach } from 'vitest'

// the environment has none: a mistake that the app reports fails the test
globalThis.reportError ??= error => void Promise.reject(error)

beforeEach(() => {
  if (typeof localStorage !== 'undefined') localStorage.clear()
  setActivePinia(createPinia())
})
