/** Looking at stored files, and keeping them on the phone. */
import { appConfig } from '@/config/app'
import { withQuery, type Params } from '@/shell/address'
import { openMask, toast, withMask } from '@/shell/feedback'
import { phone, type ViewerOptions } from '@/shell/phone'
import type { Asker } from '@/util/asker'
import { checkImgType, fileServices, formatSrc_, protectedAddress, savedName } from '@/util/files'
import { fetchFile, fileHeader, type FetchOptions } from './fileTransfer'
import { holdFile } from './protectedFile'

/** An attachment as records list it. */
export interface StoredFile {
  id?: string
  fileName?: string
}

export interface DownloadFile extends StoredFile {
  /** The call that makes the file, where it is no attachment. */
  filePath?: string
  /** Parameters of that call. */
  params?: Params
  /** A copy with the company's watermark. */
  toPdf?: boolean
}

const viewImages = (images: string[], asker: Asker, options?: ViewerOptions) =>
  phone.viewImages(images, { fetch: image => holdFile(image, asker), ...options })

/** Opens the viewer on pictures given by their addresses or stored paths. */
export const previewImage = (index: number, images: string[], asker: Asker): void =>
  viewImages(formatSrc_(images, '', asker), asker, { index, counter: true })

/**
 * Opens the viewer on the pictures of what was tapped, in full size, beginning with the tapped one. A picture
 * tells its address in `data-source`; the one it shows may be a local one.
 */
export function previewImg({ currentTarget, target }: Event, asker: Asker): void {
  const images = [...(currentTarget as Element).querySelectorAll<HTMLElement>('img[data-source]')]
  const index = Math.max(images.indexOf(target as HTMLElement), 0)
  const sources = images.map(image => image.dataset.source!)
  viewImages(formatSrc_(sources, 'HD', asker), asker, { index })
}

/** Shows a document in the phone's own viewer. */
export async function openFile(address: string, name: string, header: Record<string, string>): Promise<void> {
  try {
    const { statusCode, file } = await withMask('加载中', () => fetchFile(address, { header }))
    if (statusCode !== 200) return toast('打开文件失败请重试')
    await phone.openDocument(file, name).catch(() => toast('打开文件失败请重试'))
  } catch {
    toast('加载失败请重试')
  }
}

/** Shows a picture or a document. */
export async function previewFile({ id = '', fileName = '' }: StoredFile, asker: Asker): Promise<void> {
  // older files have an address in place of an id
  const address = protectedAddress(id) ?? formatSrc_(id, 'accessory', asker)
  if (checkImgType(fileName)) return viewImages([address], asker)
  await openFile(address, savedName(fileName, id), fileHeader(asker))
}

function downloadAddress({ id, filePath, params, toPdf }: DownloadFile, asker: Asker): string {
  const { service } = fileServices[asker]
  const path = toPdf ? `${service}/watermarkDownload` : filePath || `${service}/accessoryDownload`
  const given = Object.entries(params ?? {}).filter(([, value]) => value !== '' && value != null)
  const address = withQuery(appConfig.BASE_API + path, Object.fromEntries(given))
  return id && !/[?&]id=/.test(address) ? withQuery(address, { id }) : address
}

/** Tells how far a download is, in place of the mask that stands. */
async function fetchInSight(address: string, options: FetchOptions) {
  let close = openMask('正在下载')
  const say = (text: string) => {
    close()
    close = openMask(text)
  }
  try {
    return await fetchFile(address, {
      ...options,
      onConnected: () => say('已连接到服务器'),
      onProgress: (loaded, total) =>
        say(total ? `正在下载 ${Math.floor((loaded / total) * 100)}%` : '正在下载'),
    })
  } finally {
    close()
  }
}

/** Keeps what has been fetched on the phone, where the downloads screen lists it: customers have no such screen. */
export async function keepFile(file: Blob, name: string, asker: Asker): Promise<void> {
  if (asker === 'member') {
    if (phone.isPackaged) return phone.openDocument(file, name)
    return (await import('@/shell/files')).downloadFile(file, name)
  }
  await phone.saveFile(file, name)
  toast('下载成功! 在「我的」-「下载管理」查看')
}

export async function downloadfile(file: DownloadFile, asker: Asker): Promise<void> {
  try {
    const options = { header: fileHeader(asker) }
    const { statusCode, file: content } = await fetchInSight(downloadAddress(file, asker), options)
    if (statusCode !== 200) return toast('下载失败-02')
    await keepFile(content, savedName(file.fileName, file.id), asker)
  } catch {
    toast('更新失败-03')
  }
}
