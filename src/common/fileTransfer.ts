/** Files on their way from the server and to it. */
import type { Asker } from '@/util/asker'
import { parseJson } from '@/util/json'
import { tokenHeader, tokenOf } from '@/util/signIns'
import type { Envelope } from './reply'

export interface TransferOptions {
  header?: Record<string, string>
  /** Bytes so far, and in all: 0 while that is not known. */
  onProgress?: (loaded: number, total: number) => void
  signal?: AbortSignal
}

export interface FetchOptions extends TransferOptions {
  /** The server has begun to answer. */
  onConnected?: () => void
}

/** Signs a transfer for whoever asks for it. */
export const fileHeader = (asker: Asker): Record<string, string> =>
  tokenOf(asker) ? { 'Login-Client': 'App', ...tokenHeader(asker) } : {}

/** A large file may take its time on a bad connection, but not without a sign of life. */
const SILENCE_LIMIT = 60_000

function watchSilence(giveUp: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const end = () => clearTimeout(timer)
  const heard = () => {
    end()
    timer = setTimeout(giveUp, SILENCE_LIMIT)
  }
  heard()
  return { heard, end }
}

export function readEnvelope<T>(text: string): Envelope<T> | null {
  try {
    const body = parseJson(text)
    return typeof body === 'object' ? (body as Envelope<T> | null) : null
  } catch {
    return null
  }
}

/** The server refuses a file with status 200 and a JSON body, which must not pass for the file. */
async function refusalCode(file: Blob): Promise<number | undefined> {
  if (!file.type.includes('json')) return undefined
  const code = readEnvelope(await file.text())?.code
  return code === 200 ? undefined : code
}

/** A lost line is no mistake in the code, though browsers tell of both by a TypeError. */
function lose(cause: unknown): never {
  throw new Error('The line was lost', { cause })
}

async function receiveFile(response: Response, onData: (loaded: number) => void): Promise<Blob> {
  const type = response.headers.get('Content-Type') ?? ''
  const reader = response.body?.getReader()
  const chunks: Uint8Array<ArrayBuffer>[] = []
  let loaded = 0
  const readOn = () => reader?.read().catch(lose)
  for (let part = await readOn(); part?.value; part = await readOn()) {
    chunks.push(part.value)
    loaded += part.value.length
    onData(loaded)
  }
  return new Blob(chunks, { type })
}

export interface FetchedFile {
  statusCode: number
  file: Blob
  /** Where the redirects have led. */
  finalAddress: string
}

/** Resolves with any answer, whatever its status; rejects when none comes. */
export async function fetchFile(
  address: string,
  { header, onConnected, onProgress, signal }: FetchOptions = {},
): Promise<FetchedFile> {
  const stop = new AbortController()
  const silence = watchSilence(() => stop.abort())
  signal?.addEventListener('abort', () => stop.abort())
  try {
    const response = await fetch(address, { headers: header, signal: stop.signal }).catch(lose)
    onConnected?.()
    const total = Number(response.headers.get('Content-Length'))
    const file = await receiveFile(response, loaded => {
      silence.heard()
      onProgress?.(loaded, total)
    })
    return { statusCode: (await refusalCode(file)) ?? response.status, file, finalAddress: response.url }
  } finally {
    silence.end()
  }
}

export interface SendOptions extends TransferOptions {
  /** The form field that holds the file. */
  name?: string
  /** Further fields of the form. */
  formData?: object
}

/** Sends one file in a form. Resolves with the reply's text; rejects when none comes. */
export function sendFile(
  address: string,
  file: Blob,
  { name = 'file', header = {}, formData = {}, onProgress, signal }: SendOptions = {},
): Promise<string> {
  const form = new FormData()
  for (const [field, value] of Object.entries(formData)) form.append(field, String(value))
  form.append(name, file)

  // fetch tells nothing of what has been sent
  const request = new XMLHttpRequest()
  const silence = watchSilence(() => request.abort())
  signal?.addEventListener('abort', () => request.abort())
  return new Promise<string>((resolve, reject) => {
    request.open('POST', address)
    for (const field in header) request.setRequestHeader(field, header[field]!)
    request.upload.onprogress = ({ loaded, total }) => {
      silence.heard()
      onProgress?.(loaded, total)
    }
    request.onload = () => resolve(request.responseText)
    request.onerror = request.onabort = () => reject(new Error('The file did not arrive'))
    request.send(form)
  }).finally(silence.end)
}
