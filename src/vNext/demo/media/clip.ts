import { dataUrlToBlob } from '../engine/blobs'
import { isPicture, loadPicture } from './pictures'

/** Stands in the stored records for the clip that every demo video plays. */
export const DEMO_CLIP = 'demo:clip'

/** The length of the file, for records that state it. */
export const DEMO_CLIP_BYTES = 44_132

/** Fetched with the first video that is shown. H.264 in its plainest form, which old phones play too. */
async function loadClip(): Promise<string> {
  const { default: clip } = await import('./clip.mp4?inline')
  return clip
}

const isStandIn = (entry: unknown): entry is string => entry === DEMO_CLIP || isPicture(entry)
const load = (address: string) => (address === DEMO_CLIP ? loadClip() : loadPicture(address))

type Place = readonly [record: object, field: string, address: string]

const mediaPlaces = (value: unknown): Place[] =>
  typeof value === 'object' && value !== null
    ? Object.entries(value).flatMap(([field, entry]) =>
        isStandIn(entry) ? [[value, field, entry] as const] : mediaPlaces(entry),
      )
    : []

/** Puts the clip and the pictures into copied records that are about to be handed out. */
export async function withMedia<T>(records: T): Promise<T> {
  for (const [record, field, address] of mediaPlaces(records)) {
    Reflect.set(record, field, await load(address))
  }
  return records
}

/** The file behind a stored address. */
export async function mediaFile(url: string): Promise<Blob> {
  return dataUrlToBlob(isStandIn(url) ? await load(url) : url)
}
