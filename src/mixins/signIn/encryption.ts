import { coreApi } from '@/api/core'
import { toast } from '@/shell/feedback'
import { wanted } from '@/shell/renewal'
import { debounce } from '@/util/timing'

const KEY_TIME = 30_000

let publicKey = ''
const forgetKey = debounce(() => (publicKey = ''), KEY_TIME)

async function getKey(): Promise<string> {
  publicKey ||= await coreApi.getPublicKey().then(
    ({ code, data }) => (code === 200 && data) || '',
    () => '',
  )
  forgetKey()
  return publicKey || fail('网络错误')
}

function fail(text: string): never {
  toast(text)
  throw new Error(text)
}

/** The padding takes so many bytes of what the key can carry. */
const PADDING = 11

async function createEncryptor(): Promise<(text: string) => string> {
  const key = await getKey()
  const { JSEncrypt } = await wanted(import('jsencrypt')).catch(() => fail('网络错误'))
  const encryptor = new JSEncrypt()
  encryptor.setPublicKey(key)
  return text => {
    const secret = encryptor.encrypt(text) || ''
    // a text of several bytes a letter is cut off without a word
    const fits = new TextEncoder().encode(text).length + PADDING <= atob(secret).length
    return fits ? secret : fail('内容过长，无法加密')
  }
}

/**
 * Encrypts what a sign-in sends with the server's public key: one text, or a user name with its password.
 * Rejects, with a toast, when there is no key or the text is too long for it.
 */
export async function encryption(text: string, password?: ''): Promise<string>
export async function encryption(
  username: string,
  password: string,
): Promise<{ username: string; password: string }>
export async function encryption(username: string, password = '') {
  const encrypt = await createEncryptor()
  return password ? { username: encrypt(username), password: encrypt(password) } : encrypt(username)
}
