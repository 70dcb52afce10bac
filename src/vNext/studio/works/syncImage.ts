import type { QichuanApi } from '../../core/api/QichuanApi'
import type { GalleryImage } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import {
  deleteLocalImage,
  listLocalImages,
  readBlobAsDataUrl,
  readLocalImageBlob,
  saveLocalImages,
  toLocalImageRecord,
} from '../../core/storage/imageLibrary'
import { answerOf } from '../../shell/kit/data/lostAnswer'
import { withMeta } from './saveGeneratedImage'

/**
 * Moves a picture into the relay box. A masked edit was finished on this device: then its finished form is
 * uploaded, and the local record follows it to its new id.
 */
export async function syncImage(api: QichuanApi, userId: string, id: string): Promise<GalleryImage> {
  const blob = await readFinishedPicture(userId, id)
  // What lies further back in the list stays in doubt.
  const findSynced = async () => {
    const { items } = await api.images.list()
    return items.find(image => (blob ? image.sourceImageId : image.syncedAt && image.id) === id)
  }
  if (!blob) return answerOf(api.images.sync(id), findSynced)
  const upload = async () => api.images.sync(id, { finalImageDataUrl: await readBlobAsDataUrl(blob) })
  // Each upload makes a picture of its own: one that is there already was made by an attempt whose answer was lost.
  const known = await findSynced().catch(() => undefined)
  const synced = known ?? (await answerOf(upload(), findSynced))
  if (synced.id !== id) {
    const record = toLocalImageRecord(synced, blob)
    // Without room for the new record the old one stays: it may be the only finished copy.
    const isStored = await saveLocalImages(userId, [withMeta(record, { finalized: true, sourceImageId: id })])
    if (isStored) await deleteLocalImage(userId, id)
  }
  return synced
}

async function readFinishedPicture(userId: string, id: string): Promise<Blob | null> {
  const record = (await listLocalImages(userId)).find(image => image.id === id)
  if (!record?.finalized) return null
  const blob = await readLocalImageBlob(userId, id)
  if (!blob) throw new Error(translate('本机最终图片无法读取，请重新存到本机后再同步'))
  return blob
}
