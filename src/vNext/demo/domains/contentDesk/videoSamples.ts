import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminVideoSample, VideoSampleMedium } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { newestFirst } from '../../engine/paging'
import { mediaFile } from '../../media/clip'
import { patched } from '../../shared/patches'
import { textOrNull } from '../../shared/textOrNull'
import { isPictureDataUrl } from './pictures'

const MAX_TITLE = 60
const MAX_PROMPT = 4000
const MAX_SECONDS = 60

/** The fields of a sample that hold one medium. */
const MEDIUM_FIELDS = {
  video: ['videoUrl', 'videoMime', 'videoBytes'],
  poster: ['posterUrl', 'posterMime', 'posterBytes'],
  ref: ['refUrl', 'refMime', 'refBytes'],
} as const satisfies Record<VideoSampleMedium, readonly (keyof AdminVideoSample)[]>

function checkMedium(kind: VideoSampleMedium, dataUrl: string): void {
  if (kind === 'poster') {
    if (!isPictureDataUrl(dataUrl)) throw refusal(400, 'INVALID_SAMPLE_MEDIA', '封面必须是 jpeg/png/webp')
  } else if (!dataUrl.startsWith('data:video/mp4;base64,')) {
    throw refusal(400, 'INVALID_SAMPLE_MEDIA', '样品视频必须是 mp4')
  }
}

/** The gallery that shows users what the video studio can do. */
export function createVideoSampleOperations(context: DemoContext) {
  const { state, nowText, begin, adminRead, write, writeOnce } = context

  function requireSample(sampleId: string): AdminVideoSample {
    const sample = state.videoSamples.find(({ id }) => id === sampleId)
    if (!sample) throw notFoundError('样品')
    return sample
  }

  return {
    videoSamples: () =>
      adminRead(() => newestFirst(state.videoSamples).sort((a, b) => a.sortOrder - b.sortOrder), {
        emptyValue: [],
      }),

    createVideoSample: (input, key) =>
      writeOnce('admin.video-sample.create', key, input, () => {
        const title = input.title.trim()
        const prompt = input.prompt.trim()
        const modelDisplayName = input.modelDisplayName.trim()
        const { durationSeconds = 0 } = input
        if (title === '' || title.length > MAX_TITLE) {
          throw refusal(400, 'EMPTY_SAMPLE_TITLE', `样品标题必填且不超过 ${MAX_TITLE} 字`)
        }
        if (prompt === '' || prompt.length > MAX_PROMPT) {
          throw refusal(400, 'EMPTY_SAMPLE_PROMPT', `样品提示词必填且不超过 ${MAX_PROMPT} 字`)
        }
        if (modelDisplayName === '') throw refusal(400, 'EMPTY_SAMPLE_MODEL_NAME', '档位显示名必填')
        if (!Number.isSafeInteger(durationSeconds) || durationSeconds < 1 || durationSeconds > MAX_SECONDS) {
          throw refusal(400, 'INVALID_SAMPLE_DURATION', `样品时长必须是 1–${MAX_SECONDS} 的整数秒`)
        }

        const now = nowText()
        const sample: AdminVideoSample = {
          id: randomUuid(),
          title,
          prompt,
          mode: input.mode ?? 'text_to_video',
          modelId: textOrNull(input.modelId),
          modelDisplayName,
          durationSeconds,
          ratio: input.ratio ?? null,
          generateAudio: input.generateAudio !== false,
          videoUrl: null,
          posterUrl: null,
          refUrl: null,
          status: 'hidden',
          sortOrder: input.sortOrder ?? 0,
          videoMime: null,
          videoBytes: null,
          posterMime: null,
          posterBytes: null,
          refMime: null,
          refBytes: null,
          createdAt: now,
          updatedAt: now,
        }
        state.videoSamples = [sample, ...state.videoSamples]
        return sample
      }),

    updateVideoSample: (sampleId, input) =>
      write(() => {
        const sample = requireSample(sampleId)
        if (input.status === 'published' && !sample.videoMime) {
          throw refusal(400, 'SAMPLE_MISSING_VIDEO', '样品还没有成片，先上传成片再上架')
        }
        const change = {
          title: input.title?.trim(),
          prompt: input.prompt?.trim(),
          modelDisplayName: input.modelDisplayName?.trim(),
          modelId: input.modelId === undefined ? undefined : textOrNull(input.modelId),
          mode: input.mode,
          durationSeconds: input.durationSeconds,
          ratio: input.ratio,
          generateAudio: input.generateAudio,
          sortOrder: input.sortOrder,
          status: input.status,
          updatedAt: nowText(),
        }
        return Object.assign(sample, patched(sample, change))
      }),

    uploadVideoSampleMedia: (sampleId, kind, dataUrl) =>
      write(() => {
        const sample = requireSample(sampleId)
        checkMedium(kind, dataUrl)
        const [url, mime, bytes] = MEDIUM_FIELDS[kind]
        const encodedLength = dataUrl.length - dataUrl.indexOf(',') - 1
        return Object.assign(sample, {
          [url]: dataUrl,
          [mime]: dataUrl.slice('data:'.length, dataUrl.indexOf(';')),
          [bytes]: Math.floor((encodedLength * 3) / 4),
          updatedAt: nowText(),
        })
      }),

    deleteVideoSample: sampleId =>
      write(() => {
        const sample = requireSample(sampleId)
        state.videoSamples = state.videoSamples.filter(other => other !== sample)
      }),

    async videoSampleContent(sampleId, kind) {
      await begin('admin.videoSampleContent')
      const url = requireSample(sampleId)[MEDIUM_FIELDS[kind][0]]
      if (!url) throw notFoundError('样品')
      return mediaFile(url)
    },
  } satisfies Partial<QichuanApi['admin']>
}
