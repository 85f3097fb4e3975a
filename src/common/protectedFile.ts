/** Pictures and recordings that the server shows only to signed-in users. */
import type { HeldFile } from '@/shell/overlays'
import { protectedAddress } from '@/util/files'
import { fetchFile, fileHeader } from './fileTransfer'

interface Fetched {
  address: Promise<string>
  holders: number
}

const fetched = new Map<string, Fetched>()

async function fetchAddress(source: string): Promise<string> {
  const { statusCode, file } = await fetchFile(source, { header: fileHeader() })
  if (statusCode !== 200) throw new Error(`File refused: ${statusCode}`)
  return URL.createObjectURL(file)
}

function drop(source: string, file: Fetched): void {
  if (fetched.get(source) === file) fetched.delete(source)
  file.address.then(URL.revokeObjectURL, () => undefined)
}

function hold(source: string): Fetched {
  const known = fetched.get(source)
  if (known) return known
  const file = { address: fetchAddress(source), holders: 0 }
  fetched.set(source, file)
  // the next one who asks tries again
  file.address.catch(() => drop(source, file))
  return file
}

/**
 * An address that an image or a player can load, good until it is released. The token goes in the request's
 * header, and to our own file service only; every other address comes back as it is.
 */
export function holdFile(address: string): HeldFile {
  const source = protectedAddress(address)
  if (!source) return { address: Promise.resolve(address), release: () => undefined }
  const file = hold(source)
  file.holders++
  let held = true
  return {
    address: file.address,
    release() {
      if (held && --file.holders === 0) drop(source, file)
      held = false
    },
  }
}
