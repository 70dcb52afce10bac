import type { AdminNotice } from '../../core/api/types'
import { notFoundError } from '../engine/errors'
import { mediaFile } from '../media/clip'

export const isPublished = ({ status }: AdminNotice) => status === 'published'

/** The picture of an announcement or a notice; `what` names which of the two is looked for. */
export async function pictureOf(list: readonly AdminNotice[], entryId: string, what: string): Promise<Blob> {
  const imageUrl = list.find(({ id }) => id === entryId)?.imageUrl
  if (!imageUrl) throw notFoundError(what)
  return mediaFile(imageUrl)
}
