import { unpackArchive } from './archive'
import { wordXmlText } from './officeXml'

export async function extractDocxText(bytes: Uint8Array): Promise<string> {
  const parts = await unpackArchive(bytes, path => path === '_rels/.rels' || /^word\/[^/]+\.xml$/.test(path))
  const decode = (path: string) => new TextDecoder().decode(parts.get(path))
  // Some editors call the main part "document2.xml"; the package's relations say where it is.
  const relation = decode('_rels/.rels').match(/<Relationship\s[^<>]*\/officeDocument"[^<>]*>/)?.[0]
  const target = relation?.match(/Target="\/?([^"]+)"/)?.[1] ?? ''
  const main = parts.has(target) ? target : 'word/document.xml'
  if (!parts.has(main)) throw new Error('no document part')
  return wordXmlText(decode(main))
}
