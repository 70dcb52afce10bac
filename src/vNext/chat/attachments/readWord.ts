import { unpackArchive } from './archive'
import { wordXmlText } from './officeXml'
import { attribute, elements, paragraphNumbers } from './wordNumbers'

export async function extractDocxText(bytes: Uint8Array): Promise<string> {
  const parts = await unpackArchive(bytes, path => path === '_rels/.rels' || /^word\/[^/]+\.xml$/.test(path))
  const decode = (path: string) => new TextDecoder().decode(parts.get(path))
  // Some editors call the main part "document2.xml"; the package's relations say where it is.
  const relation = decode('_rels/.rels').match(/<Relationship\s[^<>]*\/officeDocument"[^<>]*>/)?.[0]
  const target = relation?.match(/Target="\/?([^"]+)"/)?.[1] ?? ''
  const main = parts.has(target) ? target : 'word/document.xml'
  if (!parts.has(main)) throw new Error('no document part')

  const notes = new Map(
    ['footnote', 'endnote'].flatMap(kind =>
      elements(decode(`word/${kind}s.xml`), kind).map(
        xml => [kind + attribute(xml, 'id'), wordXmlText(xml)] as const,
      ),
    ),
  )
  const marks = new Map<string, string>()
  const text = wordXmlText(decode(main), {
    numberOf: paragraphNumbers(decode('word/numbering.xml'), decode('word/styles.xml')),
    markOf: (kind, id) => {
      if (!notes.get(kind + id)) return ''
      const mark = marks.get(kind + id) ?? `[^${marks.size + 1}]`
      marks.set(kind + id, mark)
      return mark
    },
  })
  return [text, ...Array.from(marks, ([note, mark]) => `${mark}: ${notes.get(note)}`)].join('\n\n')
}
