import { translate } from '../../../core/i18n/translate'
import { parseHashRoute } from '../routing/route'
import {
  clearGenerationWatchers,
  dropGenerationTaskCache,
  type GenerationKind,
  generationWatchers,
  listGenerationTasks,
} from './generationTasks'
import { isPageHidden, showSystemNotification } from './systemNotifications'

export const GENERATION_NOTICE_DEDUP_MS = 8_000

export interface GenerationNotice {
  readonly userId: string
  readonly kind: GenerationKind
  readonly title: string
  readonly body: string
  /** The page that shows the result, such as "/images". */
  readonly route: string
  /** The part of it that the link leads to; without it, the finished works. */
  readonly focus?: 'tasks'
}

export type GenerationNoticeListener = (notice: GenerationNotice) => void

const recentNotices = new Map<string, number>()
const listeners = new Set<{ readonly userId: string; readonly listener: GenerationNoticeListener }>()

export function addGenerationNoticeListener(userId: string, listener: GenerationNoticeListener): () => void {
  const entry = { userId, listener }
  listeners.add(entry)
  return () => listeners.delete(entry)
}

/** Tells the user that a generation changed: outside the page while it is hidden, else inside it. */
export async function notifyGenerationTask(notice: GenerationNotice): Promise<void> {
  if (wasJustAnnounced(notice)) return
  if (isPageHidden()) {
    // The banner then waits for the user's return.
    if (!(await showGenerationStatusNotification(notice))) tellListeners(notice)
  } else if (currentHashPath() !== notice.route) {
    tellListeners(notice)
  }
}

/** Says no more than that something changed: a lock screen shows it to everyone. */
export function showGenerationStatusNotification({ kind }: GenerationNotice): Promise<boolean> {
  return showSystemNotification({
    title: translate('栖川'),
    body: translate('生成任务状态已更新，请打开栖川查看'),
    tag: `qc-gen-${kind}`,
  })
}

/** Whether a change is news: the user has such a task and is not looking at its studio. */
export function shouldNotifyGenerationTask(userId: string, kind: GenerationKind): boolean {
  if (!listGenerationTasks(userId).some(task => task.kind === kind)) return false
  return generationWatchers[kind] !== userId || isPageHidden()
}

export const currentHashPath = (): string => parseHashRoute(location.hash).path

export function resetGenerationTaskState(): void {
  dropGenerationTaskCache()
  recentNotices.clear()
  clearGenerationWatchers()
}

function wasJustAnnounced({ userId, kind, body }: GenerationNotice): boolean {
  const now = Date.now()
  for (const [key, at] of recentNotices) {
    if (now - at >= GENERATION_NOTICE_DEDUP_MS) recentNotices.delete(key)
  }
  const key = `${userId}|${kind}|${body}`
  if (recentNotices.has(key)) return true
  recentNotices.set(key, now)
  return false
}

function tellListeners(notice: GenerationNotice): void {
  for (const { userId, listener } of [...listeners]) if (userId === notice.userId) listener(notice)
}
