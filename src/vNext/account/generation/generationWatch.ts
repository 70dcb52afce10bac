import type { QichuanApi } from '../../core/api/QichuanApi'
import type { VideoTask } from '../../core/api/types'
import { cutText } from '../../core/cutText'
import { toApiError } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { isTaskRunning } from '../../core/taskStatus'
import {
  dropGenerationTaskCache,
  type GenerationNotice,
  isPageHidden,
  joinNewsTabs,
  listGenerationTasks,
  notifyGenerationTask,
  registerGenerationTask,
  removeGenerationTask,
  shouldNotifyGenerationTask,
} from '../../shell/kit/inbox'
import {
  collectFinishedImages,
  imagesDoneNotice,
  saveGeneratedImageToLibrary,
} from '../../studio/backgroundImages'

export const GENERATION_WATCH_VISIBLE_MS = 20_000
export const GENERATION_WATCH_HIDDEN_MS = 45_000
const NOTICE_CHARS = 40

interface Watched {
  readonly api: QichuanApi
  readonly userId: string
  /** Asked after every wait; no ends the look. */
  readonly isWanted: () => boolean
}

/**
 * Follows the pictures and videos that are made while their studio is closed, and tells of each when it is done.
 * Answers how to stop.
 */
export function watchGenerations(api: QichuanApi, userId: string, isSignedIn: () => boolean): () => void {
  const tabs = joinNewsTabs(`qc.generations.${userId}`)
  let isStopped = false
  let isLooking = false
  let timer: ReturnType<typeof setInterval> | undefined

  const isHere = () => !isStopped && isSignedIn()
  const watched = { api, userId, isWanted: () => isHere() && tabs.isTelling() }

  const look = async () => {
    // A tab that has just come into sight is about to take over; its look may begin.
    if (isLooking || !isHere() || (isPageHidden() && !tabs.isTelling())) return
    isLooking = true
    await tellOfFinished(watched).finally(() => {
      isLooking = false
    })
  }
  const schedule = () => {
    clearInterval(timer)
    timer = setInterval(look, isPageHidden() ? GENERATION_WATCH_HIDDEN_MS : GENERATION_WATCH_VISIBLE_MS)
  }
  const onVisibility = () => {
    schedule()
    if (!isPageHidden()) void look()
  }

  schedule()
  document.addEventListener('visibilitychange', onVisibility)
  void registerRunningVideos({ ...watched, isWanted: isHere })
  return () => {
    isStopped = true
    clearInterval(timer)
    document.removeEventListener('visibilitychange', onVisibility)
    tabs.leave()
    dropGenerationTaskCache(userId)
  }
}

/** Videos that were ordered on another device, or before this one lost its memory. */
async function registerRunningVideos({ api, userId, isWanted }: Watched): Promise<void> {
  const page = await api.videos.tasks().catch(() => null)
  if (!page || !isWanted()) return
  for (const { id, createdAt } of page.items.filter(isTaskRunning)) {
    registerGenerationTask(userId, 'video', id, Date.parse(createdAt))
  }
}

async function tellOfFinished(watched: Watched): Promise<void> {
  const { userId, isWanted } = watched
  // Asked together: what the videos take must not decide about the pictures.
  const watchesVideos = shouldNotifyGenerationTask(userId, 'video')
  const watchesImages = shouldNotifyGenerationTask(userId, 'image')
  if (watchesVideos) await tellOfVideos(watched)
  if (watchesImages && isWanted()) await tellOfImages(watched)
}

async function tellOfVideos({ api, userId, isWanted }: Watched): Promise<void> {
  for (const { id } of listGenerationTasks(userId).filter(({ kind }) => kind === 'video')) {
    const answer = await api.videos.task(id).catch(toApiError)
    if (!isWanted()) return
    if ('task' in answer) {
      if (isTaskRunning(answer.task) || !removeGenerationTask(userId, id)) continue
      void notifyGenerationTask(videoNotice(userId, answer.task))
    } else if (answer.code === 'VIDEO_TASK_NOT_FOUND') removeGenerationTask(userId, id)
  }
}

const videoNotice = (userId: string, task: VideoTask): GenerationNotice => ({
  userId,
  kind: 'video',
  route: '/videos',
  ...(task.status === 'failed'
    ? {
        title: translate('视频生成失败'),
        body: translate(task.errorMessage || '本次未扣费，可修改描述后重试'),
        focus: 'tasks',
      }
    : {
        title: translate('视频生成完成'),
        body: cutText(task.prompt, NOTICE_CHARS) || translate('成片已就绪'),
      }),
})

async function tellOfImages({ api, userId, isWanted }: Watched): Promise<void> {
  const page = await api.images.list().catch(() => null)
  if (!page || !isWanted()) return
  const finished = await collectFinishedImages({
    userId,
    images: page.items,
    save: async (image, edit) => (await saveGeneratedImageToLibrary(userId, api, image, edit)).saved,
    isWanted,
  })
  for (const { images } of finished) {
    void notifyGenerationTask(imagesDoneNotice(userId, images[0]?.prompt ?? ''))
  }
}
