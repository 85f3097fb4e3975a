/** Keys, ciphers and tokens. */
import {
  constants,
  createCipheriv,
  createDecipheriv,
  createHash,
  createHmac,
  generateKeyPair,
  privateDecrypt,
  type KeyObject,
} from 'node:crypto'
import { hostname } from 'node:os'
import { promisify } from 'node:util'

const KEY_BYTES = 256

let keys: Promise<{ publicKey: KeyObject; privateKey: KeyObject }> | undefined

const keyPair = () => (keys ??= promisify(generateKeyPair)('rsa', { modulusLength: KEY_BYTES * 8 }))

export async function publicKeyText(): Promise<string> {
  const { publicKey } = await keyPair()
  return publicKey.export({ type: 'spki', format: 'der' }).toString('base64')
}

/**
 * Reads what the app encrypted with the public key; some of its screens send the same values as plain text.
 * Node refuses to take this padding (PKCS#1 v1.5: 0, 2, filling, 0, text) off itself.
 */
export async function readSecret(value: unknown): Promise<string> {
  const text = typeof value === 'string' ? value : ''
  const bytes = Buffer.from(text, 'base64')
  if (bytes.length !== KEY_BYTES) return text
  const { privateKey: key } = await keyPair()
  const block = privateDecrypt({ key, padding: constants.RSA_NO_PADDING }, bytes)
  const end = block.indexOf(0, 2)
  return block[0] === 0 && block[1] === 2 && end >= 10 ? block.toString('utf8', end + 1) : ''
}

// AES in ECB mode with PKCS#7 padding, in Base64

export function encryptAes(text: string, key: string): string {
  const cipher = createCipheriv('aes-128-ecb', key, null)
  return cipher.update(text, 'utf8', 'base64') + cipher.final('base64')
}

/** Empty when the text was not encrypted with this key. */
export function decryptAes(text: string, key: string): string {
  try {
    const decipher = createDecipheriv('aes-128-ecb', key, null)
    return decipher.update(text, 'base64', 'utf8') + decipher.final('utf8')
  } catch {
    return ''
  }
}

/** Differs from machine to machine, and outlives a restart: so do the sign-ins. */
const signingKey = createHash('sha256').update(`${hostname()} ${process.cwd()}`).digest()

const sign = (text: string) => createHmac('sha256', signingKey).update(text).digest('base64url').slice(0, 22)

let issued = 0

/** A token for a user or, until a company is chosen, for a phone number. */
export function issueToken(holder: string): string {
  const claim = `${holder}.${Date.now().toString(36)}${(issued++).toString(36)}`
  return `${claim}.${sign(claim)}`
}

/** Whom a token was issued for; nobody when it is not one of ours. */
export function holderOf(token: string): string | undefined {
  const [holder, serial, signature] = token.split('.')
  return signature && signature === sign(`${holder}.${serial}`) ? holder : undefined
}
