import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { VideoGenerationInput, VideoTask, VideoTaskResult } from '../../../core/api/types'
import type { MockScenarioId } from '../../../core/demo/scenarios'
import type { DemoContext } from '../../engine/context'
import { copyRecords } from '../../engine/copies'
import { HOUR_MS } from '../../engine/days'
import { refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { EMPTY_PAGE, pageByCreatedAt } from '../../engine/paging'
import { recordUsage } from '../../shared/money'
import { requireModel } from '../../shared/records'
import { purgeExpiredWorks, videoTaskNotFoundError } from '../../shared/works'
import type { DemoState, VideoTaskEntry } from '../../state/types'
import { dataUrlByteSize } from './byteSize'
import { type Charge, insufficientBalance, moveMoney } from './charges'
import { addVideo } from './finishedVideo'
import { checkVideoWish, hasAudio } from './videoRules'

const REFERENCE_IMAGE = /^data:image\/(jpeg|png);base64,[A-Za-z0-9+/]+=*$/
const MAX_REFERENCE_BYTES = 4 * 1024 * 1024
const REFERENCE_HOURS = 3
const MAX_SHOT_INDEX = 999
/** Asks the demo for a task that fails. */
const FAILING_WORD = '失败'

/** The request as its key stands for it: fields that say nothing count as left out. */
function meaningOf(body: VideoGenerationInput) {
  const { generateAudio, ratio, referenceImageId, seriesId, ...rest } = body
  return {
    ...rest,
    ...(generateAudio === false && { generateAudio }),
    ...(ratio && { ratio }),
    ...(referenceImageId && { referenceImageId }),
    ...(seriesId && { seriesId }),
  }
}

export const findSeries = ({ videoSeries }: DemoState, seriesId: string) => {
  const series = videoSeries.find(({ id }) => id === seriesId)
  if (!series) throw refusal(404, 'SERIES_NOT_FOUND', '剧集不存在')
  return series
}

const chargeOf = (task: VideoTask, note = ''): Charge => ({
  cost: task.estimatedCostMicrounits,
  referenceType: 'video_task',
  referenceId: task.id,
  description: `生成视频 ${task.seconds} 秒${note}`,
})

/** Single videos: each is a task that polls carry to its end. */
export function videoTaskOperations(context: DemoContext) {
  const { state, clock, read, begin, idempotent, nowText } = context

  function submit(body: VideoGenerationInput, scenario: MockScenarioId) {
    const { referenceImageId: refId, seriesId, seconds } = body
    const [ratio, shotIndex] = [body.ratio ?? null, body.shotIndex ?? null]
    const model = requireModel(state, body.model)
    const price = model.videoPricePerSecondMicrounits
    if (!model.capabilities.includes('video') || !price) {
      throw refusal(400, 'MODEL_NO_VIDEO', '该模型不支持生成视频，请换一个已开通视频能力的模型')
    }
    const wish = { prompt: body.prompt.trim(), seconds, ratio, fromImage: Boolean(refId) }
    checkVideoWish(wish, model.capabilities)

    const isUsable = ({ id, expiresAt }: { id: string; expiresAt: string }) =>
      id === refId && Date.parse(expiresAt) > clock.now()
    if (refId && !state.videoRefs.some(isUsable)) {
      throw refusal(400, 'VIDEO_REF_NOT_FOUND', '参考图不存在或已过期，请重新选择图片')
    }
    if (seriesId) findSeries(state, seriesId)
    const isPlace = (index: number) => Number.isSafeInteger(index) && index >= 0 && index <= MAX_SHOT_INDEX
    if (shotIndex !== null && !(seriesId && isPlace(shotIndex))) {
      throw refusal(400, 'INVALID_SHOT_INDEX', '镜头序号不合法')
    }
    const cost = seconds * price
    if (scenario === 'insufficient' || state.wallet.availableMicrounits < cost) throw insufficientBalance()

    const task: VideoTask = {
      id: `vidtask-${randomUuid()}`,
      status: 'processing',
      modelId: model.id,
      ...wish,
      generateAudio: hasAudio(model.capabilities, body.generateAudio !== false),
      seriesId: seriesId || null,
      shotIndex,
      estimatedCostMicrounits: cost,
      progress: 5,
      createdAt: nowText(),
      completedAt: null,
    }
    const wallet = moveMoney(context, 'reserve', chargeOf(task, ' · 预扣冻结'))
    const doneAfter = 2 + (state.videoTasks.length % 2)
    state.videoTasks = [{ task, polls: 0, doneAfter, ...(refId && { refId }) }, ...state.videoTasks]
    return { task, wallet }
  }

  function poll(entry: VideoTaskEntry): VideoTaskResult {
    const { task, doneAfter, refId } = entry
    if (task.status !== 'processing') return { task }
    entry.polls += 1
    if (entry.polls < doneAfter) {
      task.progress = Math.min(90, Math.round((entry.polls / doneAfter) * 100))
      return { task }
    }

    task.completedAt = nowText()
    // A task that has ended reports no progress.
    delete task.progress
    state.videoRefs = state.videoRefs.filter(({ id }) => id !== refId)
    return { task, wallet: task.prompt.includes(FAILING_WORD) ? fail(task) : succeed(task) }
  }

  function fail(task: VideoTask) {
    task.status = 'failed'
    task.errorMessage = '上游视频服务生成失败，本次未扣费；请稍后重试或调整描述'
    return moveMoney(context, 'release', chargeOf(task, ' · 失败退还'))
  }

  function succeed(task: VideoTask) {
    const { id, prompt, modelId, ratio, estimatedCostMicrounits: costMicrounits } = task
    task.status = 'succeeded'
    task.costMicrounits = costMicrounits
    task.video = copyRecords(addVideo(context, { prompt, modelId, ratio, costMicrounits }))
    const priceVersion = state.models.find(model => model.id === modelId)?.priceVersion ?? 'tier-launch'
    recordUsage(context, { requestId: id, model: modelId, costMicrounits, durationMs: 24_000, priceVersion })
    return moveMoney(context, 'settle', chargeOf(task))
  }

  return {
    generate: (body, key) =>
      idempotent('videos.generate', key, meaningOf(body), async () => {
        purgeExpiredWorks(state, clock.now())
        return submit(body, await begin('videos.generate'))
      }),

    async uploadReferenceImage(dataUrl) {
      await begin('videos.uploadReferenceImage')
      if (!REFERENCE_IMAGE.test(dataUrl)) {
        throw refusal(400, 'INVALID_IMAGE', '参考图必须是 jpeg 或 png 格式的图片')
      }
      if (dataUrlByteSize(dataUrl) > MAX_REFERENCE_BYTES) {
        throw refusal(400, 'IMAGE_TOO_LARGE', '参考图不能超过 4MB')
      }
      const expiresAt = new Date(clock.now() + REFERENCE_HOURS * HOUR_MS).toISOString()
      const reference = { id: randomUuid(), expiresAt }
      state.videoRefs = [reference, ...state.videoRefs]
      return { ...reference }
    },

    task: taskId =>
      read(() => {
        const entry = state.videoTasks.find(({ task }) => task.id === taskId)
        if (!entry) throw videoTaskNotFoundError()
        return poll(entry)
      }),

    tasks: query =>
      read(
        () =>
          pageByCreatedAt(
            state.videoTasks.map(({ task }) => task),
            query,
          ),
        { emptyValue: EMPTY_PAGE },
      ),
  } satisfies Partial<QichuanApi['videos']>
}
