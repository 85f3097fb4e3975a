/** Pictures and recordings that the server shows only to signed-in users. */
import type { HeldFile } from '@/shell/overlays'
import type { Asker } from '@/util/asker'
import { protectedAddress } from '@/util/files'
import { fetchFile, fileHeader } from './fileTransfer'

interface Fetched {
  address: Promise<string>
  holders: number
}

/** By address: staff and members have file services of their own. */
const fetched = new Map<string, Fetched>()

async function fetchAddress(source: string, asker: Asker): Promise<string> {
  const { statusCode, file } = await fetchFile(source, { header: fileHeader(asker) })
  if (statusCode !== 200) throw new Error(`File refused: ${statusCode}`)
  return URL.createObjectURL(file)
}

function drop(source: string, file: Fetched): void {
  if (fetched.get(source) === file) fetched.delete(source)
  file.address.then(URL.revokeObjectURL, () => undefined)
}

function hold(source: string, asker: Asker): Fetched {
  const known = fetched.get(source)
  if (known) return known
  const file = { address: fetchAddress(source, asker), holders: 0 }
  fetched.set(source, file)
  // the next one who asks tries again
  file.address.catch(() => drop(source, file))
  return file
}

/**
 * An address that an image or a player can load, good until it is released. The token goes in the request's
 * header, and to our own file service only; every other address comes back as it is.
 */
export function holdFile(address: string, asker: Asker): HeldFile {
  const source = protectedAddress(address)
  if (!source) return { address: Promise.resolve(address), release: () => undefined }
  const file = hold(source, asker)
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
