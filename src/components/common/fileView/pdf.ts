/** Opens PDF documents. */
import {
  getDocument,
  GlobalWorkerOptions,
  VerbosityLevel,
  type PDFDocumentProxy,
} from 'pdfjs-dist/legacy/build/pdf.mjs'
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
    if (!answer.ok) throw new Error(`Not found: ${filename}`)
    return new Uint8Array(await answer.arrayBuffer())
  }
}

export async function openPdf(file: Blob): Promise<PDFDocumentProxy> {
  GlobalWorkerOptions.workerPort ??= new PdfWorker()
  const data = await file.arrayBuffer()
  return getDocument({
    data,
    BinaryDataFactory: PartSource,
    useWorkerFetch: false,
    // nothing in a document may run
    isEvalSupported: false,
    verbosity: VerbosityLevel.ERRORS,
  }).promise
}
