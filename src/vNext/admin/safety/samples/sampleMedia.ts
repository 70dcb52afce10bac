/*
 * Decides which media a sample can have and prepares a chosen file for upload. mediaSlots gives
 * the slots for a mode, and readSampleMedium turns the file for a slot's kind into a data URL or
 * throws a translated message.
 */
import type { AdminVideoSample, VideoSampleMedium } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { readBlobAsDataUrl } from '../../../shell/kit/device/blobs'
import { compressImageToDataUrl } from '../../../shell/kit/device/compressImage'

/**
 * 20,971,520 bytes; a file of exactly this size still passes.
 */
const MAX_VIDEO_BYTES = 20 * 1024 * 1024
const VIDEO_TYPE = 'video/mp4'

interface MediaSlot {
  readonly kind: VideoSampleMedium
  /** Text keys. */
  readonly label: string
  readonly uploaded: string
  readonly accept: string
}

const VIDEO_SLOT: MediaSlot = {
  kind: 'video',
  label: '成片（mp4 ≤20MB，上架必备）',
  uploaded: '成片已上传',
  accept: VIDEO_TYPE,
}
const POSTER_SLOT: MediaSlot = {
  kind: 'poster',
  label: '封面（jpg/png/webp，自动压成 jpg）',
  uploaded: '封面已上传',
  accept: 'image/*',
}
const REFERENCE_SLOT: MediaSlot = {
  kind: 'ref',
  label: '参考视频（mp4 ≤20MB，续接演示的上一段）',
  uploaded: '参考视频已上传',
  accept: VIDEO_TYPE,
}

export const mediaSlots = (mode: AdminVideoSample['mode']): readonly MediaSlot[] =>
  mode === 'video_ref' ? [VIDEO_SLOT, POSTER_SLOT, REFERENCE_SLOT] : [VIDEO_SLOT, POSTER_SLOT]

/** The file as it is sent. Fails with a message for the user. */
export async function readSampleMedium(kind: VideoSampleMedium, file: File): Promise<string> {
  // Posters leave here, so the type and size checks below hold for the two video kinds only.
  if (kind === 'poster') return compressImageToDataUrl(file)
  if (file.type !== VIDEO_TYPE) throw new Error(translate('只支持 mp4 视频，请先转成 mp4 再上传'))
  if (file.size > MAX_VIDEO_BYTES) throw new Error(translate('视频超过 20MB，请压缩后再上传'))
  // Replaces the reader's own error with one in the user's language.
  return readBlobAsDataUrl(file).catch(() => {
    throw new Error(translate('读取文件失败'))
  })
}
