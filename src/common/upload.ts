/** Sending the user's files to the server. */
import { appConfig } from '@/config/app'
import { hideLoading, toast, withMask } from '@/shell/feedback'
import type { Asker } from '@/util/asker'
import { fileServices, formatSrc_ } from '@/util/files'
import { orNothing } from '@/util/requests'
import { atMost } from '@/util/timing'
import { fileHeader, readEnvelope, sendFile, type SendOptions } from './fileTransfer'
import { sendAsOwner } from './ownSignIn'
import { toPortalLogin } from './portalLogin'
import { endSignIn } from './session'

export interface UploadOptions {
  /** A chosen file, or the local address of one. */
  filePath: Blob | string
  /** Sent while nobody is signed in. */
  header?: Record<string, string>
  /** Further fields of the form. */
  formData?: object
}

/** Files that go up at the same time: one that waits for a connection would be given up as silent. */
export const MOST_AT_ONCE = 3

interface UploadKind {
  path: string
  done: string
  failed: string
}

const attachment: UploadKind = { path: '/accessory', done: '附件上传成功', failed: '附件上传失败' }
const picture: UploadKind = { path: '', done: '上传成功', failed: '图片上传失败' }
const signature: UploadKind = { ...picture, path: '?isNoCompress=1' }

const uploadAddress = ({ path }: UploadKind, asker: Asker) =>
  appConfig.BASE_API + fileServices[asker].service + path

/** `sendFile` for a user, whom an ended sign-in leads to the login: what was typed waits below it. */
export async function sendFileOf(
  asker: Asker,
  address: string,
  file: Blob,
  options: SendOptions,
): Promise<string> {
  const isRefused = (reply: string) => Number(readEnvelope(reply)?.code) === 401
  const send = (token: string) =>
    sendFile(address, file, { ...options, header: token ? fileHeader(asker) : options.header })
  const { reply, token } = await sendAsOwner(asker, send, isRefused)
  if (!isRefused(reply)) return reply
  if (asker === 'staff') endSignIn(token)
  else toPortalLogin()
  return reply
}

const readFile = async (file: Blob | string): Promise<Blob> =>
  typeof file === 'string' ? (await fetch(file)).blob() : file

async function send(kind: UploadKind, { filePath, formData, header }: UploadOptions, asker: Asker) {
  const address = uploadAddress(kind, asker)
  const file = await readFile(filePath)
  return readEnvelope<string>(await sendFileOf(asker, address, file, { header, formData }))
}

/** Tells how it ended. Answers what the server made of the file; what it rejects with has the words that were told. */
async function upload(kind: UploadKind, options: UploadOptions, asker: Asker): Promise<string> {
  const { code, msg, data = '' } = (await orNothing(send(kind, options, asker))) ?? {}
  const failure = code === 200 ? '' : msg || kind.failed
  toast(failure || kind.done, { icon: failure ? 'none' : 'success' })
  if (failure) throw new Error(failure)
  return data
}

/** Answers the attachment's id. Screens show the progress themselves. */
export const uploadFile = (options: UploadOptions, asker: Asker): Promise<string> =>
  upload(attachment, options, asker)

const inTurn = atMost(MOST_AT_ONCE)

let underWay = 0
/** The words of a failure that the notice of the next picture has replaced: they are told again at the end. */
let failure = ''

/** Answers the address at which the picture is shown; in the portal its stored path. */
export async function uploadImg(options: UploadOptions, asker: Asker): Promise<string> {
  underWay++
  try {
    const path = await withMask('图片上传中', () => inTurn(() => upload(picture, options, asker)))
    return asker === 'member' ? path : formatSrc_(path, '', asker)
  } catch (error) {
    // what the last one says stays there
    failure = underWay > 1 && error instanceof Error ? error.message : ''
    throw error
  } finally {
    if (!--underWay && failure) {
      toast(failure)
      failure = ''
    }
  }
}

/** Keeps a signature as it was drawn; answers its stored path. */
export const uploadSignature = (filePath: Blob, asker: Asker): Promise<string> =>
  upload(signature, { filePath }, asker)

/** Where an upload field sends its files, and how large they may be, in MB. */
export const fileOption = (asker: Asker) => ({
  url: uploadAddress(attachment, asker),
  name: 'file',
  size: 500,
  header: fileHeader(asker),
})

export interface UploadResult {
  type: 'success' | 'fail'
  /** What the server answered. */
  responseText?: string
  file: { name: string; size: number }
}

export interface UploadedFile {
  id: string
  name: string
  size: number
}

/** Tells the user how the upload of a field ended, and hands a stored file on. */
export function fileCallback(
  { type, responseText = '', file: { name, size } }: UploadResult,
  onDone: (id: string, file: UploadedFile) => void,
): void {
  const { code, msg, data: id = '' } = readEnvelope<string>(responseText) ?? {}
  const stored = type === 'success' && code === 200
  if (stored) onDone(id, { id, name, size })
  toast(stored ? '上传成功' : msg || '文件上传失败', { icon: stored ? 'success' : 'none' })
  hideLoading()
}
