import type { VideoGenerationInput, VideoTask, VideoTaskResult, Wallet } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { API_ERROR_CODES, type ApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { readAgainInDoubt } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import { useRunGuard } from '../../../shell/kit/data/useRunGuard'
import { generationWatchers } from '../../../shell/kit/inbox'
import { useToast } from '../../../shell/kit/ui'
import { useRefusal } from '../../shared/useRefusal'
import type { ShotForm } from './createShotForm'

export interface ShotSubmission {
  readonly busy: boolean
  readonly error: ApiError | null
  readonly run: (body: VideoGenerationInput) => void
}

/** Orders a video. Asking again with an unchanged form orders nothing twice. */
export function useShotSubmission(
  form: ShotForm,
  wallet: Wallet | null,
  onAccepted: (task: VideoTask, wallet: Wallet) => void,
): ShotSubmission {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const startRun = useRunGuard()
  const order = useAction({
    send: async (body: VideoGenerationInput) => {
      const isHere = startRun()
      const payload = JSON.stringify(body)
      const isRepeated = form.submission.unanswered() === payload
      const place = () => api.videos.generate(body, form.submission.keyFor(payload))
      let accepted = await place()
      if (isRepeated && (await hasFailed(api.videos.task(accepted.task.id)))) {
        // The order whose answer was lost came to nothing: whoever asks again wants another one.
        form.submission.forget(payload)
        accepted = await place()
      }
      form.submission.forget(payload)
      // The next video is none of the series, also for who has left before the answer.
      if (body.seriesId) form.set({ slot: null })
      // Whoever has come back before the answer must find the video, and not order another one.
      if (!isHere() && generationWatchers.video) readAgainInDoubt()
      return accepted
    },
    onDone: ({ task, wallet }) => {
      toast(t('任务已提交，生成通常 3–5 分钟，高峰可能更久，可离开本页'))
      onAccepted(task, wallet)
    },
    onFail: ({ code }) => {
      if (code === 'VIDEO_REF_NOT_FOUND') {
        form.removeReference()
        toast(t('参考图已过期，请重新选择图片'))
      }
      return code === 'ABORTED'
    },
    inline: true,
    isRepeatable: true,
  })
  const isRefused = order.error !== null && isLowBalance(order.error)
  const refusal = useRefusal(isRefused ? order.error : null, wallet)
  return { ...order, error: isRefused ? refusal : order.error }
}

export const isLowBalance = ({ code }: ApiError): boolean => code === API_ERROR_CODES.INSUFFICIENT_BALANCE

const hasFailed = (read: Promise<VideoTaskResult>): Promise<boolean> =>
  read.then(
    ({ task }) => task.status === 'failed',
    () => false,
  )
