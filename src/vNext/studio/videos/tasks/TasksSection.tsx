import { useId, useState } from 'react'
import type { ComposeTask, Model, VideoSeries, VideoTask, Wallet } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { isTaskRunning } from '../../../core/taskStatus'
import { BusyButton, Button, ErrorState, Skeleton, StateBlock } from '../../../shell/kit/ui'
import { LazyPart } from '../../../shell/kit/ui/LazyPart'
import { SERIES_COMPOSE_DIALOG } from '../factoryParts'
import type { ShotTask } from './seriesShots'
import { VideoTaskFailedCard, VideoTaskRunningCard } from './TaskCards'
import { useFilmedSeries } from './useFilmedSeries'
import type { VideoTasks } from './useVideoTasks'
import { VideoSeriesCard } from './VideoSeriesCard'
import './videoTasks.css'

interface TasksSectionProps {
  readonly tasks: VideoTasks
  readonly isShown: boolean
  readonly reuseDisabled: boolean
  readonly onReuse: (task: VideoTask) => void
  readonly dubbingModels: readonly Model[]
  readonly suggestedLines: Readonly<Record<string, string>>
  readonly onWallet: (wallet: Wallet) => void
}

export function TasksSection({
  tasks,
  isShown,
  reuseDisabled,
  onReuse,
  dubbingModels,
  suggestedLines,
  onWallet,
}: TasksSectionProps) {
  const { t } = useI18n()
  const titleId = useId()
  const [composing, setComposing] = useState<{ series: VideoSeries; isOpen: boolean } | null>(null)
  const { list, shown, compositions } = tasks
  const { first } = list
  const filmed = useFilmedSeries(tasks, isShown)

  const composed = filmed.find(({ series }) => series.id === composing?.series.id)
  return (
    <section className="qc-vs-tasks" aria-labelledby={titleId}>
      <h2 className="qc-sr" id={titleId}>
        {t('生成任务')}
      </h2>
      {filmed.map(filmed => (
        <VideoSeriesCard
          key={filmed.series.id}
          {...filmed}
          film={latestFilm(compositions.items, filmed.series.id)}
          onCompose={() => setComposing({ series: filmed.series, isOpen: true })}
        />
      ))}
      {shown.map(task =>
        isTaskRunning(task) ? (
          <VideoTaskRunningCard key={task.id} task={task} />
        ) : (
          <VideoTaskFailedCard
            key={task.id}
            task={task}
            reuseDisabled={reuseDisabled}
            onReuse={() => onReuse(task)}
            onDismiss={() => tasks.dismiss(task.id)}
          />
        ),
      )}
      {first.status === 'loading' && !first.data && (
        <div role="status" aria-label={t('任务加载中')}>
          <Skeleton height={64} radius={16} />
        </div>
      )}
      {first.status === 'error' && !first.data && <ErrorState error={first.error} onRetry={first.reload} />}
      {first.data && shown.length === 0 && !filmed.some(({ isPartial }) => isPartial) && (
        <StateBlock
          title={t('暂无生成任务')}
          hint={t('提交后，排队和失败的任务会出现在这里；生成完的直接进「成片」')}
        />
      )}
      <EarlierTasks lists={[list, compositions]} />
      {composing && (
        <LazyPart
          source={SERIES_COMPOSE_DIALOG}
          open={composing.isOpen}
          series={composing.series}
          shotTasks={composed?.shots.filter(isDone) ?? []}
          suggestedLines={suggestedLines}
          ttsModels={dubbingModels}
          onClose={() => setComposing({ ...composing, isOpen: false })}
          onWallet={onWallet}
          onSubmitted={compositions.add}
        />
      )}
    </section>
  )
}

const isDone = ({ status }: ShotTask) => status === 'succeeded'

const latestFilm = (films: readonly ComposeTask[], seriesId: string): ComposeTask | undefined =>
  films
    .filter(film => film.seriesId === seriesId)
    .reduce<ComposeTask | undefined>(
      (latest, film) => (latest && latest.createdAt >= film.createdAt ? latest : film),
      undefined,
    )

/** One button for both lists: the films belong to the tasks that they were made of. */
function EarlierTasks({ lists }: { lists: readonly Pick<VideoTasks['list'], 'foot' | 'loadMore'>[] }) {
  const { t } = useI18n()
  const inPhase = (phase: VideoTasks['list']['foot']['phase']) =>
    lists.filter(({ foot }) => foot.phase === phase)
  const load = (which: typeof lists) => {
    for (const { loadMore } of which) loadMore()
  }
  const failed = inPhase('failed')
  const failure = failed[0]?.foot
  if (failure?.phase === 'failed') {
    return (
      <div className="qc-list-foot is-failed" role="alert">
        <span>{failure.error.message}</span>
        <Button variant="ghost" small onClick={() => load(failed)}>
          {t('重试')}
        </Button>
      </div>
    )
  }
  const [loading, more] = [inPhase('loading'), inPhase('more')]
  if (loading.length + more.length === 0) return null
  return (
    <div className="qc-list-foot">
      <BusyButton small busy={loading.length > 0} onClick={() => load(more)}>
        {t('加载更早的任务')}
      </BusyButton>
    </div>
  )
}
