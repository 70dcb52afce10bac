import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, it, vi } from 'vitest'
import { extractPdfText } from './readPdf'

const ROOT = join(import.meta.dirname, '../../../..')

vi.mock('pdfjs-dist/legacy/build/pdf.worker.min.mjs?url', () => ({
  default: new URL('../../../../node_modules/pdfjs-dist/legacy/build/pdf.worker.min.mjs', import.meta.url)
    .href,
}))
vi.stubGlobal('fetch', async (url: string) => {
  const path = /^.+\.bcmap/.exec(url)?.[0]
  if (!path) throw new TypeError('fetch failed')
  return new Response(await readFile(join(ROOT, path)))
})

/** Two pages in a Chinese font that the file names without carrying it. */
function chinesePdf(...pages: string[]): Uint8Array {
  const font = [
    '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/GBK-EUC-H/DescendantFonts[4 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/FontDescriptor 5 0 R' +
      '/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>>>',
    '<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[0 0 1000 1000]' +
      '/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>',
  ]
  const first = 6
  const kids = pages.map((_, index) => `${first + 2 * index} 0 R`)
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    `<</Type/Pages/Kids[${kids.join(' ')}]/Count ${pages.length}>>`,
    ...font,
    ...pages.flatMap((hex, index) => {
      const drawing = `BT /F 20 Tf 50 500 Td <${hex}> Tj ET`
      return [
        `<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 800]/Resources<</Font<</F 3 0 R>>>>` +
          `/Contents ${first + 2 * index + 1} 0 R>>`,
        `<</Length ${drawing.length}>>stream\n${drawing}\nendstream`,
      ]
    }),
  ]
  // Without a table of contents: the reader finds the objects by itself.
  const body = objects.map((object, index) => `${index + 1} 0 obj\n${object}\nendobj\n`).join('')
  return new TextEncoder().encode(`%PDF-1.4\n${body}trailer<</Root 1 0 R>>\n%%EOF`)
}

it('reads Chinese pages, also where streams cannot be looped over', { timeout: 30_000 }, async () => {
  // As in Safari before 27.
  Reflect.deleteProperty(ReadableStream.prototype, Symbol.asyncIterator)
  // 栖川 and 中文 in GBK.
  expect(await extractPdfText(chinesePdf('c6dcb4a8', 'd6d0cec4'))).toBe('栖川\n\n中文')
})

it('puts no space into words that come in pieces, and keeps the lines', async () => {
  const pieces = 'c6dc> Tj /F 26 Tf <b4a8> Tj 0 -40 Td <d6d0cec4'
  expect(await extractPdfText(chinesePdf(pieces))).toBe('栖川\n中文')
  const endFirst = '> Tj 200 0 Td <a3b8> Tj -150 0 Td <a3b1a3b2'
  expect(await extractPdfText(chinesePdf(endFirst))).toBe('８ １２')
  // The same on a page that lies on its side.
  const upright = '> Tj 0 1 -1 0 300 400 Tm <a3b8> Tj 0 1 -1 0 300 100 Tm <a3b1a3b2'
  expect(await extractPdfText(chinesePdf(upright))).toBe('８ １２')
  const backwards = '31> Tj -20 0 Td <39> Tj -20 0 Td <2c> Tj -20 0 Td <33'
  expect(await extractPdfText(chinesePdf(backwards))).toBe('3,91')
  // In Hebrew, a sentence ends to the left of its last number.
  expect(await extractPdfText(chinesePdf('31> Tj -20 0 Td <2e'))).toBe('1.')
  // Along a curve, as on a seal.
  const curved = '> Tj 1 0.03 -0.03 1 300 700 Tm <c6dc> Tj 1 -0.03 0.03 1 320 681 Tm <b4a8'
  expect(await extractPdfText(chinesePdf(curved))).toBe('栖川')
})

it('tells that a file has a password', async () => {
  const mark = 'ab'.repeat(32)
  const lock = `/ID[<00><00>]/Encrypt<</Filter/Standard/V 1/R 2/P -4/O<${mark}>/U<${mark}>>>`
  const plain = new TextDecoder().decode(chinesePdf('c6dc'))
  const locked = new TextEncoder().encode(plain.replace('trailer<<', `trailer<<${lock}`))
  await expect(extractPdfText(locked)).rejects.toThrow('设有密码')
})
