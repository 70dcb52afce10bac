import type { RoleCardType } from '../../core/api/types'
import { dataUrlToBlob } from '../engine/blobs'

/** Each is fetched when it is first shown. */
const FILES = import.meta.glob<string>('./pictures/*.jpg', { query: '?inline', import: 'default' })

type Picture =
  | ('astro' | 'book' | 'cat' | 'child' | 'ferry' | 'fox' | 'light' | 'rain' | 'relay' | 'robot')
  | ('coast' | 'galaxy' | 'hills' | 'town')

const PREFIX = 'demo:picture/'

/** Who and what the official cards show. */
const OF_CARDS: ReadonlyMap<string, Picture> = new Map([
  ['rp-demo-01', 'ferry'],
  ['rp-demo-02', 'book'],
  ['rp-demo-03', 'astro'],
  ['rp-demo-12', 'relay'],
])

/** For the characters that users make. */
const FACES = ['fox', 'robot', 'light', 'cat', 'rain', 'child'] as const satisfies readonly Picture[]

const sumOf = (text: string) => Array.from(text).reduce((sum, letter) => sum + letter.charCodeAt(0), 0)

/** The address of a card's own picture. Most scripts have none: they wear the cover of a book. */
export function pictureOfCard(cardId: string, type: RoleCardType): string | null {
  const own = OF_CARDS.get(cardId)
  if (own) return PREFIX + own
  return type === 'script' ? null : `${PREFIX}${FACES[sumOf(cardId) % FACES.length]}`
}

/** The file behind the address of a picture, drawn here or uploaded. */
export async function pictureFile(address: string): Promise<Blob> {
  const load = address.startsWith(PREFIX) && FILES[`./pictures/${address.slice(PREFIX.length)}.jpg`]
  return dataUrlToBlob(load ? await load() : address)
}

const ART_PREFIX = 'demo:art/'

/** Stands in stored records for a picture that is handed out with them: a work, or what a letter shows. */
export const demoArt = (name: Picture): string => ART_PREFIX + name

export const isArt = (entry: unknown): entry is string =>
  typeof entry === 'string' && entry.startsWith(ART_PREFIX)

export async function loadArt(address: string): Promise<string> {
  const load = FILES[`./pictures/${address.slice(ART_PREFIX.length)}.jpg`]
  if (!load) throw new Error(`No picture ${address}`)
  return load()
}
