import { dataUrlToBlob } from '../engine/blobs'

/** Stands in the stored records for the clip that every demo video plays. */
export const DEMO_CLIP = 'demo:clip'

/** The length of the file, for records that state it. */
export const DEMO_CLIP_BYTES = 40_960

/** Fetched with the first video that is shown. VP9, which browsers without licensed codecs play too. */
async function loadClip(): Promise<string> {
  const { default: clip } = await import('./clip.mp4?inline')
  return clip
}

type Place = readonly [record: object, field: string]

const clipPlaces = (value: unknown): Place[] =>
  typeof value === 'object' && value !== null
    ? Object.entries(value).flatMap(([field, entry]) =>
        entry === DEMO_CLIP ? [[value, field] as const] : clipPlaces(entry),
      )
    : []

/** Puts the clip into copied records that are about to be handed out. */
export async function withClip<T>(records: T): Promise<T> {
  const places = clipPlaces(records)
  if (places.length > 0) {
    const clip = await loadClip()
    for (const [record, field] of places) Reflect.set(record, field, clip)
  }
  return records
}

/** The file behind a stored address. */
export async function mediaFile(url: string): Promise<Blob> {
  return dataUrlToBlob(url === DEMO_CLIP ? await loadClip() : url)
}
