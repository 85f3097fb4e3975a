/** The server's picture puzzle: a picture with a gap, and the piece that fits into it. */
import { wanted } from '@/shell/renewal'
import { storage } from '@/shell/storage'
import { directPost } from './directPost'

interface CaptchaReply<T = unknown> {
  /** "0000" on success, "6201" when there is no picture. */
  repCode?: string
  repMsg?: string
  repData?: T
}

export interface CaptchaPicture {
  /** Base64 of PNG pictures. */
  originalImageBase64: string
  jigsawImageBase64: string
  token: string
  /** Encrypts what is sent about this picture; empty when nothing is. */
  secretKey?: string
}

// these replies have a shape of their own
const ask = async <T>(url: string, data: object) => (await directPost(url, data)) as CaptchaReply<T>

const loadCipher = () => wanted(import('@noble/ciphers/aes.js'))

export async function getCaptcha(captchaType: string): Promise<CaptchaReply<CaptchaPicture>> {
  const data = { captchaType, clientUid: storage.text('slider') }
  // a picture whose solution can't be sent is of no use
  const [reply] = await Promise.all([ask<CaptchaPicture>('/auth/captcha/get', data), loadCipher()])
  return reply
}

/** AES in ECB mode with PKCS#7 padding, as Base64: what the captcha service decrypts. */
async function encrypt(text: string, key = ''): Promise<string> {
  if (!key) return text
  const { ecb } = await loadCipher()
  const bytes = new TextEncoder()
  return btoa(String.fromCharCode(...ecb(bytes.encode(key)).encrypt(bytes.encode(text))))
}

export interface CaptchaOutcome {
  passed: boolean
  message?: string
  /** Goes with the next request, and proves that the check was passed. */
  captchaVerification: string
}

/** Lets the server judge where the piece was put: `x` on a picture 528 wide, `null` when it was not moved. */
export async function checkCaptcha(
  captchaType: string,
  { token, secretKey }: CaptchaPicture,
  x: number | null,
): Promise<CaptchaOutcome> {
  const point = JSON.stringify({ x, y: 5 })
  const [pointJson, captchaVerification] = await Promise.all([
    encrypt(point, secretKey),
    encrypt(`${token}---${point}`, secretKey),
  ])
  const { repCode, repMsg } = await ask('/auth/captcha/check', { captchaType, pointJson, token })
  return { passed: repCode === '0000', message: repMsg, captchaVerification }
}
