import { delMany, get, promisifyRequest, type UseStore } from 'idb-keyval'
import type { GalleryImage } from '../api/types'
import { stripMaskEditPrefix } from './maskEdit'
import { hasObjectDatabase, putAll, storeOpener } from './objectDatabase'

export * from './maskEdit'

// The backend keeps a generated image for a limited time; the user's works stay here, one library per user.

export interface LocalImageMeta {
  readonly id: string
  readonly prompt: string
  readonly modelId: string
  /** Width, "x" and height in pixels. */
  readonly size: string
  readonly mime: string
  readonly createdAt: string
  /** The bytes are the finished composite of a masked edit. */
  readonly finalized?: boolean
  /** Compositing a masked edit failed: the bytes are the backend's image. */
  readonly pasteFailed?: boolean
  /** The image that this one replaced when its finished form got an id of its own. */
  readonly sourceImageId?: string
}

export interface LocalImageRecord {
  readonly meta: LocalImageMeta
  readonly blob: Blob
}

export interface LocalSaveResult {
  readonly saved: boolean
  readonly pasteFailed: boolean
  /** The finished composite of a masked edit, as a data URL. */
  readonly pasted?: string
}

/** Running saves by `imageDeliveryKey(user, image)`: an image is saved by one run at a time. */
export const pendingLocalSaves = new Map<string, Promise<LocalSaveResult>>()

const openLibrary = storeOpener('images')
const metaKey = (imageId: string) => `meta.${imageId}`
const blobKey = (imageId: string) => `blob.${imageId}`

export const imageLibraryStore = (userId: string): UseStore => openLibrary(`qc.vnext.imagelib.v1.${userId}`)

/** Stores all or none; false where the device has no room or no library. */
export async function saveLocalImages(
  userId: string,
  records: readonly LocalImageRecord[],
): Promise<boolean> {
  if (!hasObjectDatabase()) return false
  if (records.length === 0) return true
  const entries = records.flatMap(({ meta, blob }): [string, unknown][] => [
    [metaKey(meta.id), meta],
    [blobKey(meta.id), blob],
  ])
  return settle(async () => {
    await putAll(imageLibraryStore(userId), entries)
    return true
  }, false)
}

/** Newest first. */
export function listLocalImages(userId: string): Promise<LocalImageMeta[]> {
  return settle(async () => {
    const stored = await imageLibraryStore(userId)('readonly', store =>
      // Only the descriptions: "/" is the character after ".".
      promisifyRequest<unknown[]>(store.getAll(IDBKeyRange.bound('meta.', 'meta/', false, true))),
    )
    return stored.filter(isLocalImageMeta).sort(newestFirst)
  }, [])
}

export function readLocalImageBlob(userId: string, imageId: string): Promise<Blob | null> {
  return settle(async () => {
    const stored: unknown = await get(blobKey(imageId), imageLibraryStore(userId))
    return stored instanceof Blob ? stored : null
  }, null)
}

export function deleteLocalImage(userId: string, imageId: string): Promise<boolean> {
  return settle(async () => {
    await delMany([metaKey(imageId), blobKey(imageId)], imageLibraryStore(userId))
    return true
  }, false)
}

export function toLocalImageRecord(image: GalleryImage, blob: Blob): LocalImageRecord {
  return {
    meta: {
      id: image.id,
      prompt: stripMaskEditPrefix(image.prompt),
      modelId: image.modelId,
      size: image.size,
      mime: blob.type || 'image/png',
      createdAt: image.createdAt,
    },
    blob,
  }
}

async function settle<T>(use: () => Promise<T>, fallback: T): Promise<T> {
  if (!hasObjectDatabase()) return fallback
  try {
    return await use()
  } catch {
    // A full or blocked database reads as an empty one; callers say so where it matters.
    return fallback
  }
}

function isLocalImageMeta(value: unknown): value is LocalImageMeta {
  if (typeof value !== 'object' || value === null) return false
  const { id, createdAt } = value as Partial<LocalImageMeta>
  return typeof id === 'string' && typeof createdAt === 'string'
}

const descending = (a: string, b: string) => (a === b ? 0 : a < b ? 1 : -1)
const newestFirst = (a: LocalImageMeta, b: LocalImageMeta) =>
  descending(a.createdAt, b.createdAt) || descending(a.id, b.id)
