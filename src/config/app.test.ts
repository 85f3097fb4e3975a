/*
 * Checks how the app's settings are worked out from the build's environment and from what is
 * stored. Each opening loads the settings module afresh, while the storage carries over from one
 * opening to the next.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { storage } from '@/shell/storage'

/** Opens the app as it was built with these settings. */
async function open(settings: Record<string, string>) {
  // The settings are computed once, as the module loads. Without the reset, later openings would
  // get the first result again, whatever the environment says.
  vi.resetModules()
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(name, value)
  const { appConfig } = await import('./app')
  return appConfig
}

const servers = async (VITE_SERVER: string) => {
  const { BASE_DOMAIN, BASE_DOMAIN_SOCKET } = await open({ VITE_SERVER })
  return [BASE_DOMAIN, BASE_DOMAIN_SOCKET]
}

beforeEach(() => vi.unstubAllEnvs())

it('follows the server when a new build names another one, and else keeps the stored address', async () => {
  storage.set('BASE_DOMAIN', 'https://stored.test')
  expect(await servers('https://old.test')).toEqual(['https://stored.test', 'https://old.test'])
  expect(await servers('https://old.test')).toEqual(['https://stored.test', 'https://old.test'])
  // The build's server differs from the remembered one, so both stored addresses are dropped; the
  // trailing slash is cut off.
  expect(await servers('https://new.test/')).toEqual(['https://new.test', 'https://new.test'])
  expect(await servers('')).toEqual([location.origin, location.origin])
  storage.set('BASE_DOMAIN', 'https://stored.test')
  expect(await servers('')).toEqual(['https://stored.test', location.origin])
})

it('reads the companies with a brand of their own, blanks or not', async () => {
  const { TITLE_BRAND_IDENTITIES } = await open({ VITE_TITLE_BRAND_IDENTITIES: ' abc, qingyu,' })
  expect(TITLE_BRAND_IDENTITIES).toEqual(['abc', 'qingyu'])
})
