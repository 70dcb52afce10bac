import type { InboxPollResult, Notice } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { acceptsLocalData } from '../../../core/storage/caches'
import { NOTICES_AFTER_KEY, replySeenKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'
import { isPageHidden, showSystemNotification } from './systemNotifications'

const HEADLINE_LENGTH = 40

/** The phone shell's channel for notices and replies; its name is a text key. */
export const NOTICE_CHANNEL = { id: 'qc-notice', name: '栖川通知' } as const

/** Answers the picture of a notice as a data URL. */
export type NoticeImageLoader = (noticeId: string) => Promise<string | null>

/** Up to when notices were delivered on this device. */
export const readNoticesAfter = (): string | null => deviceStorage.get(NOTICES_AFTER_KEY)
export const writeNoticesAfter = (time: string): void => void deviceStorage.set(NOTICES_AFTER_KEY, time)

/** Announces notices in order. False when one could not be shown: the next poll offers it again. */
export async function deliverNotices(
  notices: readonly Notice[],
  toast: (text: string) => void,
  loadImage?: NoticeImageLoader,
): Promise<boolean> {
  let toldUntil: string | null = null
  for (const notice of notices) {
    const seenUntil = readNoticesAfter()
    // Another tab may have told of it since this one asked. Notices of the same moment are all told.
    if (seenUntil !== toldUntil && isSeen(notice.createdAt, seenUntil)) continue
    if (isPageHidden()) {
      if (!(await showNotice(notice, loadImage))) return false
    } else {
      toast(translate('收到通知：{headline}', { headline: headlineOf(notice) }))
    }
    toldUntil = notice.createdAt
    writeNoticesAfter(toldUntil)
  }
  return true
}

/** Announces a new feedback reply once; on a visible page the red dots do that. */
export async function notifyFeedbackReply(
  { latestReplyAt, feedbackUnread }: Pick<InboxPollResult, 'latestReplyAt' | 'feedbackUnread'>,
  userId: string,
): Promise<void> {
  if (!latestReplyAt || feedbackUnread <= 0) return
  if (isSeen(latestReplyAt, deviceStorage.get(replySeenKey(userId)))) return
  if (isPageHidden()) {
    const isShown = await showSystemNotification({
      title: translate('栖川'),
      body: translate('开发者回复了你的反馈，进入「我的 → 反馈与建议」查看'),
      ...noticeChannel(),
      tag: 'qc-feedback-reply',
    })
    if (!isShown) return
  }
  if (acceptsLocalData(userId)) deviceStorage.set(replySeenKey(userId), latestReplyAt)
}

async function showNotice(notice: Notice, loadImage?: NoticeImageLoader): Promise<boolean> {
  const imageDataUrl = notice.imageUrl && loadImage ? await loadImage(notice.id).catch(() => null) : null
  return showSystemNotification({
    title: notice.title?.trim() || translate('栖川通知'),
    body: notice.content,
    ...noticeChannel(),
    tag: `qc-notice-${notice.id}`,
    imageDataUrl,
  })
}

/** Compared as times: the texts may name different time zones. */
const isSeen = (time: string, seenUntil: string | null): boolean =>
  time === seenUntil || (seenUntil !== null && Date.parse(time) <= Date.parse(seenUntil))

function headlineOf({ title, content }: Notice): string {
  // By characters, so that no emoji is cut in half.
  return title?.trim() || Array.from(content).slice(0, HEADLINE_LENGTH).join('')
}

const noticeChannel = () => ({ channelId: NOTICE_CHANNEL.id, channelName: translate(NOTICE_CHANNEL.name) })
