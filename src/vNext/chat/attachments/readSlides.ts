import { unpackArchive } from './archive'
import { DocumentGuardError } from './documentGuard'
import { MAX_EXTRACTED_CHARS } from './extractedText'
import { slideXmlText } from './officeXml'

const MAX_SLIDES = 500
const SLIDE_PATH = /^ppt\/slides\/slide(\d+)\.xml$/

/** The words of a diagram stand in a file of their own, which the slide's relations name. */
const DIAGRAM_PATH = /diagrams\/data\d+\.xml/g

const slideNumber = (path: string): number => Number(SLIDE_PATH.exec(path)?.[1])

export async function extractSlidesText(bytes: Uint8Array): Promise<string> {
  const parts = await unpackArchive(bytes, path => /^ppt\/(slides\/|diagrams\/data)/.test(path))
  const textOf = (path: string) => new TextDecoder().decode(parts.get(path))
  const slides = Array.from(parts.keys())
    .filter(path => SLIDE_PATH.test(path))
    .sort((a, b) => slideNumber(a) - slideNumber(b))
  if (slides.length > MAX_SLIDES) throw new DocumentGuardError()

  // Once for each part, however many slides name it.
  const words = new Map<string, string>()
  const wordsOf = (path: string): string => {
    const text = words.get(path) ?? slideXmlText(textOf(path))
    words.set(path, text)
    return text
  }

  const texts: string[] = []
  let length = 0
  for (const [index, slide] of slides.entries()) {
    const relations = textOf(`${slide.replace('slides/', 'slides/_rels/')}.rels`)
    const diagrams = Array.from(new Set(relations.match(DIAGRAM_PATH)), path => `ppt/${path}`)
    const text = [slide, ...diagrams].map(wordsOf).filter(Boolean).join('\n')
    if (!text) continue
    texts.push(`【第 ${index + 1} 页】\n${text}`)
    length += text.length
    if (length > MAX_EXTRACTED_CHARS) break
  }
  return texts.join('\n\n')
}
