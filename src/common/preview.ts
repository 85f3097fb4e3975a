/** Looking at stored files. */
import { toast, withMask } from '@/shell/feedback'
import { phone, type ViewerOptions } from '@/shell/phone'
import type { Asker } from '@/util/asker'
import { checkImgType, formatSrc_, protectedAddress, savedName } from '@/util/files'
import { fetchFile, fileHeader } from './fileTransfer'
import { holdFile } from './protectedFile'

/** An attachment as records list it. */
export interface StoredFile {
  id?: string
  fileName?: string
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
