import type { QichuanApi } from '../../core/api/QichuanApi'
import { noteServerTime } from '../../core/serverClock'
import { onAppResume } from '../../shell/kit/device/appLifecycle'
import { blobToDataUrlSafe } from '../../shell/kit/device/blobs'
import { whenPageIsFree } from '../../shell/kit/guides/freePage'
import {
  applyInboxSummary,
  clearInboxCounters,
  countTimesRead,
  deliverNotices,
  isPageHidden,
  joinNewsTabs,
  notifyFeedbackReply,
  readNoticesAfter,
  writeNoticesAfter,
} from '../../shell/kit/inbox'
import type { ShowToast } from '../../shell/kit/ui'

export const INBOX_POLL_VISIBLE_MS = 180_000
export const INBOX_POLL_HIDDEN_MS = 300_000
export const NOTICE_TOAST_MS = 9_000

interface Inbox {
  readonly api: QichuanApi
  readonly userId: string
  readonly toast: ShowToast
}

/** Asks for news again and again, keeps the unread counts and tells of what is new. Answers how to stop. */
export function pollInbox({ api, userId, toast }: Inbox): () => void {
  // Every tab counts what is unread; one of them tells.
  const tabs = joinNewsTabs(`qc.inbox.${userId}`)
  let isStopped = false
  let isPolling = false
  let timer: ReturnType<typeof setInterval> | undefined

  const tell = (text: string) =>
    whenPageIsFree(userId, () => {
      if (!isStopped) toast(text, NOTICE_TOAST_MS)
    })
  const loadImage = async (noticeId: string) => blobToDataUrlSafe(await api.notices.imageContent(noticeId))

  const ask = async () => {
    const noticesAfter = readNoticesAfter()
    const timesRead = countTimesRead()
    const askedAt = Date.now()
    const news = await api.inbox.poll(noticesAfter ?? undefined)
    if (isStopped) return
    noteServerTime(news.serverTime, askedAt)
    // What was read while the answer was on its way would count as unread again.
    if (timesRead === countTimesRead()) applyInboxSummary(userId, news)
    if (!tabs.isTelling()) return
    const areDelivered = await deliverNotices(news.notices ?? [], tell, loadImage)
    // A device that has never asked hears of the newest notice alone; from then on the server's clock counts.
    if (noticesAfter === null && areDelivered) writeNoticesAfter(news.serverTime)
    await notifyFeedbackReply(news, userId)
  }
  const poll = async () => {
    if (isStopped || isPolling) return
    isPolling = true
    try {
      await ask()
    } catch {
      // The next poll asks again; until then the last counts hold.
    } finally {
      isPolling = false
    }
  }
  const schedule = () => {
    clearInterval(timer)
    timer = setInterval(poll, isPageHidden() ? INBOX_POLL_HIDDEN_MS : INBOX_POLL_VISIBLE_MS)
  }
  const onVisibility = () => {
    schedule()
    if (!isPageHidden()) void poll()
  }

  schedule()
  void poll()
  document.addEventListener('visibilitychange', onVisibility)
  const forgetResume = onAppResume(() => void poll())
  return () => {
    isStopped = true
    clearInterval(timer)
    document.removeEventListener('visibilitychange', onVisibility)
    forgetResume()
    tabs.leave()
    clearInboxCounters(userId)
  }
}
