import type { AdminNotice } from '../../core/api/types'
import { dataUrlToBlob } from '../engine/blobs'
import { notFoundError } from '../engine/errors'

export const isPublished = ({ status }: AdminNotice) => status === 'published'

/** The picture of an announcement or a notice; `what` names which of the two is looked for. */
export function pictureOf(list: readonly AdminNotice[], entryId: string, what: string): Blob {
  const imageUrl = list.find(({ id }) => id === entryId)?.imageUrl
  if (!imageUrl) throw notFoundError(what)
  return dataUrlToBlob(imageUrl)
}
