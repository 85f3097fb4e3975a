/** Addresses of the files on the company's server, and what their names and sizes tell. */
import { appConfig } from '@/config/app'
import { readUrl, unescapeValue, withQuery } from '@/shell/address'
import type { Asker } from './asker'
import { readRichText } from './richText'

/** The paths to which each sends files, and under which each is shown them. */
export const fileServices: Record<Asker, { service: string; preview: string }> = {
  staff: { service: '/system/files', preview: appConfig.filePreview },
  member: { service: '/system/member/files', preview: appConfig.filePreviewMember },
}

/** Compared as an origin: `https://host.evil.test` and `https://host@evil.test` begin with `https://host` too. */
export const isOwnServer = (address: string): boolean =>
  readUrl(address)?.origin === new URL(appConfig.BASE_DOMAIN).origin

const FILE_SERVICE = /^\/system\/(?:member\/)?files\//

/**
 * The address of a file that the server keeps for signed-in users, without any token in it; `null` for every
 * other address. The rest of the server must not count: an image in a customer's text could name a call that
 * signs the reader out.
 */
export function protectedAddress(address: string): string | null {
  const url = readUrl(address)
  const api = new URL(appConfig.BASE_API)
  if (url?.origin !== api.origin || !url.pathname.startsWith(api.pathname)) return null
  if (!FILE_SERVICE.test(url.pathname.slice(api.pathname.length))) return null
  for (const name of ['Authorization', 'MemberAuthorization']) {
    if (url.searchParams.has(name)) url.searchParams.delete(name)
  }
  return url.href
}

/**
 * How a file is asked for: an attachment by its id (`accessory`, `audio`; `fileImg` when it may be an address
 * already), or a picture by its stored path, small or in full size.
 */
export type FileKind = 'accessory' | 'audio' | 'fileImg' | 'thumbnail' | 'HD'

const ABSOLUTE = /https?:\/\/[\w.]/
const HOST_ONLY = /^https?:\/\/[^/]*$/

const previewOf = (asker: Asker): string => appConfig.BASE_API + fileServices[asker].preview

/** Ids stand in records that customers fill in: none may lead out of the folder. Short ones are numbers. */
function attachment(id: string | number, asker: Asker): string {
  const parts = String(id)
    .split('/')
    .filter(part => !/^\.\.?$/.test(part))
  return `${previewOf(asker)}/accessory/${parts.map(encodeURIComponent).join('/')}`
}

const picture = (path: string, asker: Asker): string =>
  ABSOLUTE.test(path) ? path : withQuery(`${previewOf(asker)}/img`, { path: path.replace(/^\//, '') })

const thumbnail = (path: string): string =>
  HOST_ONLY.test(path) ? path : path.replace(/\.(?=[^./]*$)/, '_thumbnail.')

const builders: Record<FileKind, (path: string, asker: Asker) => string> = {
  accessory: attachment,
  audio: attachment,
  fileImg: (path, asker) => (ABSOLUTE.test(path) ? path : attachment(path.replace(/^\//, ''), asker)),
  thumbnail: (path, asker) => picture(thumbnail(path), asker),
  HD: (path, asker) => picture(path, asker).replace('_thumbnail', ''),
}

/** The address at which a stored file is shown to whoever asks for it; of a list of files their addresses. */
export function formatSrc_(path: string[], kind: FileKind | '' | undefined, asker: Asker): string[]
export function formatSrc_(
  path: string | null | undefined,
  kind: FileKind | '' | undefined,
  asker: Asker,
): string
export function formatSrc_(
  path: string | string[] | null | undefined,
  kind: FileKind | '' | undefined,
  asker: Asker,
): string | string[] {
  if (Array.isArray(path)) return path.map(item => formatSrc_(item, kind, asker))
  return path ? (kind ? builders[kind] : picture)(path, asker) : ''
}

/** What tells a stored file apart: older pictures have an address in place of an id. */
export const fileId = ({ id, url = '' }: { id?: string; url?: string }): string => id || url

export const staticPath = (path = ''): string =>
  !path || path.startsWith('http') ? path : appConfig.STATIC_URL + path

export const imageTypes = ['jpg', 'jpeg', 'png', 'gif', 'bmp', 'tiff', 'tif', 'jfif']

const IMAGE_NAME = new RegExp(`\\.(?:${imageTypes.join('|')})$`, 'i')

export const checkImgType = (name = ''): boolean => IMAGE_NAME.test(name)

export const checkWord = (name = ''): boolean => /\.docx?$/.test(name)

const KB = 1024
const MB = KB * KB
const GB = MB * KB

/** An empty text when the size is not known. */
export function getFileSize(size?: number | string | null): string {
  const bytes = size === null || size === '' ? NaN : Number(size)
  if (Number.isNaN(bytes)) return ''
  if (bytes < MB) return `${(bytes / KB).toFixed(2)}KB`
  if (bytes === MB) return '1MB'
  if (bytes < GB) return `${(bytes / MB).toFixed(2)}MB`
  if (bytes === GB) return '1GB'
  return bytes < GB * KB ? `${(bytes / GB).toFixed(2)}GB` : '文件超过1TB'
}

/** The size as it stands behind a name; nothing when it is not known. */
export function sizeNote(size?: number | string | null): string {
  const text = getFileSize(size)
  return text && `(${text})`
}

/** A name to save under, made from one that somebody else has chosen: no folders, nothing a disk refuses. */
export function savedName(name = '', id = ''): string {
  const clean = name.replace(/^.*[\\/]/s, '').replace(/[:*?"<>|\u0000-\u001f\u007f]/g, '')
  return /^[.\s]*$/.test(clean) ? id : clean.trim()
}

/** The address in each picture or recording of a rich text. */
const SOURCE = /(<(?:img|source)\s(?:[^>]*?\s)?src=)(["'])(.*?)\2/gis

const escapeAmpersand = (text: string) => text.replaceAll('&', '&amp;')

/** Stored paths become addresses, to be shown in an editor. */
export const updateImgSrc = (html: string, asker: Asker): string =>
  html.replace(SOURCE, (all, start: string, quote: string, source: string) => {
    const path = source.replaceAll('&amp;', '&')
    const address = formatSrc_(path, '', asker)
    return address === path ? all : start + quote + escapeAmpersand(address) + quote
  })

const picturePrefixes = Object.values(fileServices).map(
  ({ preview }) => `${appConfig.BASE_API}${preview}/img?path=`,
)

/** Undoes `updateImgSrc`: pictures refer to stored paths again. An address that was typed stays. */
export const removeImgDomain = (html = ''): string =>
  html.replace(SOURCE, (all, start: string, quote: string, source: string) => {
    const prefix = picturePrefixes.find(each => source.startsWith(each))
    return prefix ? start + quote + escapeAmpersand(unescapeValue(source.slice(prefix.length))) + quote : all
  })

/** Stored rich text as markup, with its pictures found. Only `RichText` may draw it. */
export const escapeHTML = (html: unknown, asker: Asker): string => updateImgSrc(readRichText(html), asker)
