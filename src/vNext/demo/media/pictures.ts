import type { RoleCardType } from '../../core/api/types'

/** Each is fetched when it is first shown. */
const FILES = import.meta.glob<string>('./pictures/*.jpg', { query: '?inline', import: 'default' })

export type Picture =
  | ('astro' | 'book' | 'cat' | 'child' | 'coast' | 'ferry' | 'fox')
  | ('galaxy' | 'hills' | 'light' | 'rain' | 'relay' | 'robot' | 'town')

const PREFIX = 'demo:picture/'

/** Stands in the stored records for a picture: a work, what a letter shows, or the face of a card. */
export const demoPicture = (name: Picture): string => PREFIX + name

export const isPicture = (entry: unknown): entry is string =>
  typeof entry === 'string' && entry.startsWith(PREFIX)

export async function loadPicture(address: string): Promise<string> {
  const load = FILES[`./pictures/${address.slice(PREFIX.length)}.jpg`]
  if (!load) throw new Error(`No picture ${address}`)
  return load()
}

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
  if (own) return demoPicture(own)
  return type === 'script' ? null : demoPicture(FACES[sumOf(cardId) % FACES.length] ?? 'fox')
}
