import { unpackArchive } from './archive'
import { DocumentGuardError } from './documentGuard'
import { MAX_EXTRACTED_CHARS } from './extractedText'
import { slideXmlText } from './officeXml'

const MAX_SLIDES = 500
const SLIDE_PATH = /^ppt\/slides\/slide(\d+)\.xml$/

const slideNumber = (path: string): number => Number(SLIDE_PATH.exec(path)?.[1])

export async function extractSlidesText(bytes: Uint8Array): Promise<string> {
  const parts = await unpackArchive(bytes, path => SLIDE_PATH.test(path))
  const slides = [...parts].sort(([a], [b]) => slideNumber(a) - slideNumber(b))
  if (slides.length > MAX_SLIDES) throw new DocumentGuardError()

  const texts: string[] = []
  let length = 0
  for (const [index, [, xml]] of slides.entries()) {
    const text = slideXmlText(new TextDecoder().decode(xml))
    if (!text) continue
    texts.push(`【第 ${index + 1} 页】\n${text}`)
    length += text.length
    if (length > MAX_EXTRACTED_CHARS) break
  }
  return texts.join('\n\n')
}
