import type { PDFPageProxy } from 'pdfjs-dist'
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'
import type { TextContent } from 'pdfjs-dist/types/src/display/api'
import { fetchTool } from '../../core/diagnostics/missingTool'
import { passwordError } from './documentGuard'
import { MAX_EXTRACTED_CHARS } from './extractedText'
// What the radicals from U+2E81 on look like, in their order.
import lookalikes from './radicals.txt?raw'

const MAX_PDF_PAGES = 500

// The build for older browsers: phone shells run on whatever web view the device has.
const loadPdfReader = () => import('pdfjs-dist/legacy/build/pdf.mjs')
type PdfReader = Awaited<ReturnType<typeof loadPdfReader>>

/** Character tables that Chinese, Japanese and Korean files name without carrying them. */
const CHARACTER_MAPS = import.meta.glob<string>('../../../../node_modules/pdfjs-dist/cmaps/*.bcmap', {
  query: '?url&no-inline',
  import: 'default',
  eager: true,
})

class CharacterMapSource {
  async fetch({ filename }: { filename: string }): Promise<Uint8Array> {
    const url = Object.entries(CHARACTER_MAPS).find(([path]) => path.endsWith(`/${filename}`))?.[1]
    if (!url) throw new Error(`no data for ${filename}`)
    return new Uint8Array(await (await fetch(url)).arrayBuffer())
  }
}

export async function extractPdfText(bytes: Uint8Array): Promise<string> {
  const reader = await fetchTool(loadPdfReader)
  await ensurePdfWorker(reader)
  const opening = reader.getDocument({
    data: bytes,
    BinaryDataFactory: CharacterMapSource,
    useWorkerFetch: false,
    useSystemFonts: true,
  })
  try {
    const pdf = await opening.promise
    const pages: string[] = []
    let length = 0
    for (let number = 1; number <= Math.min(pdf.numPages, MAX_PDF_PAGES); number++) {
      const text = await pageText(await pdf.getPage(number))
      pages.push(text)
      length += text.length
      if (length > MAX_EXTRACTED_CHARS) break
    }
    return pages.join('\n\n').trim()
  } catch (error) {
    throw error instanceof Error && error.name === 'PasswordException' ? passwordError() : error
  } finally {
    await opening.destroy()
  }
}

/** The page's own `getTextContent` loops over a stream, which Safari before 27 and Chrome before 124 cannot. */
async function pageText(page: PDFPageProxy): Promise<string> {
  const parts: ReadableStreamDefaultReader<TextContent> = page.streamTextContent().getReader()
  // A word may come in several pieces, and the spaces between words are pieces, too.
  let text = ''
  // The piece before, and where it begins.
  let last = ''
  // A point to the left of a number belongs into it once more digits come; in Hebrew it ends the sentence.
  let after = ''
  let before: readonly number[] = []
  for (let part = await parts.read(); !part.done; part = await parts.read()) {
    for (const item of part.value.items) {
      if (!('str' in item)) continue
      const [a, b, , , x, y] = item.transform
      const [beforeX = x, beforeY = y] = before
      // The space from its end to that piece, along the line, which runs up or down on a page that lies on its side.
      const gap = (a * (beforeX - x) + b * (beforeY - y)) / Math.hypot(a, b) - item.width
      const touches = Math.abs(gap) < item.height / 15
      if (touches && /^[\d.,]{1,99}$/.test(item.str + after + last)) {
        // Some programs write a number from its last digit on.
        if (/\d/.test(item.str)) {
          last = item.str + after + last
          after = ''
        } else after += item.str
      } else {
        // Others write the end of a line before its beginning: an amount, then what it is for.
        const isFartherLeft = item.dir === 'ltr' && item.str !== '' && gap > 0.1
        text += last + after + (isFartherLeft ? ' ' : '')
        last = item.str
        after = ''
      }
      if (item.hasEOL) after += '\n'
      before = item.hasEOL ? [] : [x, y]
    }
  }
  return (text + last + after).replace(/[\u2e81-\u2ef3\u2f00-\u2fd5]/g, wholeCharacter)
}

/** Printed by a browser, "长" and "人" are filed under the radicals that look like them. */
const wholeCharacter = (radical: string): string =>
  lookalikes[radical.charCodeAt(0) - 0x2e81] ?? radical.normalize('NFKC')

let workerReady: Promise<void> | null = null

/** Hands the reader its worker as an object address: some servers give module scripts a type that browsers refuse. */
export function ensurePdfWorker({ GlobalWorkerOptions }: PdfReader): Promise<void> {
  workerReady ??= fetchScript(workerUrl).then(address => {
    GlobalWorkerOptions.workerSrc = address
  })
  return workerReady
}

async function fetchScript(url: string): Promise<string> {
  // The development server adds imports that nothing can resolve from an object address.
  if (import.meta.env.DEV) return url
  try {
    const response = await fetch(url)
    if (!response.ok) return url
    return URL.createObjectURL(new Blob([await response.text()], { type: 'text/javascript' }))
  } catch {
    return url
  }
}
