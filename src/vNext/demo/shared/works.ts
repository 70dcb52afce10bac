/*
 * Looks after the pictures and videos in the state: drops expired ones, finds one by id with
 * pictures searched first, and supplies the refusals for those that are missing.
 */
import type { GalleryImage, VideoItem } from '../../core/api/types'
import { dataUrlToBlob } from '../engine/blobs'
import { refusal } from '../engine/errors'
import type { DemoState } from '../state/types'

/** Drops the pictures and videos whose time is over. */
export function purgeExpiredWorks(state: DemoState, now: number): void {
  // An expiry that cannot be parsed is NaN, which fails the comparison, so the work is dropped, as
  // is one expiring exactly now.
  const isKept = ({ expiresAt }: { expiresAt?: string }) => Date.parse(expiresAt ?? '') > now
  state.gallery = state.gallery.filter(isKept)
  state.videos = state.videos.filter(isKept)
}

export const findWork = (state: DemoState, id: string): GalleryImage | VideoItem | undefined =>
  state.gallery.find(image => image.id === id) ?? state.videos.find(video => video.id === id)

export const imageNotFoundError = () => refusal(404, 'IMAGE_NOT_FOUND', '图片不存在或已过期')

export const videoTaskNotFoundError = () => refusal(404, 'VIDEO_TASK_NOT_FOUND', '任务不存在或已被清理')

export function screenshotToBlob(dataUrl: string | undefined): Blob {
  if (!dataUrl) throw refusal(404, 'SCREENSHOT_NOT_FOUND', '该反馈不存在或未附带截图')
  return dataUrlToBlob(dataUrl)
}
