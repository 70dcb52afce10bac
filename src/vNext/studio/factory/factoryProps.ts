import type { ComposeTask, Model, VideoSeries, VideoTask, Wallet } from '../../core/api/types'
import type { ShotTask } from '../videos/tasks/seriesShots'

// What the studio asks of the video factory.

export interface VideoFactoryProps {
  readonly chatModels: readonly Model[]
  readonly videoModels: readonly Model[]
  readonly defaultVideoModelId: string | null
  readonly wallet: Wallet | null
  readonly userId: string | null
  /** Takes every wallet that the backend answers. */
  readonly onWallet: (wallet: Wallet) => void
  readonly onSeriesCreated: (series: VideoSeries) => void
  /** A shot has become a task; `line` is what may be said over it. */
  readonly onShotAccepted: (task: VideoTask, line: string) => void
  readonly onBatchDone: () => void
}

export interface SeriesComposeDialogProps {
  readonly open: boolean
  readonly series: VideoSeries | null
  /** The finished shots, in order. */
  readonly shotTasks: readonly ShotTask[]
  /** What may be said over each shot, by the id of its task. */
  readonly suggestedLines: Readonly<Record<string, string>>
  readonly ttsModels: readonly Model[]
  readonly onClose: () => void
  readonly onWallet: (wallet: Wallet) => void
  readonly onSubmitted: (task: ComposeTask) => void
}
