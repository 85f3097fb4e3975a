/** Opens PDF documents. */
import {
  getDocument,
  GlobalWorkerOptions,
  VerbosityLevel,
  type PDFDocumentProxy,
} from 'pdfjs-dist/legacy/build/pdf.mjs'
import { noteMiss } from '@/shell/renewal'
import PdfWorker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker'

/** Character tables, stand-ins for missing fonts, and decoders of rare pictures, each fetched when it is needed. */
const parts = import.meta.glob<string>(
  '/node_modules/pdfjs-dist/{cmaps/*.bcmap,standard_fonts/*.{pfb,ttf},wasm/*.wasm}',
  { query: '?url&no-inline', import: 'default', eager: true },
)
const partAddresses = new Map(
  Object.entries(parts).map(([path, address]) => [path.slice(path.lastIndexOf('/') + 1), address]),
)

class PartSource {
  async fetch({ filename }: { filename: string }): Promise<Uint8Array> {
    const answer = await fetch(partAddresses.get(filename)!)
    if (!answer.ok) {
      void noteMiss()
      throw new Error(`Not found: ${filename}`)
    }
    return new Uint8Array(await answer.arrayBuffer())
  }
}

/** Rejects with an event where the reader's own file did not come: the next document asks for that again. */
function whenLost(reader: Worker): Promise<never> {
  return new Promise((_, reject) =>
    reader.addEventListener('error', event => {
      GlobalWorkerOptions.workerPort = null
      void noteMiss()
      reject(event)
    }),
  )
}

export async function openPdf(file: Blob): Promise<PDFDocumentProxy> {
  const data = await file.arrayBuffer()
  const reader = (GlobalWorkerOptions.workerPort ??= new PdfWorker())
  const document = getDocument({
    data,
    BinaryDataFactory: PartSource,
    useWorkerFetch: false,
    // nothing in a document may run
    isEvalSupported: false,
    verbosity: VerbosityLevel.ERRORS,
  })
  return Promise.race([document.promise, whenLost(reader)])
}
