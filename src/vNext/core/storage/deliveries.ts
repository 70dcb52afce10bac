import { del, get, promisifyRequest, set, type UseStore } from 'idb-keyval'
import { storeOpener } from './objectDatabase'

// What a running image generation still needs when its results arrive after the user left the studio.

const DELIVERY_LIFETIME_MS = 86_400_000

export interface ImageDelivery {
  /** Data URLs of the base image and of the painted mask, for a masked edit. */
  readonly edit: { readonly base: string; readonly overlay: string } | null
  readonly count: number
  /** As it was sent: tells the pictures of generations that run side by side apart. */
  readonly prompt?: string
}

export interface PendingImageDelivery extends ImageDelivery {
  readonly registeredAt: number
}

/** The deliveries of this page life; they work without an object database and do not expire. */
export const pendingImageDeliveries = new Map<string, PendingImageDelivery>()

const openDeliveries = storeOpener('pending')
export const imageDeliveryStore = (): UseStore => openDeliveries('qc.image-delivery.v1')

export const imageDeliveryKey = (userId: string, requestKey: string) => JSON.stringify([userId, requestKey])

export async function registerImageDelivery(
  userId: string,
  requestKey: string,
  wanted: ImageDelivery,
): Promise<void> {
  const key = imageDeliveryKey(userId, requestKey)
  const delivery = { ...wanted, registeredAt: Date.now() }
  pendingImageDeliveries.set(key, delivery)
  await quietly(() => set(key, delivery, imageDeliveryStore()))
}

export async function readImageDelivery(userId: string, requestKey: string): Promise<ImageDelivery | null> {
  const key = imageDeliveryKey(userId, requestKey)
  const held = pendingImageDeliveries.get(key)
  if (held) return withoutTime(held)

  const stored = await quietly(() => get<PendingImageDelivery>(key, imageDeliveryStore()))
  if (!stored) return null
  if (!(Date.now() - stored.registeredAt <= DELIVERY_LIFETIME_MS)) {
    await quietly(() => del(key, imageDeliveryStore()))
    return null
  }
  return withoutTime(stored)
}

const withoutTime = ({ registeredAt: _, ...delivery }: PendingImageDelivery): ImageDelivery => delivery

export async function forgetImageDelivery(userId: string, requestKey: string): Promise<void> {
  const key = imageDeliveryKey(userId, requestKey)
  pendingImageDeliveries.delete(key)
  await quietly(() => del(key, imageDeliveryStore()))
}

/** Removes the deliveries of one user, or of all. Never rejects. */
export async function purgeImageDeliveries(userId?: string | null): Promise<void> {
  const isPurged = (key: IDBValidKey) => !userId || (ownerOf(key) ?? userId) === userId
  for (const key of [...pendingImageDeliveries.keys()]) if (isPurged(key)) pendingImageDeliveries.delete(key)
  await quietly(() =>
    imageDeliveryStore()('readwrite', async store => {
      // Read and removed in one transaction, so that no delivery slips in between.
      for (const key of await promisifyRequest(store.getAllKeys())) if (isPurged(key)) store.delete(key)
      await promisifyRequest(store.transaction)
    }),
  )
}

/** The user in a delivery's key, or undefined when the key cannot be read. */
function ownerOf(key: IDBValidKey): unknown {
  try {
    const [userId]: unknown[] = JSON.parse(String(key))
    return userId
  } catch {
    return undefined
  }
}

/** Without an object database, or when it fails, the mirror in memory has to do. */
async function quietly<T>(use: () => Promise<T>): Promise<T | undefined> {
  try {
    return await use()
  } catch {
    return undefined
  }
}
