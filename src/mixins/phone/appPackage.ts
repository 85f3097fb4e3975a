/** New packages of the app, on their way from the server into the phone. */
import { fetchFile, type FetchOptions } from '@/common/fileTransfer'
import { toast } from '@/shell/feedback'
import { phone } from '@/shell/phone'
import { isOwnServer } from '@/util/files'

/** Answers the package's path. Only our own server may hand one out, wherever the address has led. */
export async function download(address: string, options?: FetchOptions): Promise<string> {
  const { statusCode, file, finalAddress } = await fetchFile(address, options)
  if (statusCode !== 200 || !isOwnServer(finalAddress)) throw new Error(`Package refused: ${statusCode}`)
  return phone.savePackage(file)
}

const FAILURE_TIME = 5000

/** Installs a package, and starts the app anew with it. */
export async function install(path: string): Promise<void> {
  try {
    await phone.installPackage(path)
  } catch (error) {
    toast(`更新失败: ${JSON.stringify({ message: String(error) })}`, { duration: FAILURE_TIME })
    return
  }
  phone.restart()
}

/** Leaves a package to the system, which fetches and installs it by its address. */
export function openPackage(address: string): void {
  if (isOwnServer(address)) phone.openAddress(address)
}
