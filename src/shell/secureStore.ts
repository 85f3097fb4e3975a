/**
 * Keeps secrets on this device, encrypted with a key that can be used here but never read. A browser without
 * that service (outside secure pages, in some private windows) keeps nothing.
 */
import { answerOf, openStore } from './database'

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

const inSecrets = openStore('secrets')
const KEY = 'key'

const read = <T>(name: string) => inSecrets('readonly', store => answerOf<T | undefined>(store.get(name)))
const write = (name: string, value: unknown) =>
  inSecrets('readwrite', store => answerOf(store.put(value, name)))

async function ownKey(): Promise<CryptoKey> {
  const kept = await read<CryptoKey>(KEY)
  if (kept) return kept
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  await write(KEY, key)
  return key
}

async function seal(text: string): Promise<Sealed> {
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const bytes = new TextEncoder().encode(text)
  return { iv, data: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await ownKey(), bytes) }
}

async function unseal({ iv, data }: Sealed): Promise<string> {
  return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, await ownKey(), data))
}

const entry = (name: string) => `secret-${name}`

export const secureStore = {
  /** An empty text when nothing is kept. */
  async get(name: string): Promise<string> {
    try {
      const sealed = await read<Sealed>(entry(name))
      return sealed ? await unseal(sealed) : ''
    } catch {
      return ''
    }
  },

  async set(name: string, text: string): Promise<void> {
    try {
      await write(entry(name), await seal(text))
    } catch {
      // what can't be kept safely is not kept
    }
  },

  async remove(name: string): Promise<void> {
    try {
      await inSecrets('readwrite', store => answerOf(store.delete(entry(name))))
    } catch {
      // nothing was kept
    }
  },
}
