/** Keeping stored files on the phone. */
import { fetchFile, fileHeader, type FetchOptions } from '@/common/fileTransfer'
import type { StoredFile } from '@/common/preview'
import { appConfig } from '@/config/app'
import { withQuery, type Params } from '@/shell/address'
import { openMask, toast } from '@/shell/feedback'
import { phone, type SavedFile } from '@/shell/phone'
import { wanted } from '@/shell/renewal'
import { isOwnerKnown, ownKey } from '@/store/ownKey'
import type { Asker } from '@/util/asker'
import { fileServices, savedName } from '@/util/files'

export interface DownloadFile extends StoredFile {
  /** The call that makes the file, where it is no attachment. */
  filePath?: string
  /** Parameters of that call. */
  params?: Params
  /** A copy with the company's watermark. */
  toPdf?: boolean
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

const FOLDER = 'downloads'

/** Nothing while nobody can tell who is signed in: it could not be found again. */
const ownFolder = async () => ((await isOwnerKnown()) ? ownKey(FOLDER) : undefined)

/** Those of whoever is signed in, and those from a time when they were everybody's. */
export async function savedFiles(): Promise<SavedFile[]> {
  const own = await ownFolder()
  return phone.savedFiles(own ? [own, FOLDER] : [FOLDER])
}

/** Keeps what has been fetched on the phone, where the downloads screen lists it: customers have no such screen. */
export async function keepFile(
  file: Blob,
  name: string,
  asker: Asker,
  folder?: ReturnType<typeof ownFolder>,
): Promise<void> {
  if (asker === 'member') {
    if (phone.isPackaged) return phone.openDocument(file, name)
    return (await wanted(import('@/shell/files'))).downloadFile(file, name)
  }
  const own = await (folder ?? ownFolder())
  if (!own) return toast('下载失败-02')
  await phone.saveFile(file, name, own)
  toast('下载成功! 在「我的」-「下载管理」查看')
}

export async function downloadfile(file: DownloadFile, asker: Asker): Promise<void> {
  try {
    // somebody else may be here when it has come
    const folder = asker === 'staff' ? ownFolder() : undefined
    const options = { header: fileHeader(asker) }
    const { statusCode, file: content } = await fetchInSight(downloadAddress(file, asker), options)
    if (statusCode !== 200) return toast('下载失败-02')
    await keepFile(content, savedName(file.fileName, file.id), asker, folder)
  } catch {
    toast('更新失败-03')
  }
}
