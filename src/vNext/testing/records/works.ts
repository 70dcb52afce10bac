import type {
  AdminVideoSample,
  ComposeTask,
  GalleryImage,
  TaskStatus,
  VideoItem,
  VideoSeries,
  VideoTask,
} from '../../core/api/types'
import { pick, textAt, timeAt } from './many'
import { pictureUrl } from './picture'

type Shape = readonly [size: string, width: number, height: number]

const SHAPES: readonly [Shape, ...Shape[]] = [
  ['1024x1024', 1, 1],
  ['1024x256', 4, 1],
  ['256x1024', 1, 4],
  ['3840x2160', 16, 9],
]

const hoursFromNow = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString()

/** Waiting, synced, about to expire, old without an end, and edited from another one; in every shape. */
export function galleryImage(vary: Partial<GalleryImage> = {}, index = 0): GalleryImage {
  const [size, width, height] = pick(SHAPES, index)
  return {
    id: `image-${index}`,
    url: pictureUrl(width, height),
    prompt: textAt(index),
    modelId: index % 5 === 4 ? 'model-that-is-gone' : 'nano-banana',
    size,
    costMicrounits: 300_000,
    createdAt: timeAt(index),
    syncedAt: index % 2 === 1 ? timeAt(index) : null,
    ...(index % 4 !== 3 && { expiresAt: hoursFromNow(pick([23, 0.05, 58], index)) }),
    sourceImageId: index % 6 === 5 ? 'image-0' : null,
    ...vary,
  }
}

export const videoItem = (vary: Partial<VideoItem> = {}, index = 0): VideoItem => ({
  id: `video-${index}`,
  url: 'data:video/mp4;base64,',
  kind: 'video',
  prompt: textAt(index),
  modelId: 'sd_2.0_special_720p',
  size: pick(['16:9', '720p', '8s'], index),
  costMicrounits: 7_200_000,
  createdAt: timeAt(index),
  syncedAt: index % 2 === 1 ? timeAt(index) : null,
  expiresAt: hoursFromNow(pick([18, 0.05, 60], index)),
  ...vary,
})

/** Done, running, refused with a long reason, and running for hours. */
export function videoTask(vary: Partial<VideoTask> = {}, index = 0): VideoTask {
  const status: TaskStatus = pick(['succeeded', 'processing', 'failed', 'processing'], index)
  return {
    id: `task-${index}`,
    status,
    modelId: 'sd_2.0_special_720p',
    prompt: textAt(index),
    seconds: 8,
    generateAudio: index % 3 !== 2,
    ratio: pick(['16:9', '9:16', null, 'adaptive'], index),
    fromImage: index % 4 === 3,
    seriesId: index % 5 === 4 ? 'series-0' : null,
    shotIndex: index % 5 === 4 ? 0 : null,
    estimatedCostMicrounits: 7_200_000,
    createdAt: index % 4 === 1 ? new Date().toISOString() : timeAt(index),
    completedAt: status === 'processing' ? null : timeAt(index),
    ...(status === 'processing' && { progress: 35 }),
    ...(status === 'failed' && { costMicrounits: 0, errorMessage: `内容未通过审核：${textAt(1)}` }),
    ...(status === 'succeeded' && { costMicrounits: 7_200_000, video: videoItem({}, index) }),
    ...vary,
  }
}

export function composeTask(vary: Partial<ComposeTask> = {}, index = 0): ComposeTask {
  const status: TaskStatus = pick(['succeeded', 'processing', 'failed'], index)
  return {
    id: `film-${index}`,
    seriesId: 'series-0',
    status,
    shotTaskIds: ['task-0', 'task-4'],
    dubbed: index % 2 === 1,
    dubCharCount: index % 2 === 1 ? 120 : 0,
    createdAt: timeAt(index),
    completedAt: status === 'processing' ? null : timeAt(index),
    errorMessage: status === 'failed' ? textAt(1) : null,
    ...(status === 'succeeded' && { video: videoItem({}, index) }),
    ...vary,
  }
}

export const videoSeries = (vary: Partial<VideoSeries> = {}, index = 0): VideoSeries => ({
  id: `series-${index}`,
  title: textAt(index),
  story: textAt(index + 1),
  characterCard: textAt(index + 1),
  createdAt: timeAt(index),
  ...vary,
})

/** Shown, hidden, and without the media that still have to be uploaded. */
export function videoSample(vary: Partial<AdminVideoSample> = {}, index = 0): AdminVideoSample {
  const isEmpty = index % 3 === 2
  return {
    id: `sample-${index}`,
    title: textAt(index),
    prompt: textAt(index + 1),
    mode: index % 2 === 0 ? 'text_to_video' : 'video_ref',
    modelId: index % 4 === 3 ? null : 'sd_2.0_special_720p',
    modelDisplayName: 'Seedance 2.0 720p',
    durationSeconds: 8,
    ratio: pick(['16:9', '9:16', null], index),
    generateAudio: index % 2 === 0,
    videoUrl: isEmpty ? null : 'data:video/mp4;base64,',
    posterUrl: isEmpty ? null : pictureUrl(16, 9),
    refUrl: null,
    status: index % 3 === 0 ? 'published' : 'hidden',
    sortOrder: index,
    videoMime: isEmpty ? null : 'video/mp4',
    videoBytes: isEmpty ? null : 7_340_032,
    posterMime: isEmpty ? null : 'image/svg+xml',
    posterBytes: isEmpty ? null : 240,
    refMime: null,
    refBytes: null,
    createdAt: timeAt(index),
    updatedAt: timeAt(index),
    ...vary,
  }
}
