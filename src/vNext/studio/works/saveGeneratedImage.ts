import type { QichuanApi } from '../../core/api/QichuanApi'
import type { GalleryImage } from '../../core/api/types'
import { imageDeliveryKey } from '../../core/storage/deliveries'
import {
  type LocalImageRecord,
  type LocalSaveResult,
  listLocalImages,
  pendingLocalSaves,
  readLocalImageBlob,
  saveLocalImages,
  toLocalImageRecord,
} from '../../core/storage/imageLibrary'
import { hasObjectDatabase } from '../../core/storage/objectDatabase'
import { keepsPictures } from './keepsPictures'
import { compositeMaskedEdit, type MaskEdit } from './maskedComposite'

/**
 * Brings a generated picture into the works library of this device; that of a masked edit pasted back onto
 * its base. Whoever asks for the same picture meanwhile shares the one save. Rejects when it cannot be fetched.
 */
export async function saveGeneratedImageToLibrary(
  userId: string,
  api: QichuanApi,
  image: GalleryImage,
  edit?: MaskEdit | null,
): Promise<LocalSaveResult> {
  const key = imageDeliveryKey(userId, image.id)
  const running = pendingLocalSaves.get(key)
  if (running) {
    const result = await running
    // A save that knew nothing of the edit has kept the model's picture; this one can finish it.
    const isFinished = !edit || result.pasted !== undefined || result.pasteFailed
    return isFinished ? result : saveGeneratedImageToLibrary(userId, api, image, edit)
  }
  const save = saveImage(userId, api, image, edit ?? null).finally(() => pendingLocalSaves.delete(key))
  pendingLocalSaves.set(key, save)
  return save
}

async function saveImage(
  userId: string,
  api: QichuanApi,
  image: GalleryImage,
  edit: MaskEdit | null,
): Promise<LocalSaveResult> {
  const known = (await listLocalImages(userId)).find(({ id }) => id === image.id)
  if (known && (!edit || known.finalized) && (await readLocalImageBlob(userId, image.id))) {
    return { saved: true, pasteFailed: known.pasteFailed === true }
  }

  const blob = await api.images.content(image.id)
  const plain = toLocalImageRecord(image, blob)
  const store = async (record: LocalImageRecord) => {
    // Without a database the library says so itself.
    const isRefused = hasObjectDatabase() && !(await keepsPictures())
    return !isRefused && saveLocalImages(userId, [record])
  }
  if (!edit) return { saved: await store(plain), pasteFailed: false }

  const { base: baseDataUrl, overlay: overlayDataUrl } = edit
  const composite = await compositeMaskedEdit({ baseDataUrl, overlayDataUrl, editedBlob: blob })
  if (!composite) {
    return { saved: await store(withMeta(plain, { pasteFailed: true })), pasteFailed: true }
  }
  const finished = toLocalImageRecord(image, await blobOfDataUrl(composite.dataUrl))
  const size = `${composite.width}x${composite.height}`
  const saved = await store(withMeta(finished, { size, finalized: true }))
  return { saved, pasted: composite.dataUrl, pasteFailed: false }
}

export const withMeta = (
  { meta, blob }: LocalImageRecord,
  more: Partial<LocalImageRecord['meta']>,
): LocalImageRecord => ({ meta: { ...meta, ...more }, blob })

const blobOfDataUrl = async (dataUrl: string): Promise<Blob> => (await fetch(dataUrl)).blob()
