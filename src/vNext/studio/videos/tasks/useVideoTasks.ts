import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { setCreationHabit } from '../../../chat/creationHabit'
import type {
  ComposeTask,
  VideoItem,
  VideoSeries,
  VideoTask,
  VideoTaskResult,
  Wallet,
} from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { cutText } from '../../../core/cutText'
import { toApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { isTaskRunning } from '../../../core/taskStatus'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { useReturn } from '../../../shell/kit/data/useReturn'
import { formatMoney } from '../../../shell/kit/format'
import { notifyGenerationTask, removeGenerationTask } from '../../../shell/kit/inbox'
import { useToast } from '../../../shell/kit/ui'
import { lastVisitOf } from '../../shared/lastVisit'
import { type OwnFirst, useOwnFirst } from '../useOwnFirst'
import { readDismissedVideoTasks, writeDismissedVideoTasks } from './dismissedTasks'
import { useVisiblePoll } from './useVisiblePoll'

const VIDEO_TASK_POLL_MS = 12_000
const COMPOSITION_POLL_MS = 5000
const NOTICE_CHARS = 40
/** Whoever looks further back usually looks for the shots of an old series. */
const EARLIER_TASKS_PER_PAGE = 50

export interface VideoTasks {
  readonly list: OwnFirst<VideoTask>
  /** Neither finished nor put away. */
  readonly shown: readonly VideoTask[]
  readonly runningCount: number
  readonly compositions: OwnFirst<ComposeTask>
  readonly series: readonly VideoSeries[]
  readonly addSeries: (series: VideoSeries) => void
  /** Puts a failed task away for good. */
  readonly dismiss: (taskId: string) => void
}

interface VideoTasksOptions {
  readonly userId: string
  readonly onWallet: (wallet: Wallet) => void
  /** A video is finished. */
  readonly onVideo: (video: VideoItem) => void
}

/** Everything that is being made, followed to its end. */
export function useVideoTasks({ userId, onWallet, onVideo }: VideoTasksOptions): VideoTasks {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const visit = lastVisitOf(api, userId)
  const list = useOwnFirst<VideoTask>(
    (api, cursor) => api.videos.tasks(cursor ? { cursor, limit: EARLIER_TASKS_PER_PAGE } : {}),
    visit.running,
  )
  const compositions = useOwnFirst<ComposeTask>((api, cursor) => api.videos.composeTasks({ cursor }))
  const [dismissed, setDismissed] = useState(() => readDismissedVideoTasks(userId))
  const [ownSeries, setOwnSeries] = useState<readonly VideoSeries[]>([])
  const { data: listedSeries, reload: reloadSeries } = useAsyncResource(() => api.videos.series(), [api], {
    keepDataOnError: true,
  })
  const announcedFilms = useRef(new Set<string>())

  function announce(task: VideoTask, video: VideoItem) {
    onVideo(video)
    setCreationHabit(userId, 'video')
    const cost = formatMoney(task.costMicrounits ?? video.costMicrounits)
    toast(t('视频已生成 · 扣费 {cost}', { cost }))
    void notifyGenerationTask({
      userId,
      kind: 'video',
      title: t('视频生成完成'),
      body: cutText(task.prompt, NOTICE_CHARS) || t('成片已就绪'),
      route: '/videos',
    })
  }

  function applyTaskResult({ task, wallet }: VideoTaskResult) {
    list.replace(task)
    if (wallet) onWallet(wallet)
    if (isTaskRunning(task)) return
    removeGenerationTask(userId, task.id)
    if (task.video) announce(task, task.video)
  }

  // What ended while nobody looked was told to nobody.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each change
  useEffect(() => {
    for (const task of list.items) {
      if (!isTaskRunning(task) && removeGenerationTask(userId, task.id) && task.video)
        announce(task, task.video)
    }
  }, [list.items])

  // Ordered meanwhile in another tab, or on another device: perhaps before the last one that was ordered here.
  const known = useLatest(list.items)
  useReturn(async () => {
    const listed = list.first.data && (await api.videos.tasks({}).catch(() => null))
    if (!listed) return
    const added = listed.items.filter(({ id }) => !known.current.some(task => task.id === id))
    for (const task of added.reverse()) {
      list.add(task)
      if (task.video) onVideo(task.video)
    }
    if (added.some(({ seriesId }) => seriesId !== null)) reloadSeries()
  })

  useVisiblePoll(
    async isWanted => {
      for (const { id } of list.items.filter(isTaskRunning)) {
        const result = await api.videos.task(id).catch(toApiError)
        if (!isWanted()) return
        if ('task' in result) applyTaskResult(result)
        else if (result.code === 'VIDEO_TASK_NOT_FOUND') list.remove(id)
      }
    },
    VIDEO_TASK_POLL_MS,
    [api, userId],
  )

  function applyComposition(film: ComposeTask) {
    compositions.replace(film)
    if (isTaskRunning(film)) return null
    if (film.video) onVideo(film.video)
    if (announcedFilms.current.has(film.id)) return null
    announcedFilms.current.add(film.id)
    toast(t(film.status === 'failed' ? film.errorMessage || '合成失败' : '合成完成，成片已入成片区'))
    return film.status
  }

  useVisiblePoll(
    async isWanted => {
      for (const { id } of compositions.items.filter(isTaskRunning)) {
        const answer = await api.videos.composeTask(id).catch(() => null)
        if (!isWanted()) return
        if (!answer || applyComposition(answer.task) !== 'failed') continue
        // What was held for the dubbing is free again.
        const wallet = await api.wallet.get().catch(() => null)
        if (!isWanted()) return
        if (wallet) onWallet(wallet)
      }
    },
    COMPOSITION_POLL_MS,
    [api],
  )

  const dismiss = useCallback(
    (taskId: string) => {
      const next = [...dismissed, taskId]
      setDismissed(next)
      writeDismissedVideoTasks(userId, next)
    },
    [dismissed, userId],
  )
  const addSeries = useCallback(
    (series: VideoSeries) => setOwnSeries(own => [series, ...own.filter(({ id }) => id !== series.id)]),
    [],
  )
  const series = useMemo(() => {
    const listed = listedSeries ?? []
    return [...ownSeries.filter(({ id }) => !listed.some(other => other.id === id)), ...listed]
  }, [ownSeries, listedSeries])

  useEffect(() => {
    visit.running = list.items.filter(isTaskRunning)
  }, [visit, list.items])

  const shown = list.items.filter(({ id, status }) => status !== 'succeeded' && !dismissed.includes(id))
  const runningCount = shown.filter(isTaskRunning).length
  return { list, shown, runningCount, compositions, series, addSeries, dismiss }
}
