import { CircleAlert } from 'lucide-react'
import type { VideoTask } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { onDeviceClock } from '../../../core/serverClock'
import { formatDateTime } from '../../../shell/kit/format'
import { Button, GenerationProgress, Spinner } from '../../../shell/kit/ui'
import { videoRatioLabel } from '../rules/videoFrame'
import { MIN_VIDEO_SECONDS } from '../rules/videoSeconds'

const BASE_TASK_SECONDS = 180
const TASK_SECONDS_PER_SECOND = 15

/** How long it usually takes to make a video of a length. */
const typicalTaskSeconds = (seconds: number): number =>
  BASE_TASK_SECONDS + TASK_SECONDS_PER_SECOND * Math.max(0, seconds - MIN_VIDEO_SECONDS)

export function VideoTaskRunningCard({ task }: { task: VideoTask }) {
  const { t } = useI18n()
  return (
    <article className="qc-vid-task">
      <Spinner size={18} />
      <p>{task.prompt}</p>
      <GenerationProgress
        startedAtMs={onDeviceClock(task.createdAt)}
        typicalSeconds={typicalTaskSeconds(task.seconds)}
        stages={[
          { until: 15, label: t('任务已排队，即将开始生成…') },
          { until: 90, label: t('正在逐帧生成画面…') },
          { until: Number.POSITIVE_INFINITY, label: t('正在渲染与转码成片…') },
        ]}
        realPercent={task.progress}
        hint={t('通常 3–5 分钟，高峰可能更久；完成会通知你')}
      />
      <TaskFacts task={task} />
    </article>
  )
}

interface VideoTaskFailedCardProps {
  readonly task: VideoTask
  readonly reuseDisabled: boolean
  readonly onReuse: () => void
  readonly onDismiss: () => void
}

export function VideoTaskFailedCard({ task, reuseDisabled, onReuse, onDismiss }: VideoTaskFailedCardProps) {
  const { t } = useI18n()
  return (
    <article className="qc-vid-task is-failed" role="alert">
      <CircleAlert size={18} className="qc-icon" />
      <p>{task.prompt}</p>
      <p className="qc-error">{t(task.errorMessage || '生成失败')}</p>
      <small>{t('本次未扣费')}</small>
      <TaskFacts task={task} />
      <div className="qc-vid-tools">
        <Button small variant="ghost" disabled={reuseDisabled} onClick={onReuse}>
          {t(task.seriesId ? '补拍这一镜' : '用原描述再编辑')}
        </Button>
        <Button small variant="text" onClick={onDismiss}>
          {t('删除')}
        </Button>
      </div>
    </article>
  )
}

function TaskFacts({ task }: { task: VideoTask }) {
  const { t } = useI18n()
  const facts = [
    t('{s} 秒 · {time}', { s: task.seconds, time: formatDateTime(task.createdAt) }),
    t(task.generateAudio ? '有声' : '无声'),
    videoRatioLabel(task.ratio),
    task.fromImage && t('图生视频'),
  ]
  return <small>{facts.filter(Boolean).join(' · ')}</small>
}
